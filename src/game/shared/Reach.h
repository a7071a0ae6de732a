#pragma once

#include "engine/core/Vec3.h"
#include "game/shared/Layers.h"

#include <cstdint>

namespace Zolvan::Reach {

constexpr uint32_t Walls = Layers::Mask(Layers::Environment);
constexpr uint32_t WallsAndVehicles = Layers::Mask(Layers::Environment, Layers::Vehicle);

/// Whether someone standing at `feet` is within `radius` of the point and, at chest height, sees
/// it.
bool Clear(Vec3 feet, Vec3 point, float radius, uint32_t obstacles = WallsAndVehicles);

} // namespace Zolvan::Reach
