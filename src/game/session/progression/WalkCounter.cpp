/*
 * Adds up the flat distance between successive positions and pays it out in whole points, carrying
 * the remainder over.
 */
#include "game/session/progression/WalkCounter.h"

#include <algorithm>
#include <utility>

namespace Zolvan {
namespace {

constexpr float MetresPerPoint = 10;
constexpr float LongestGapSeconds = 2;
constexpr float LargestClimb = 1.5f;
/// Metres a second: what is believed, and how much of it counts.
constexpr float FastestWalk = 6;
constexpr float FastestCounted = 5;

} // namespace

int WalkCounter::Sample(Vec3 position, double now, bool onFoot)
{
    // Both exchanges run before the checks, so a rejected stretch still moves the baseline and is
    // not counted later.
    const auto seconds = static_cast<float>(now - std::exchange(lastSample, now));
    const Vec3 moved = position - std::exchange(lastPosition, position);
    const float distance = moved.Flat().Length();
    if (!onFoot || seconds > LongestGapSeconds || std::abs(moved.y) > LargestClimb ||
        distance > FastestWalk * seconds)
        return 0;

    // At 5.5 m/s for one second, 5 m count; with 7 m carried over that makes 12: one point, 2 m
    // left.
    walked += std::min(distance, FastestCounted * seconds);
    const int points = Math::FloorToInt(walked / MetresPerPoint);
    walked -= static_cast<float>(points) * MetresPerPoint;
    return points;
}

} // namespace Zolvan
