/*
 * Builds ways, markings, steps and fences out of outlines and boxes handed to a Site. Ways are cut
 * to pieces by InPieces, so that no part grows too long to cull, and are then widened and paved
 * leg by leg. Road lays its surfaces from wide to narrow, each over the last, while Causeway keeps
 * the heights of its path and adds walls. Stairs and Fence give the site colliders and a drawing
 * made from the same measures, and Enclosure is put together from fences.
 */
#include "content/city/parts/Works.h"

#include "content/city/land/Terrain.h"
#include "content/city/parts/Ornaments.h"

#include <algorithm>
#include <cmath>

namespace Zolvan::Works {
namespace {

constexpr float KerbWidth = 0.3f;
/// Long ways are cut to pieces of about this length, so that each can be culled.
constexpr float PieceLength = 50;

template <class Point>
std::vector<Point> InPieces(std::span<const Point> path, float length = PieceLength)
{
    // Keeps the points of the path and adds evenly spaced ones between: a leg of 120 becomes 3
    // pieces of 40, as 120 / 50 rounds up to 3. A repeated point gives 0 pieces and is dropped.
    // The path must have at least one point.
    std::vector<Point> points{path.front()};
    for (size_t i = 1; i < path.size(); ++i) {
        const int pieces = static_cast<int>(std::ceil(Distance(path[i - 1], path[i]) / length));
        for (int piece = 1; piece <= pieces; ++piece)
            points.push_back(Lerp(path[i - 1], path[i], static_cast<float>(piece) / pieces));
    }
    return points;
}

/// Ways that run along the axes share one pattern of joints, and so can overlap unseen.
float JointHeading(Vec2 from, Vec2 to)
{
    // Only a leg along an axis gives 0, so Walkway also reads the result as a sign of which legs
    // to raise.
    return from.x == to.x || from.y == to.y ? 0 : Vec3::FromXZ(to - from).Yaw();
}

} // namespace

void Walkway(Site& site, std::span<const Vec2> path, float width, const Pavement& pavement)
{
    const std::vector<Vec2> points = InPieces(path);
    const std::vector<Outline> legs = Convex::Ribbon(points, -width / 2, width / 2);
    for (size_t i = 0; i < legs.size(); ++i) {
        const float heading = JointHeading(points[i], points[i + 1]);
        // A leg off the axes lies 0.003 higher, so that it does not share a plane with an axis leg
        // that it overlaps.
        site.Pave(legs[i], pavement.Lifted(heading == 0 ? 0 : 0.003f), heading);
        // At a bend the lawn would show beneath the raised leg.
        if (heading != 0)
            site.Inlay(legs[i], pavement);
    }
}

void Road(Site& site, std::span<const Vec2> path, float width, float footwayWidth)
{
    if (footwayWidth > 0)
        Walkway(site, path, width + 2 * footwayWidth, Pavements::Roadside);
    // The kerb goes right across under the asphalt that follows, so only 0.3 of it shows on each
    // side. A road 7 wide with footways of 2 is laid as 11, then 7.6, then 7.
    for (const Outline& leg :
         Convex::Ribbon(InPieces(path), -width / 2 - KerbWidth, width / 2 + KerbWidth))
        site.Inlay(leg, Pavements::Kerb);
    Walkway(site, path, width, Pavements::Asphalt);
    for (size_t i = 0; i + 1 < path.size(); ++i) {
        // Keeps the centre line half a road's width away from each point of the path, which leaves
        // bends and junctions clear.
        const Vec2 junction = (path[i + 1] - path[i]).Normalized() * (width / 2);
        Dashes(site, path[i] + junction, path[i + 1] - junction);
    }
}

void Dashes(Site& site, Vec2 from, Vec2 to)
{
    constexpr float Period = 7;
    constexpr float Length = 3;
    const Vec2 along = (to - from).Normalized();
    // Draws whole dashes only: over a length of 20 they start at 1, 8 and 15, and over 4 or less
    // there are none.
    for (float at = 1; at + Length < Distance(from, to); at += Period) {
        site.Mark(Convex::Strip(from + along * at, from + along * (at + Length), 0.14f),
                  Colors::RoadPaint);
    }
}

void Crossing(Site& site, const Spot& spot, float roadWidth)
{
    // Rounds down: a road of 7.5 gets 7 stripes, 1 apart, with their middles from -3 to 3.
    const int stripes = static_cast<int>(roadWidth);
    for (int i = 0; i < stripes; ++i) {
        const float x = i - (stripes - 1) / 2.0f;
        site.Mark(spot.Plan(x - 0.26f, x + 0.26f, -1.6f, 1.6f), Colors::RoadPaint);
    }
}

void ParkingBays(Site& site, const Spot& spot, int bays)
{
    constexpr Vec2 Bay{2.75, 5};
    // There is one line more than there are bays: 3 bays have lines at -4.125, -1.375, 1.375 and
    // 4.125.
    for (int line = 0; line <= bays; ++line) {
        const float x = (line - bays / 2.0f) * Bay.x;
        site.Mark(spot.Plan(x - 0.06f, x + 0.06f, -Bay.y / 2, Bay.y / 2), Colors::RoadPaint);
    }
    // Closes the bays at the back. The +z end stays open for the cars.
    site.Mark(spot.Plan(-bays * Bay.x / 2, bays * Bay.x / 2, -Bay.y / 2, 0.12f - Bay.y / 2),
              Colors::RoadPaint);
}

void Causeway(Site& site, const std::vector<Vec3>& path, float width, float foot,
              const Pavement& pavement, float parapet, const std::string& collider)
{
    constexpr float ParapetWidth = 0.5f;
    const Pavement masonry{Surface::Stone, Color::Hex(0xcdc5b6), 0};
    // From here on `points` and `plan` run in step, and `band` uses one index for both and for the
    // offsets made from `plan`.
    const std::vector<Vec3> points = InPieces<Vec3>(path);
    std::vector<Vec2> plan;
    for (const Vec3 point : points)
        plan.push_back(point.XZ());

    // A band between two offsets, `lift` above the way, with sides that reach down to the foot.
    const auto band = [&](float from, float to, float lift, const Pavement& top) {
        const std::vector<Vec2> left = Convex::Offset(plan, from);
        const std::vector<Vec2> right = Convex::Offset(plan, to);
        const auto side = [&](Vec3 p, Vec3 q) {
            site.Lay("RetainingWalls", {{p, p.WithY(foot), q.WithY(foot), q}}, masonry);
        };
        for (size_t i = 0; i + 1 < points.size(); ++i) {
            // Both edges take the height of the way's own point, so the surface is level across
            // and slopes only along the path.
            const Vec3 a = Vec3::FromXZ(left[i], points[i].y + lift);
            const Vec3 b = Vec3::FromXZ(left[i + 1], points[i + 1].y + lift);
            const Vec3 c = Vec3::FromXZ(right[i + 1], b.y);
            const Vec3 d = Vec3::FromXZ(right[i], a.y);
            site.Lay(collider, {{a, b, c}, {a, c, d}}, top, JointHeading(plan[i], plan[i + 1]));
            // The walls follow the edges of the quad in one turning direction, a to b to c to d,
            // so that they all face alike. The ends are closed only at the first and last piece,
            // since the others meet a neighbour there.
            side(a, b);
            side(c, d);
            if (i == 0)
                side(d, a);
            if (i + 2 == points.size())
                side(b, c);
        }
    };
    band(-width / 2, width / 2, 0, pavement);
    if (parapet > 0) {
        band(-width / 2 - ParapetWidth, -width / 2, parapet, masonry);
        band(width / 2, width / 2 + ParapetWidth, parapet, masonry);
    }
    for (const Outline& leg : Convex::Ribbon(plan, -width / 2, width / 2)) {
        // A raised way is never crossed, whatever it carries.
        site.Claim(LandUse::Paved, leg);
        if (pavement.use == LandUse::Road)
            site.Claim(LandUse::Road, leg);
    }
}

void Stairs(Site& site, const Spot& spot, float width, float rise, float run, int steps, Color tint)
{
    // Each step reaches back to the end of the run, under those above it, so none hangs over a
    // gap. With a rise of 1.5, a run of 3 and 10 steps, the last spans 1.35 to 1.5 in height and
    // 2.7 to 3 in depth. Colliders and drawing share this function and so cannot differ.
    const auto step = [=](int i) {
        return Bounds{{-width / 2, rise * i / steps, run * i / steps},
                      {width / 2, rise * (i + 1) / steps, run}};
    };
    for (int i = 0; i < steps; ++i)
        site.Solid("Steps", spot, step(i).Center(), step(i).Size());
    site.Draw(spot, {width / 2 + run, rise}, [=](MeshBuilder& mesh, Detail) {
        for (int i = 0; i < steps; ++i)
            mesh.Use(Surface::Plaster, tint.Shaded(i % 2 ? 0.94f : 1))
                .Block(step(i).min, step(i).max);
    });
}

void Fence(Site& site, Vec3 from, Vec3 to, const FenceStyle& style)
{
    /// From the middle of a square pier to its corners.
    constexpr float PierRadius = 0.3f;
    constexpr float PierWidth = PierRadius * 1.414f;
    // A fence of 100 becomes 5 pieces of 20. If both ends are the same point there is no piece,
    // and nothing is built.
    const std::vector<Vec3> ends = InPieces<Vec3>(std::array{from, to}, 24);
    for (size_t i = 0; i + 1 < ends.size(); ++i) {
        // The quarter turn makes the spot's x run along the fence, as the collider, the claim and
        // the drawing expect.
        const Spot spot{(ends[i] + ends[i + 1]) / 2, (to - from).Yaw() + 90};
        const float length = Distance(ends[i], ends[i + 1]);
        const float height = style.height;
        // Half a pier stands out past each end of the piece, which makes one PierWidth in all.
        site.Solid(style.collider, spot, {0, height / 2, 0}, {length + PierWidth, height, 0.3});
        site.Claim(LandUse::Building, spot.Plan(-length / 2, length / 2, -0.2f, 0.2f));
        site.Draw(spot, {length / 2 + 1, height + 1}, [=](MeshBuilder& mesh, Detail detail) {
            const auto pier = [&](float x) {
                mesh.Use(Surface::Plaster, style.stone)
                    .Lathe({x, 0, 0},
                           {{PierRadius, 0}, {PierRadius, height + 0.1f}, {0, height + 0.3f}}, 4,
                           Shading::Flat);
            };
            // One pier at the start and one at the far end of each bay, so 5 bays have 6 piers.
            pier(-length / 2);
            mesh.Box({0, 0.1, 0}, {length, 0.3, 0.3});
            Ornaments::OnBays(mesh, length, style.bay, [&](float bay, int) { pier(bay / 2); });
            mesh.Use(Surface::Matte, style.iron);
            for (const float y : {0.42f, height - 0.1f})
                mesh.Box({0, y, 0}, {length, 0.06, 0.07});
            if (detail != Detail::Fine)
                return;
            Ornaments::OnBays(mesh, length, style.bars, [&](float, int) {
                mesh.Lathe({}, {{0.028, 0.2}, {0.028, height}}, 3);
            });
        });
    }
}

void Enclosure(Site& site, const Rect& area, const FenceStyle& style, float gateX, float gateWidth)
{
    const Outline corners = Convex::Of(area);
    const auto fence = [&](Vec2 from, Vec2 to) {
        Fence(site, Vec3::FromXZ(from, Terrain::Plain), Vec3::FromXZ(to, Terrain::Plain), style);
    };
    // Side 0 runs from corners[0] to corners[1] and is the one with the gate. With a gate it is
    // skipped here and built below in two parts: for x from 0 to 40 and a gate of 6 at 20, from 0
    // to 17 and from 23 to 40. So gateX is a position on the plan, not an offset from the area's
    // edge.
    for (size_t i = gateWidth > 0 ? 1 : 0; i < corners.size(); ++i)
        fence(corners[i], corners[(i + 1) % corners.size()]);
    if (gateWidth > 0) {
        fence(corners[0], {gateX - gateWidth / 2, area.y});
        fence({gateX + gateWidth / 2, area.y}, corners[1]);
    }
}

} // namespace Zolvan::Works
