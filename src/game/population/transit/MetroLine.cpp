/*
 * Places the metro's trains, riders' seats and exits, and hides what is far from the viewer.
 * Positions come from one timetable that is asked with a time, so no train state is carried from
 * frame to frame. OnFrame hands the audience's time and viewer to Present, which switches the
 * scenery and tells each train whether to show. A train's index also fixes its side of the
 * platforms, and the door and exit points follow from that.
 */
#include "game/population/transit/MetroLine.h"

#include "engine/net/NetworkClock.h"
#include "engine/physics/Physics.h"
#include "game/population/transit/MetroTrainVisual.h"
#include "game/session/player/Bystanders.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Layers.h"

namespace Zolvan {
namespace {

constexpr float HallWithin = 200;
constexpr float EntranceWithin = 250;
constexpr float TunnelWithin = 180;
constexpr float TrainWithin = 170;

constexpr int SeatsPerCar = 6;

/// In the platform's frame, the best first.
constexpr float ExitsAlong[] = {4, 5.2f, 2.8f, 6.4f, 1.6f};
constexpr float ExitsAcross[] = {3.9f, 2.7f, 1.5f};

Ref<MetroLine> active;

/// Train 0 runs left of the platforms.
float SideOf(int train)
{
    return train == 0 ? -1 : 1;
}

bool Occupied(Vec3 spot, const NetworkPlayer& passenger)
{
    // The capsule starts 0.4 m up, more than its 0.35 m radius, so the floor under the spot does
    // not count.
    return BystanderAt(spot, passenger) ||
           Physics::AnyInCapsule(spot + Vec3::Up * 0.4f, spot + Vec3::Up * 1.5f, 0.35f,
                                 Layers::Mask(Layers::Environment));
}

void ShowIfNear(const Ref<SceneObject>& object, const Audience::Viewer& viewer, Vec3 point,
                float range)
{
    if (object)
        object->SetActive(Audience::Within(viewer, point, range));
}

} // namespace

Ref<MetroLine> MetroLine::Active()
{
    return active;
}

double MetroLine::SharedTime()
{
    return NetworkClock::Now();
}

const MetroTimetable& MetroLine::Timetable() const
{
    if (!timetable) {
        std::vector<Pose> platforms;
        // Platforms keep the order of the stations, so a station number in a pose also indexes the
        // stations list.
        for (const MetroStation& station : stations)
            platforms.push_back({station.center, station.rotation});
        timetable.emplace(platforms);
    }
    return *timetable;
}

Vec3 MetroLine::DoorPoint(const MetroPose& pose, int train)
{
    // The lane lies 6.9 m off the track's middle and the door 2.5 m back towards it, so 4.4 m out,
    // just beyond the farthest exit spot.
    return pose.ToWorld({-2.5f * SideOf(train), 1.1, 4});
}

Pose MetroLine::SeatPoint(double time, int train, int seat) const
{
    const MetroPose car = Evaluate(time, train, MetroTrainVisual::CarOffset(seat / SeatsPerCar));
    const float bench = seat % 2 == 0 ? -1 : 1;
    // Seats fill a car in pairs, one on each bench: seat 9 is in car 1, on the right bench, in the
    // middle row 0.
    const int row = seat % SeatsPerCar / 2 - 1;
    return {car.ToWorld({1.05f * bench, -0.55, 1.25 * row}),
            car.rotation * Quat::FromYaw(-90 * bench)};
}

std::optional<Vec3> MetroLine::TryExit(const NetworkPlayer& passenger, const MetroPose& pose,
                                       int train) const
{
    // Tries each distance from the track beside the door, nearest the train first, before moving
    // along the platform.
    for (const float along : ExitsAlong) {
        for (const float across : ExitsAcross) {
            const Vec3 spot =
                stations.at(pose.station).PlatformPoint(across * SideOf(train), along);
            if (!Occupied(spot, passenger))
                return spot;
        }
    }
    return std::nullopt;
}

void MetroLine::Present(double time, const Audience::Viewer& viewer) const
{
    for (const MetroStation& station : stations) {
        ShowIfNear(station.hall, viewer, station.center, HallWithin);
        ShowIfNear(station.street, viewer, station.entrance, EntranceWithin);
    }
    for (const Ref<SceneObject>& tunnel : tunnels) {
        if (tunnel)
            ShowIfNear(tunnel, viewer, tunnel->Position(), TunnelWithin);
    }
    // Hidden trains are called too, since Present is what switches them off. Without a viewer the
    // pose is not even worked out.
    for (int train = 0; train < std::ssize(trains); ++train)
        trains[train]->Present(
            *this, time, train,
            viewer && Audience::Within(viewer, Evaluate(time, train).position, TrainWithin));
}

void MetroLine::OnEnabled()
{
    active = this;
}

void MetroLine::OnDisabled()
{
    // Another line may have been enabled since, and it must stay the active one.
    if (active == this)
        active = nullptr;
}

void MetroLine::OnFrame()
{
    Present(Audience::Time(), Audience::Player());
}

} // namespace Zolvan
