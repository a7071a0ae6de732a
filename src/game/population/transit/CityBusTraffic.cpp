/*
 * Runs a fleet on one route by reading a single timetable with a different lead for each bus, and
 * finds a place on the ground for a rider who gets off. Poses are worked out afresh from the time
 * in each frame, so nothing is carried over between frames. A fleet without driverless shuttles
 * makes itself the active one while it is enabled.
 */
#include "game/population/transit/CityBusTraffic.h"

#include "engine/net/NetworkClock.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Objects.h"
#include "game/population/transit/AutonomousShuttle.h"
#include "game/population/transit/CityBusVisual.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Layers.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr float ShownWithin = 220;

/// In the bus's frame, the best first.
constexpr float ExitsAhead[] = {3.8f, 3, 4.6f, 0.4f, -0.4f};
constexpr float ExitsAside[] = {2.2f, 2.8f, 3.4f};
constexpr float WalkableNormalY = 0.75f;

Ref<CityBusTraffic> active;

bool Occupied(Vec3 spot, const NetworkPlayer& passenger)
{
    const LayerMask solids =
        Layers::Mask(Layers::Environment, Layers::Vehicle, Layers::Player, Layers::CitizenBody);
    std::vector<Ref<Collider>> overlaps;
    // The capsule begins 0.02 above the spot, so the ground under it does not count. The
    // passenger's own colliders are left out below.
    Physics::OverlapCapsule(spot + Vec3::Up * 0.38f, spot + Vec3::Up * 1.5f, 0.36f, overlaps,
                            solids);
    if (std::ranges::any_of(overlaps, [&](const Ref<Collider>& solid) {
            return !solid->Object().IsUnder(passenger.Object());
        }))
        return true;

    // One who has left in this very frame is not solid yet.
    return static_cast<bool>(Objects::FindFirst<NetworkPlayer>([&](NetworkPlayer& other) {
        return &other != &passenger && other.IsSpawned() && !other.InTransport() &&
               std::abs(other.Position().y - spot.y) < 1.8f &&
               FlatDistance(other.Position(), spot) < 0.85f;
    }));
}

} // namespace

Ref<CityBusTraffic> CityBusTraffic::Active()
{
    return active;
}

double CityBusTraffic::SharedTime()
{
    return NetworkClock::Now();
}

Ref<CityBusVisual> CityBusTraffic::GetBus(int number) const
{
    // Numbers start at 1 here, while Evaluate takes an index from 0.
    return number >= 1 && number <= std::ssize(buses) ? buses[number - 1] : nullptr;
}

BusPose CityBusTraffic::Evaluate(double time, int bus) const
{
    // Spreads the buses evenly over the cycle: with 4 buses and 600 seconds, index 1 runs 150
    // seconds ahead and index 3 runs 450. The minimum of 1 avoids dividing by zero in an empty
    // fleet.
    const double lead = static_cast<double>(CycleSeconds()) * bus /
                        static_cast<double>(std::max<size_t>(buses.size(), 1));
    return Timetable().At(time + lead);
}

void CityBusTraffic::Present(double time, const Audience::Viewer& viewer) const
{
    for (int bus = 0; bus < std::ssize(buses); ++bus) {
        const BusPose pose = Evaluate(time, bus);
        buses[bus]->Apply(pose, Audience::Within(viewer, pose.position, ShownWithin));
    }
}

std::optional<Vec3> CityBusTraffic::TryExit(const NetworkPlayer& passenger, const BusPose& pose)
{
    const LayerMask environment = Layers::Mask(Layers::Environment);
    for (const float ahead : ExitsAhead) {
        const Vec3 door = pose.ToWorld({1.45, 1.2, ahead});
        for (const float aside : ExitsAside) {
            // The ray covers from 2.5 above the bus's origin to 1.5 below it, which allows for a
            // kerb or a slope beside the road.
            const auto ground = Physics::Raycast(pose.ToWorld({aside, 0, ahead}) + Vec3::Up * 2.5f,
                                                 Vec3::Down, 4, environment);
            // Ground steeper than about 41 degrees is passed over.
            if (!ground || ground->normal.y < WalkableNormalY)
                continue;
            const Vec3 spot = ground->point + Vec3::Up * 0.1f;
            // The line from the door keeps the rider from being put behind a wall. The first spot
            // that passes wins, so the order of the two arrays is the order of preference.
            if (!Physics::Linecast(door, spot + Vec3::Up, environment) &&
                !Occupied(spot, passenger))
                return spot;
        }
    }
    return std::nullopt;
}

void CityBusTraffic::OnEnabled()
{
    // Inactive children count too, so a shuttle fleet whose visuals are switched off does not
    // register.
    if (!Object().GetInChildren<AutonomousShuttle>(Inactive::Include))
        active = this;
}

void CityBusTraffic::OnDisabled()
{
    // Another fleet may have taken the place since, and must keep it.
    if (active == this)
        active = nullptr;
}

void CityBusTraffic::OnFrame()
{
    Present(Audience::Time(), Audience::Player());
}

const BusTimetable& CityBusTraffic::Timetable() const
{
    // Built on first use and then kept, so later changes to the route or speeds have no effect. An
    // invalid route throws here, and again on the next call, as nothing was stored.
    if (!timetable)
        timetable.emplace(route, stopIndices, cruiseSpeed, acceleration, dwellSeconds);
    return *timetable;
}

} // namespace Zolvan
