/*
 * Makes convex outlines on the ground, tests them for overlap and cuts facets along their edges.
 * Outlines run counterclockwise, with x to the right and z up, so the right of an edge is outside
 * and the left inside. From, Strip and the helpers built on them keep to that order, and the tests
 * and cuts rely on it.
 */
#include "content/city/land/Convex.h"

#include <algorithm>

namespace Zolvan::Convex {
namespace {

/// Metres; a float resolves about this much at the edge of the city.
constexpr float Touching = 0.004f;

Vec2 RightOf(Vec2 from, Vec2 to)
{
    const Vec2 along = (to - from).Normalized();
    return {along.y, -along.x};
}

/// The part of a facet to the left of the line from `a` to `b`.
Facet LeftOf(const Facet& facet, Vec2 a, Vec2 b)
{
    const Vec2 left = -RightOf(a, b);
    Facet kept;
    for (size_t i = 0; i < facet.size(); ++i) {
        const Vec3 from = facet[i];
        const Vec3 to = facet[(i + 1) % facet.size()];
        const float fromSide = Dot(from.XZ() - a, left);
        const float toSide = Dot(to.XZ() - a, left);
        if (fromSide >= 0)
            kept.push_back(from);
        // Adds the point where the edge crosses the line: sides of 3 and -1 put it at 3 / 4 of the
        // way. A corner exactly on the line is kept above and gives a product of 0, so it is not
        // added twice.
        if (fromSide * toSide < 0)
            kept.push_back(Lerp(from, to, fromSide / (fromSide - toSide)));
    }
    return kept.size() >= 3 ? kept : Facet{};
}

/// Whether one of the figure's edges has all of `other` outside it.
bool Separates(const Outline& figure, const Outline& other)
{
    for (size_t i = 0; i < figure.size(); ++i) {
        const Vec2 outward = RightOf(figure[i], figure[(i + 1) % figure.size()]);
        // Figures that overlap by less than 4 mm count as merely touching, so neighbours with a
        // common edge do not collide through rounding.
        const auto outside = [&](Vec2 p) { return Dot(p - figure[i], outward) > -Touching; };
        if (outward != Vec2{} && std::ranges::all_of(other, outside))
            return true;
    }
    return false;
}

} // namespace

Outline From(Outline corners)
{
    if (Outlines::Area(corners) < 0)
        std::ranges::reverse(corners);
    return corners;
}

Outline Of(const Rect& rect)
{
    return Span(rect.x, rect.Max().x, rect.y, rect.Max().y);
}

Outline Span(float x0, float x1, float z0, float z1)
{
    return From({{x0, z0}, {x1, z0}, {x1, z1}, {x0, z1}});
}

Outline Disc(Vec2 center, float radius, int corners)
{
    // The half-step turn lays flat sides along the axes: four corners start at 45 degrees and give
    // an upright square.
    Outline disc = Outlines::Ellipse({radius, radius}, corners, 180.0f / corners);
    for (Vec2& corner : disc)
        corner += center;
    return disc;
}

Outline Strip(Vec2 from, Vec2 to, float width)
{
    const Vec2 side = RightOf(from, to) * (width / 2);
    return {from - side, from + side, to + side, to - side};
}

std::vector<Vec2> Offset(std::span<const Vec2> path, float offset)
{
    std::vector<Vec2> line;
    for (size_t i = 0; i < path.size(); ++i) {
        // The last point has no leg after it and reuses the one before. A path needs at least two
        // points.
        const size_t leg = std::min(i, path.size() - 2);
        const Vec2 after = RightOf(path[leg], path[leg + 1]);
        const Vec2 before = i == 0 ? after : RightOf(path[i - 1], path[i]);
        // Moves the corner along both normals so that each leg keeps its distance. At a right
        // angle the dot product is 0, and an offset of 2 shifts the corner by 2 along each normal.
        // A path must not double back on itself, which would make the divisor 0.
        line.push_back(path[i] + (before + after) * (offset / (1 + Dot(before, after))));
    }
    return line;
}

std::vector<Outline> Ribbon(std::span<const Vec2> path, float left, float right)
{
    const std::vector<Vec2> a = Offset(path, left);
    const std::vector<Vec2> b = Offset(path, right);
    std::vector<Outline> legs;
    for (size_t i = 0; i + 1 < path.size(); ++i)
        legs.push_back(From({a[i], b[i], b[i + 1], a[i + 1]}));
    return legs;
}

Rect BoundsOf(const Outline& figure)
{
    Vec2 min = figure.front();
    Vec2 max = min;
    for (const Vec2 corner : figure) {
        min = Min(min, corner);
        max = Max(max, corner);
    }
    return Rect::Between(min, max);
}

bool Overlap(const Outline& a, const Outline& b)
{
    return !Separates(a, b) && !Separates(b, a);
}

Facet Clip(Facet facet, const Outline& figure)
{
    for (size_t i = 0; i < figure.size() && !facet.empty(); ++i)
        facet = LeftOf(facet, figure[i], figure[(i + 1) % figure.size()]);
    return facet;
}

void Subtract(std::vector<Facet>& facets, const Outline& figure)
{
    std::vector<Facet> kept;
    for (Facet& facet : facets) {
        // A facet that the figure misses stays whole instead of being split along the figure's
        // edges.
        if (Clip(facet, figure).empty()) {
            kept.push_back(std::move(facet));
            continue;
        }
        for (size_t i = 0; i < figure.size() && !facet.empty(); ++i) {
            const Vec2 a = figure[i];
            const Vec2 b = figure[(i + 1) % figure.size()];
            // Each edge splits off the part outside it and passes the rest on; what is left after
            // the last edge lies inside the figure and is dropped.
            if (Facet outside = LeftOf(facet, b, a); !outside.empty())
                kept.push_back(std::move(outside));
            facet = LeftOf(facet, a, b);
        }
    }
    facets = std::move(kept);
}

Facet Raised(const Outline& figure, float y)
{
    Facet facet;
    for (auto corner = figure.rbegin(); corner != figure.rend(); ++corner)
        facet.push_back(Vec3::FromXZ(*corner, y));
    return facet;
}

} // namespace Zolvan::Convex
