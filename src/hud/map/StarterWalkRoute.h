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

/// Brings the route of somebody who walks up to date. They have one anywhere in the street, and
/// keep it some metres beside other pavements. Its second point is where they are on the line, the
/// first where they really are.
/// False where it leads no further; whoever is only off the ground finds it again on landing.
bool TryFollow(Vec3 from, Vec3 to, std::vector<Vec3>& route);
/// What to head for on such a route: along it rather than onto it, and round a bend from a little
/// before it.
Vec3 Ahead(std::span<const Vec3> route);

} // namespace Zolvan::StarterWalkRoute
