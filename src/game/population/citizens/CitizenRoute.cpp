/*
 * Finds where someone is on a there-and-back route from the time alone. At folds the time into one
 * round trip, turns the seconds of the current leg into a distance with a soft start and stop, and
 * has Along look that up. The way back reads the same path from its far end and reverses the
 * direction.
 */
#include "game/population/citizens/CitizenRoute.h"

#include "engine/core/Quat.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr float ShortestRoute = 0.01f;
constexpr float RidingRampSeconds = 0.35f;
constexpr float WalkingRampSeconds = 0.65f;
constexpr float TurnSeconds = 0.9f;
constexpr float WidestCorner = 0.7f;
constexpr float TightestCorner = 0.01f;

/// The place and the forward direction at a distance from the first point, with corners rounded.
RouteSample Along(std::span<const Vec3> points, float distance)
{
    // Needs two points or more. At sees to that, as a single point has no length and returns
    // early.
    for (size_t end = 1;; ++end) {
        const Vec3 incoming = points[end] - points[end - 1];
        const float length = incoming.Length();
        const bool last = end + 1 == points.size();
        if (!last) {
            const Vec3 outgoing = points[end + 1] - points[end];
            // A corner takes at most a fifth of its shorter side, so the corners at both ends of a
            // segment cannot overlap. Sides of 2 and 10 give 0.4.
            const float radius = std::min(0.2f * std::min(length, outgoing.Length()), WidestCorner);
            if (radius >= TightestCorner && std::abs(distance - length) <= radius) {
                const float progress = (distance - length + radius) / (2 * radius);
                const Vec3 entering =
                    Lerp(points[end] - incoming.Normalized() * radius, points[end], progress);
                const Vec3 leaving =
                    Lerp(points[end], points[end] + outgoing.Normalized() * radius, progress);
                // Blending the two blends gives a quadratic curve that leaves one side and joins
                // the other without a kink; the direction is its tangent.
                return {Lerp(entering, leaving, progress), (leaving - entering).Normalized()};
            }
        }
        if (last || distance <= length)
            return {Lerp(points[end - 1], points[end], Math::InverseLerp(0, length, distance)),
                    incoming.Normalized()};
        distance -= length;
    }
}

} // namespace

float CitizenRoute::Length() const
{
    float length = 0;
    for (size_t end = 1; end < points.size(); ++end)
        length += Distance(points[end - 1], points[end]);
    return length;
}

RouteSample CitizenRoute::At(double time, Vec3 facing) const
{
    const float length = Length();
    if (speed <= 0 || length < ShortestRoute)
        return {points.front(), facing, false};

    const float ramp =
        riding ? RidingRampSeconds : std::min(0.25f * length / speed, WalkingRampSeconds);
    // Each ramp covers only half of what full speed would, so the two together cost one ramp more.
    // A walk of 10 at speed 2 takes 5.65 seconds.
    const float travelSeconds = ramp + length / speed;
    const double half = travelSeconds + std::max(pause, 0.0f);
    // Folded as a double, so that a large clock value keeps its fractions; only the short
    // remainder becomes a float.
    const double moment = Math::Repeat(time, 2 * half);
    const bool returning = moment >= half;
    const auto elapsed = static_cast<float>(returning ? moment - half : moment);

    // Stays at 0 during the rest, which holds the distance at the end of the leg.
    const float remaining = std::max(travelSeconds - elapsed, 0.0f);
    float distance = speed * (elapsed - ramp / 2);
    if (elapsed < ramp)
        distance = speed * elapsed * elapsed / (2 * ramp);
    else if (remaining < ramp)
        distance = length - speed * remaining * remaining / (2 * ramp);

    RouteSample sample = Along(points, returning ? length - distance : distance);
    sample.moving = remaining > 0;
    if (returning)
        sample.direction = -sample.direction;
    if (!sample.moving && pause > 0) {
        // Turns round during the rest, in 0.9 seconds or the whole pause if that is shorter, and
        // so ends up facing the way back.
        const float turned = Math::Ease((elapsed - travelSeconds) / std::min(TurnSeconds, pause));
        sample.direction = Quat::FromYaw(180 * turned) * sample.direction;
    }
    return sample;
}

} // namespace Zolvan
