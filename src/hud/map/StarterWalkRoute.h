#pragma once

#include "engine/core/Vec3.h"

#include <span>
#include <vector>

/// Shortest walks over the pavements of the starting quarter.
namespace Zolvan::StarterWalkRoute {

constexpr float WalkingHeight = 0.12f;

/// Refills `route`; false, and empty, when an end is off the ground or away from the pavements.
bool TryBuild(Vec3 from, Vec3 to, std::vector<Vec3>& route);
float Length(std::span<const Vec3> route);

/// The same from anywhere in the quarter. The second point is the nearest one on a pavement,
/// whatever stands between.
bool TryFollow(Vec3 from, Vec3 to, std::vector<Vec3>& route);

} // namespace Zolvan::StarterWalkRoute
