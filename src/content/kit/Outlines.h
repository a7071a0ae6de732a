#pragma once

#include "engine/core/Vec2.h"
#include "engine/core/Vec3.h"

#include <cstdint>
#include <vector>

namespace Zolvan {

/// A flat figure or a profile, as its corners in order.
using Outline = std::vector<Vec2>;

namespace Outlines {

/// Counter-clockwise (x right, y up), like every closed figure here.
Outline Ellipse(Vec2 radii, int corners, float firstDegrees = 0);
Outline Rectangle(Vec2 size);
Outline RoundedRectangle(Vec2 size, float radius, int cornerSteps = 3);

/// A doorway standing on y 0, centred on x 0, with a half-round head.
Outline RoundArch(float width, float height, int steps = 8);
/// The same with a head of two arcs that meet in a point.
Outline PointedArch(float width, float height, int steps = 4);

/// A smooth open curve through every one of `points`, `steps` segments between neighbours.
Outline Smoothed(const Outline& points, int steps);
std::vector<Vec3> Smoothed(const std::vector<Vec3>& points, int steps);

/// Positive for a counter-clockwise figure.
float Area(const Outline& outline);

/// Corner numbers, three to a triangle, wound like the figure. It may be concave but has no holes.
std::vector<uint32_t> Triangulate(const Outline& outline);

} // namespace Outlines
} // namespace Zolvan
