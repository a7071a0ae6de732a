/*
 * Tests points and straight paths against a convex outline on the ground plane, ignoring height.
 * `Contains` combines a side test against every edge with a distance test that adds the border,
 * and `Crosses` builds on it for the ends of a path. The edges are worked out from the outline at
 * compile time. One shared lifeline suspends both tests while its map lives, but `Outside` does
 * not consult it.
 */
#include "game/conflict/KremlinPeaceZone.h"

#include <algorithm>
#include <array>

namespace Zolvan {
namespace {

/// World x and z, clockwise seen from above.
constexpr std::array<Vec2, 14> Outline{{{252.504, -137.128},
                                        {-112, -108},
                                        {-113.784, 227.567},
                                        {-89.061, 317.937},
                                        {-67.767, 362.008},
                                        {-46.843, 375.957},
                                        {3.191, 400.692},
                                        {42.982, 417.88},
                                        {51.298, 420.852},
                                        {110.199, 409.82},
                                        {127.65, 404.777},
                                        {136.079, 383.37},
                                        {174.581, 228.591},
                                        {184.405, 182.505}}};

struct Segment {
    Vec2 from;
    Vec2 to;

    Vec2 Along() const { return to - from; }

    Vec2 Closest(Vec2 point) const
    {
        // A path whose ends coincide has no length; the floor avoids dividing by zero and yields
        // its start.
        const float lengthSquared = std::max(Along().LengthSquared(), 1e-7f);
        return from + Along() * Math::Clamp01(Dot(point - from, Along()) / lengthSquared);
    }

    bool Within(Vec2 point, float reach) const
    {
        return (Closest(point) - point).LengthSquared() <= reach * reach;
    }

    bool Cuts(const Segment& other) const
    {
        const float turn = Cross(Along(), other.Along());
        // Parallel segments have no single crossing point, so they count as not cutting.
        if (std::abs(turn) <= 1e-5f)
            return false;
        // How far along each segment the lines meet, as a fraction. For (0, 0) to (4, 0) against
        // (1, -1) to (1, 1), `here` is 2 / 8 = 0.25 and `there` 4 / 8 = 0.5, so they cut.
        const float here = Cross(other.from - from, other.Along()) / turn;
        const float there = Cross(other.from - from, Along()) / turn;
        return here >= 0 && here <= 1 && there >= 0 && there <= 1;
    }
};

constexpr auto Edges = [] {
    std::array<Segment, Outline.size()> edges;
    for (size_t i = 0; i < edges.size(); ++i)
        edges[i] = {Outline[i], Outline[(i + 1) % Outline.size()]};
    return edges;
}();

Lifeline liftedBy;

float Reach(float radius)
{
    return std::max(radius, 0.0f) + KremlinPeaceZone::Border;
}

} // namespace

bool KremlinPeaceZone::Contains(Vec3 position, float radius)
{
    // Tested before the lifeline, so such a position is inside even while the zone is lifted.
    if (!position.IsFinite())
        return true;
    if (liftedBy.Alive())
        return false;

    const Vec2 point = position.XZ();
    const auto behind = [&](const Segment& edge) {
        // The outline runs clockwise, so the inner side of an edge gives a negative product. A
        // point on the inner side of all of them is inside, which holds only while the outline
        // stays convex.
        return Cross(edge.Along(), point - edge.from) <= 0;
    };
    const auto near = [&](const Segment& edge) { return edge.Within(point, Reach(radius)); };
    return std::ranges::all_of(Edges, behind) || std::ranges::any_of(Edges, near);
}

bool KremlinPeaceZone::Crosses(Vec3 from, Vec3 to, float radius)
{
    if (Contains(from, radius) || Contains(to, radius))
        return true;
    if (liftedBy.Alive())
        return false;

    const Segment path{from.XZ(), to.XZ()};
    // Segments that do not cut are closest at an end of one of them. The path's own ends were
    // tested above, which leaves the corners of the outline.
    return std::ranges::any_of(Edges, [&](const Segment& edge) {
        return path.Cuts(edge) || path.Within(edge.from, Reach(radius));
    });
}

Vec3 KremlinPeaceZone::Outside(Vec3 position, float radius)
{
    const Vec2 point = position.XZ();
    Vec2 best = point;
    float bestDistance = Math::Infinity;
    for (const Segment& edge : Edges) {
        const Vec2 outward = Vec2{-edge.Along().y, edge.Along().x}.Normalized();
        // The extra metre keeps the result from landing on the border, which still counts as
        // inside. With no radius it lies 7 m from the edge.
        const Vec2 candidate = edge.Closest(point) + outward * (radius + Border + 1);
        if (const float distance = Distance(candidate, point); distance < bestDistance) {
            best = candidate;
            bestDistance = distance;
        }
    }
    return Vec3::FromXZ(best, position.y);
}

void KremlinPeaceZone::LiftWhileAlive(const Tracked& map)
{
    liftedBy = map.Life();
}

} // namespace Zolvan
