#pragma once

#include "engine/core/Vec3.h"

#include <span>
#include <vector>

/// Shortest walks over the pavements of the starting quarter.
namespace Zolvan::StarterWalkRoute {

constexpr float WalkingHeight = 0.12f;

struct Projection {
    int edge = -1; ///< -1 when no pavement is within reach; `point` is then the one given.
    Vec3 point;
};

/// The closest point of the pavements within reach.
Projection Project(Vec3 point);
/// Refills `route`; false, and empty, when an end is off the ground or away from the pavements.
bool TryBuild(Vec3 from, Vec3 to, std::vector<Vec3>& route);
float Length(std::span<const Vec3> route);

} // namespace Zolvan::StarterWalkRoute
