/*
 * Tests a point against the shelters, in the frame of each one.
 */
#include "game/world/environment/WeatherShelter.h"

#include "engine/scene/Objects.h"

namespace Zolvan {

bool WeatherShelter::Contains(Vec3 point)
{
    for (const WeatherShelter& shelter : Objects::Each<WeatherShelter>()) {
        const Vec3 local = Abs(shelter.Object().PointToLocal(point));
        const bool pastCorner = shelter.cornerSum > 0 && local.x + local.z >= shelter.cornerSum;
        // The larger of the two equals the half size only if no axis exceeds it: for a size of 4,
        // 2 is inside and 2.1 is not.
        if (shelter.Enabled() && !pastCorner && Max(local, shelter.size / 2) == shelter.size / 2)
            return true;
    }
    return false;
}

} // namespace Zolvan
