#pragma once

#include "content/kit/Outlines.h"
#include "engine/core/Rect.h"
#include "engine/core/Vec3.h"

#include <span>
#include <vector>

namespace Zolvan {

/// A flat, convex piece of a surface.
using Facet = std::vector<Vec3>;

/// Convex figures of the ground plan (x east, y north), all counter-clockwise.
namespace Convex {

/// Turns corners that are listed either way round into such a figure.
Outline From(Outline corners);
Outline Of(const Rect& rect);
/// The rectangle x0..x1 by z0..z1.
Outline Span(float x0, float x1, float z0, float z1);
Outline Disc(Vec2 center, float radius, int corners = 16);
/// A straight strip with square ends.
Outline Strip(Vec2 from, Vec2 to, float width);

/// The line that runs `offset` metres to the right of a path, with mitred corners.
std::vector<Vec2> Offset(std::span<const Vec2> path, float offset);
/// For each leg of a path, the figure between two such lines.
std::vector<Outline> Ribbon(std::span<const Vec2> path, float left, float right);

Rect BoundsOf(const Outline& figure);
/// Figures that only touch do not overlap.
bool Overlap(const Outline& a, const Outline& b);

/// The part of a facet that lies over the figure; empty when there is none.
Facet Clip(Facet facet, const Outline& figure);
/// Replaces facets with their parts that do not lie over the figure.
void Subtract(std::vector<Facet>& facets, const Outline& figure);

/// The figure as a level facet that faces up.
Facet Raised(const Outline& figure, float y);

} // namespace Convex
} // namespace Zolvan
