/*
 * Supplies the frames and shapes that buildings are put together from. OnWalls and OnBays move the
 * mesh into a local frame, call the given drawing and leave the frame again, so they nest: walls
 * first, then the bays of each. The other functions add geometry in whatever frame is current.
 * Glass picks its cells by seed alone, so equal seeds look alike.
 */
#include "content/city/parts/Ornaments.h"

#include "content/kit/Noise.h"

#include <algorithm>
#include <cmath>

namespace Zolvan::Ornaments {
namespace {

// Whole numbers, so that a pane starts on the border of a cell and not inside one.
Vec2 FirstCell(int seed)
{
    return {Noise::Hash(seed, 1) % 97, Noise::Hash(seed, 2) % 89};
}

} // namespace

void OnWalls(MeshBuilder& mesh, const Outline& plan, const WallDrawing& draw)
{
    for (size_t i = 0; i < plan.size(); ++i) {
        const Vec2 edge = plan[(i + 1) % plan.size()] - plan[i];
        // The frame lasts as long as this variable, so it must be named and stay alive during the
        // draw call.
        const auto wall = mesh.At(Vec3::FromXZ(plan[i] + edge / 2), Vec3::FromXZ(edge).Yaw() + 90);
        draw(edge.Length(), static_cast<int>(i));
    }
}

void OnBays(MeshBuilder& mesh, float width, float spacing, const WallDrawing& draw)
{
    // The count is rounded and the bays stretched to fit: 30 at a spacing of 4.6 gives 7 bays of
    // 4.29. At least one bay remains on a narrow wall, which also avoids dividing by zero.
    const int count = std::max(1, Math::RoundToInt(width / spacing));
    const float bay = width / count;
    for (int i = 0; i < count; ++i) {
        const auto frame = mesh.At({(i + 0.5f) * bay - width / 2, 0, 0});
        draw(bay, i);
    }
}

Outline RegularPlan(int sides, float apothem)
{
    // Corners lie farther out than sides: a hexagon of apothem 1 has radius 1.155. Starting at 60
    // degrees puts its first side between 60 and 120, squarely about +z.
    const float radius = apothem / std::cos(Math::Pi / sides);
    return Outlines::Ellipse({radius, radius}, sides, 90 - 180.0f / sides);
}

void Glaze(MeshBuilder& mesh, Surface surface, Vec3 center, Vec2 size, Vec2 cells, int seed,
           Color tint)
{
    mesh.Use(surface, tint).Panel(center, size, FirstCell(seed), FirstCell(seed) + cells);
}

void GlazeArch(MeshBuilder& mesh, const Outline& arch, Vec3 foot, Vec2 pane, int seed, Color tint)
{
    std::vector<Vec3> corners;
    std::vector<Vec2> uvs;
    for (const Vec2 corner : arch) {
        corners.push_back(foot + Vec3{corner.x, corner.y, 0});
        // Cells count from the outline's first corner: an arch 2.4 wide with panes of 0.8 spans 3
        // cells.
        uvs.push_back(FirstCell(seed) + (corner - arch.front()) / pane);
    }
    mesh.Use(Surface::Glazing, tint).Face(corners, uvs);
}

void Archivolt(MeshBuilder& mesh, const Outline& arch, Vec3 foot, float width, float depth)
{
    // Relies on an outline that is centred on x 0 and starts at its left foot.
    const float half = -arch.front().x;
    const float height = std::ranges::max(arch, {}, &Vec2::y).y;
    // Scaling about the foot keeps the ends on the ground. The 1.3 makes the crown thicker than
    // the legs.
    const Vec2 grown{(half + width) / half, (height + 1.3f * width) / height};

    std::vector<MeshBuilder::Ring> rows(4);
    for (size_t i = 0; i < arch.size(); ++i) {
        // Starting one corner late leaves the edge between the first two corners, the bottom,
        // without a moulding.
        const Vec2 inner = arch[(i + 1) % arch.size()];
        const Vec2 outer = inner * grown;
        rows[0].push_back(foot + Vec3{outer.x, outer.y, 0});
        rows[1].push_back(foot + Vec3{outer.x, outer.y, depth});
        rows[2].push_back(foot + Vec3{inner.x, inner.y, depth});
        rows[3].push_back(foot + Vec3{inner.x, inner.y, 0});
    }
    mesh.Sheet(rows, Shading::Flat);
}

void HipRoof(MeshBuilder& mesh, Vec3 eaves, Vec2 size, float rise, float inset)
{
    // Leaves a top at least 0.1 across, so a large inset gives a ridge and never turns the upper
    // ring inside out.
    inset = std::min({inset, size.x / 2 - 0.05f, size.y / 2 - 0.05f});
    const auto ring = [&](float in, float y) {
        MeshBuilder::Ring corners;
        for (const Vec2 corner : Outlines::Rectangle(size - Vec2{in, in} * 2))
            corners.push_back(eaves + Vec3::FromXZ(corner, y));
        return corners;
    };
    mesh.Loft({ring(0, 0), ring(inset, rise)}, Shading::Flat);
}

void Column(MeshBuilder& mesh, Vec3 base, float radius, float height, Detail detail)
{
    mesh.Cone(base, radius, height, Sides(detail, 12), radius * 0.85f);
    if (detail != Detail::Fine)
        return;
    // Base and capital lie within the column's height, so its top is the same at every detail.
    const Vec3 slab{radius * 2.5f, radius * 0.8f, radius * 2.5f};
    mesh.Box(base + Vec3{0, slab.y / 2, 0}, slab);
    mesh.Box(base + Vec3{0, height - slab.y / 2, 0}, slab);
}

void Portico(MeshBuilder& mesh, int columns, float width, float height, float depth, Detail detail)
{
    const float half = width / 2;
    const float beam = height * 0.12f;
    // The spacing is an exact share of the width, so there is one bay for each column.
    OnBays(mesh, width, width / columns, [&](float, int) {
        Column(mesh, {0, 0, depth - height * 0.07f}, height * 0.05f, height, detail);
    });
    mesh.Block({-half, height, 0}, {half, height + beam, depth});
    const float eaves = height + beam;
    mesh.Extrude({{-half - 0.4f, eaves}, {half + 0.4f, eaves}, {0, eaves + width * 0.19f}}, -2,
                 depth + 0.3f);
}

void Onion(MeshBuilder& mesh, Vec3 base, float radius, Color color, Detail detail)
{
    const Outline profile{{0.75, 0}, {1, 0.55}, {0.8, 1.15}, {0.28, 1.7}, {0.05, 2.3}};
    // Scaled by the radius, so the numbers below are for a dome of radius 1; the spike then ends
    // at 3.4.
    const auto frame = mesh.At(base, 0, radius);
    mesh.Use(Surface::FloodlitGlaze, color)
        .Lathe({}, Outlines::Smoothed(profile, detail == Detail::Fine ? 3 : 1), Sides(detail, 20));
    mesh.Tint(Colors::Gold).Sphere({0, 2.3, 0}, 0.13f, 6);
    mesh.Box({0, 2.85, 0}, {0.07, 1.1, 0.07}).Box({0, 3, 0}, {0.55, 0.07, 0.07});
}

void Crescent(MeshBuilder& mesh, Vec3 base, float height, Detail detail)
{
    const auto frame = mesh.At(base, 0, height);
    mesh.Use(Surface::FloodlitGlaze, Colors::Gold).Cone({}, 0.04f, 0.66f, 5, 0.012f);
    mesh.Sphere({0, 0.12, 0}, 0.095f, Sides(detail, 8));
    mesh.Sphere({0, 0.33, 0}, 0.06f, Sides(detail, 8));

    constexpr int Steps = 10;
    std::vector<Vec3> arc;
    std::vector<float> thickness;
    for (int step = 0; step <= Steps; ++step) {
        const float share = static_cast<float>(step) / Steps;
        // Runs from 105 to 395 degrees, which leaves a gap of 70 near the top between the horns.
        // The sine swells the tube from 0.005 at the tips to 0.047 midway.
        const float angle = Math::Radians(105 + 290 * share);
        arc.push_back({0.18f * std::cos(angle), 0.82f + 0.18f * std::sin(angle), 0});
        thickness.push_back(0.005f + 0.042f * std::sin(Math::Pi * share));
    }
    mesh.Tube(arc, thickness, 4);
}

} // namespace Zolvan::Ornaments
