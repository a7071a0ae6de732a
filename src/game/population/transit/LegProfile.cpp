/*
 * Solves a run once from its length, cruising speed and acceleration, then gives the distance and
 * speed at any moment of it.
 */
#include "game/population/transit/LegProfile.h"

#include <algorithm>
#include <cmath>

namespace Zolvan {

LegProfile::LegProfile(float length, float cruiseSpeed, float acceleration)
    : length(length), acceleration(acceleration),
      topSpeed(std::min(cruiseSpeed, std::sqrt(length * acceleration))),
      seconds(topSpeed > 0 ? length / topSpeed + topSpeed / acceleration : 0)
{
}

LegProfile::Progress LegProfile::At(float elapsed) const
{
    const float ramp = topSpeed / acceleration;
    if (elapsed < ramp)
        return {0.5f * acceleration * elapsed * elapsed, acceleration * elapsed};

    const float remaining = std::max(0.0f, seconds - elapsed);
    if (remaining < ramp)
        return {length - 0.5f * acceleration * remaining * remaining, acceleration * remaining};

    // The ramp covered only half of what cruising would have in that time.
    return {topSpeed * (elapsed - ramp / 2), topSpeed};
}

} // namespace Zolvan
