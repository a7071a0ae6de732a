/*
 * Sweeps a sphere along the boom and returns how far it gets, less the padding and not below zero.
 */
#include "game/characters/cameras/CameraBoom.h"

#include "engine/physics/Physics.h"
#include <algorithm>

namespace Zolvan {

float CameraBoom::FreeLength(Vec3 pivot, Vec3 direction, float length) const
{
    if (Physics::AnyInSphere(pivot, radius, obstacles))
        return 0;
    const auto hit = Physics::SphereCast(pivot, radius, direction, length, obstacles);
    // With the default padding, a hit at 2 m leaves 1.95 m.
    return hit ? std::max(hit->distance - padding, 0.0f) : length;
}

} // namespace Zolvan
