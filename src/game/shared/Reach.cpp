/*
 * Compares the distance from the feet with the radius first, then casts a line with both ends
 * raised by 1.2.
 */
#include "game/shared/Reach.h"

#include "engine/physics/Physics.h"

namespace Zolvan::Reach {

bool Clear(Vec3 feet, Vec3 point, float radius, uint32_t obstacles)
{
    constexpr Vec3 Chest{0, 1.2, 0};
    return DistanceSquared(feet, point) < radius * radius &&
           !Physics::Linecast(feet + Chest, point + Chest, obstacles);
}

} // namespace Zolvan::Reach
