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
/// For whoever walks on, and keeps the route some metres beside it: `start` is where the last one
/// began, and becomes where this one does.
bool TryBuild(Vec3 from, Vec3 to, std::vector<Vec3>& route, Projection& start);
/// What to head for on such a route: along it rather than onto it, and round a bend from a little
/// before it.
Vec3 Ahead(std::span<const Vec3> route, const Projection& start);
float Length(std::span<const Vec3> route);

} // namespace Zolvan::StarterWalkRoute
