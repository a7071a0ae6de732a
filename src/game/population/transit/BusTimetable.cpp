/*
 * Works out a bus's pose from the time alone. The constructor cuts the closed route at its stops
 * into legs with a speed profile each, and adds up a cycle of waiting and driving. At wraps the
 * time into that cycle, walks the legs to the current one, and puts the bus at its stop or on its
 * way.
 */
#include "game/population/transit/BusTimetable.h"

#include <stdexcept>

namespace Zolvan {
namespace {

constexpr float DoorDelay = 0.6f;
constexpr float DoorSeconds = 0.8f;
/// A bus heads along the chord between its axles, which rounds the route's corners.
constexpr float HalfWheelbase = 2.4f;

} // namespace

BusTimetable::BusTimetable(const std::vector<Vec3>& route, std::span<const int32_t> stopIndices,
                           float cruiseSpeed, float acceleration, float dwellSeconds)
    : line(route), dwell(dwellSeconds)
{
    if (stopIndices.empty() || Length() <= 0)
        throw std::invalid_argument("A bus route needs a length and a stop.");

    for (size_t stop = 0; stop < stopIndices.size(); ++stop) {
        const float start = line.DistanceTo(stopIndices[stop]);
        const float end = line.DistanceTo(stopIndices[(stop + 1) % stopIndices.size()]);
        // Wraps the leg that passes the route's start: on 1000 metres, from 900 to 100 is 200. A
        // single stop would give 0, so its leg is the whole route.
        const float length =
            stopIndices.size() == 1 ? Length() : Math::Repeat(end - start, Length());
        legs.push_back({start, {length, cruiseSpeed, acceleration}});
        cycle += dwell + legs.back().profile.Seconds();
    }
}

Vec3 BusTimetable::Point(float distance) const
{
    return line.PointAt(Math::Repeat(distance, Length()));
}

BusPose BusTimetable::At(double time) const
{
    // Wrapped before it is narrowed to float, so that a large time keeps its precision.
    auto elapsed = static_cast<float>(Math::Repeat(time, cycle));
    size_t stop = 0;
    // Stops at the last leg whatever is left, so rounding at the end of the cycle cannot run past
    // the list.
    for (; stop + 1 < legs.size() && elapsed >= dwell + legs[stop].profile.Seconds(); ++stop)
        elapsed -= dwell + legs[stop].profile.Seconds();

    BusPose pose{.distance = legs[stop].start, .stop = static_cast<int32_t>(stop)};
    if (elapsed < dwell) {
        // One factor opens the doors and the other closes them. With a dwell of 10 seconds they
        // open from 0.6 to 1.4 and close from 8.6 to 9.4, before the bus moves.
        pose.doors = Math::Ease((elapsed - DoorDelay) / DoorSeconds) *
                     Math::Ease((dwell - DoorDelay - elapsed) / DoorSeconds);
    } else {
        const LegProfile::Progress progress = legs[stop].profile.At(elapsed - dwell);
        pose.distance += progress.travelled;
        pose.speed = progress.speed;
    }
    pose.position = Point(pose.distance);
    pose.rotation = Quat::LookRotation(Point(pose.distance + HalfWheelbase) -
                                       Point(pose.distance - HalfWheelbase));
    return pose;
}

} // namespace Zolvan
