/*
 * Builds the palace by the river: a centre with a great arch and a bronze tree in it, two mansard
 * wings, three domes, and the square and paths around. DrawPalace composes the smaller drawing
 * functions, nesting frames so that each part is drawn about its own origin. The constants at the
 * top are shared by drawing and collision, which keeps the two in step. DrawFront is used both
 * inside the drawing and alone, as the shell of the wall with the arch.
 */
#include "content/city/parts/Furniture.h"
#include "content/city/parts/House.h"
#include "content/city/parts/Ornaments.h"
#include "content/city/parts/Trees.h"
#include "content/city/parts/Works.h"
#include "content/city/places/Places.h"
#include "engine/core/Random.h"

#include <array>

namespace Zolvan {
namespace {

using namespace Ornaments;

/// The middle of the main front, which looks north to the river.
constexpr Spot Front{{425, -14, 291}};
constexpr Color Sandstone = Color::Hex(0xffefcc);
constexpr Color Slate = Color::Hex(0x3f4f52);
constexpr float CentreHalfWidth = 12;
constexpr float CentreHeight = 22;
constexpr float CentreDepth = 52;
/// Of the columns before the centre.
constexpr std::array ColumnsX{-10.8f, -8.4f, 8.4f, 10.8f};
// The wall ends at z 4, so a column of radius 0.7 here just touches it and still fits under the
// cornice, which reaches z 5.4.
constexpr float ColumnsZ = 4.6f;
constexpr float ColumnRadius = 0.7f;
/// In the arch.
constexpr Vec3 BronzeTree{0, 0, 2.6};
// Serves as a drawing recipe and as a source of sizes: the wings' place, collision and domes are
// computed from its width, depth and eaves.
constexpr House Wing{.width = 28,
                     .depth = 50,
                     .storeys = 4,
                     .style = HouseStyle::Mansard,
                     .wall = Sandstone,
                     .roof = Slate,
                     .floodlit = true};

void DrawBronzeTree(MeshBuilder& mesh, Detail detail)
{
    // The fixed seed makes the leaves fall in the same places whenever the tree is drawn at the
    // same detail.
    Random random(7);
    mesh.Use(Surface::FloodlitGlaze, Color::Hex(0x4a4a38))
        .Lathe({}, {{1.5, 0}, {0.7, 1.5}, {0.55, 7}, {0.2, 13}}, 7);
    for (int bough = 0; bough < 9; ++bough) {
        // The nine boughs fan from -80 to 80 degrees in steps of 20. The outer tips end at about x
        // 4.5 and y 11.4, the middle one straight up at y 15.7, so the crown lies flat within the
        // arch.
        const float angle = Math::Radians(-80 + bough * 20.0f);
        const Vec3 tip{4.6f * std::sin(angle), 10.5f + 5.2f * std::cos(angle), 0};
        mesh.Tint(Color::Hex(0x4a4a38))
            .Tube({{0, 5, 0}, {tip.x * 0.35f, tip.y * 0.68f, 0.3}, tip}, {0.4f, 0.26f, 0.08f}, 5);
        for (int leaf = 0; leaf < Sides(detail, 9); ++leaf) {
            mesh.Tint(Color::Hex(0x4f9a6e).Shaded(random.Range(0.7f, 1)))
                .Ellipsoid(Lerp(Vec3{0, 10, 0}, tip, random.Range(0.45f, 1)) +
                               random.InUnitSphere(),
                           {0.75, 0.55, 0.35}, 5);
        }
    }
}

// Works in the measures of a dome of radius 9 and scales the whole. At radius 4.4 the factor is
// 0.49, so the tip at 25 comes to about 12.2 m above `base`.
void DrawDome(MeshBuilder& mesh, Vec3 base, float radius, Detail detail)
{
    const auto frame = mesh.At(base, 0, radius / 9);
    const Outline profile = Outlines::Smoothed(Outline{{9, 4}, {8.6, 8}, {6, 12.5}, {2, 15}}, 3);
    mesh.Use(Surface::FloodlitStone, Sandstone)
        .Lathe({}, {{9, 0}, {9, 3.4}, {9.7, 4}, {8, 4.1}}, 8, Shading::Flat)
        .Lathe({}, {{2.4, 14.6}, {1.6, 15.4}, {1.6, 18}, {2.1, 18.3}}, 8, Shading::Flat);
    // An eight-sided drum of radius 9 has its flat walls about 8.31 from the axis, so 8.35 puts
    // the windows just before them.
    OnWalls(mesh, RegularPlan(8, 8.35f), [&](float, int side) {
        GlazeArch(mesh, Outlines::RoundArch(2, 2.6f, 5), {0, 0.5, 0}, {1, 2.6}, side);
    });
    mesh.Use(Surface::FloodlitGlaze, Slate).Lathe({}, profile, 8, Shading::Flat);
    mesh.Lathe({}, {{2.1, 18.3}, {0.5, 20}, {0, 25}}, 8);
    std::vector<Vec3> rib;
    // The ribs follow the same smoothed profile as the roof, with the radius taken as z, so they
    // stay on its edges if the profile changes.
    for (const Vec2 point : profile)
        rib.push_back({0, point.y, point.x});
    // The half step of 22.5 degrees sets the ribs on the edges between the eight faces. A distant
    // dome has none.
    for (int i = 0; detail != Detail::Distant && i < 8; ++i) {
        const auto turned = mesh.At({}, 22.5f + 45 * i);
        mesh.Tint(Color::Hex(0xc9b27c)).Tube(rib, {0.25f}, 4);
    }
}

// Wall, moulding and glass all take their arch from here, so at one detail their corners coincide.
Outline FrontArch(Detail detail)
{
    return Outlines::RoundArch(12.5f, 18, Sides(detail, 16));
}

/// The wall with the arch, before the glass.
void DrawFront(MeshBuilder& mesh, Detail detail)
{
    constexpr float Half = CentreHalfWidth;
    const Outline arch = FrontArch(detail);
    Outline front{{-Half, 0}, arch[0]};
    // Reversed and without its first point, which is already in place, the arch becomes a notch in
    // the wall's outline, not a hole.
    front.insert(front.end(), arch.rbegin(), arch.rend() - 1);
    front.insert(front.end(), {{Half, 0}, {Half, CentreHeight}, {-Half, CentreHeight}});
    mesh.Use(Surface::FloodlitStone, Sandstone).Extrude(front, 0.5f, 4);
}

void DrawPalace(MeshBuilder& mesh, Detail detail)
{
    constexpr float Half = CentreHalfWidth;
    const Outline arch = FrontArch(detail);
    // Must come first: the block below sets no surface of its own and takes the sandstone that
    // DrawFront leaves in use.
    DrawFront(mesh, detail);
    // The tint at the end of the chain is for the cornice, gable and moulding that follow, not for
    // this block.
    mesh.Block({-Half, 0, -CentreDepth}, {Half, CentreHeight, 0.5}).Tint(Colors::Trim);
    mesh.Block({-Half - 0.7f, CentreHeight - 1, -CentreDepth - 0.5f},
               {Half + 0.7f, CentreHeight, 5.4});
    mesh.Extrude({{-Half, CentreHeight}, {Half, CentreHeight}, {0, CentreHeight + 4.4f}}, 2, 5);
    Archivolt(mesh, arch, {0, 0, 4}, 0.9f, 0.5f);
    for (const float x : ColumnsX)
        Column(mesh, {x, 0, ColumnsZ}, ColumnRadius, CentreHeight - 1, detail);
    // The glass stands just before the block's face at z 0.5, which leaves the depth of the wall
    // up to z 4 as a niche for the tree.
    GlazeArch(mesh, arch, {0, 0, 0.56}, {2.1, 3}, 5, Color::Hex(0xbfe8d0));
    {
        // The braces end the tree's frame before the dome is drawn, which would otherwise be
        // shifted by 2.6 m.
        const auto niche = mesh.At(BronzeTree);
        DrawBronzeTree(mesh, detail);
    }
    DrawDome(mesh, {0, CentreHeight, -10}, 9.5f, detail);

    for (const float side : {-1.0f, 1.0f}) {
        const auto wing = mesh.At({side * (Half + Wing.width / 2), 0, 0});
        Wing.Draw(mesh, detail);
        mesh.Use(Surface::FloodlitStone, Colors::Trim);
        // A column stands at the left edge of a bay. Leaving out the first bay puts columns
        // between bays and none at the wing's ends.
        OnBays(mesh, Wing.width, 3.1f, [&](float bay, int i) {
            if (i > 0)
                Column(mesh, {-bay / 2, 4.5, 0.3}, 0.3f, Wing.EavesHeight() - 4.5f, detail);
        });
        DrawDome(mesh, {side * 8.5f, Wing.EavesHeight() + 1.5f, -5}, 4.4f, detail);
    }
}

} // namespace

void Places::Palace(Site& site)
{
    site.Add({"PalaceOfFarmers", Front, {55, 50, 4}, DrawPalace});
    site.Building("PalaceCollision", Front, {-CentreHalfWidth, 0, -CentreDepth},
                  {CentreHalfWidth, CentreHeight, 0.5f});
    for (const float side : {-1.0f, 1.0f})
        site.Building("PalaceCollision", Front, {side * CentreHalfWidth, 0, -Wing.depth},
                      {side * (CentreHalfWidth + Wing.width), Wing.EavesHeight(), 0});
    for (const float x : ColumnsX)
        site.Column("PalaceColumns", Front({x, 0, ColumnsZ}), ColumnRadius, CentreHeight - 1, 8);
    // The boxes above leave out the stretch from z 0.5 to 4, where a plain box would block the
    // arch.
    site.ShellOf("PalaceFront", Front, DrawFront);
    site.Column("BronzeTree", Front(BronzeTree), 1, 8, 7);

    site.Claim(LandUse::Park, Convex::Span(250, 545, 205, 400));
    site.Pave(Convex::Span(335, 500, 288, 334), Pavements::Square);
    site.Inlay(Convex::Disc({425, 314}, 15, 24), Pavements::Clinker);
    site.Claim(LandUse::Open, Convex::Span(350, 470, 334, 362));
    Furniture::Fountain(site, OnGround({425, 316}), 5);
    for (const float x : {372.0f, 408.0f, 442.0f, 478.0f}) {
        Furniture::Lamp(site, OnGround({x, 300}));
        // The beds go outwards from their lamps on both sides of x 425, which keeps the middle
        // clear before the fountain.
        Furniture::FlowerBed(site, OnGround({x + (x < 425 ? -6 : 6), 299}), 2.4f);
    }
    for (const float x : {408.0f, 442.0f, 454.0f})
        Furniture::Bench(site, OnGround({x, 332}, 180));
    Works::Walkway(site, std::array<Vec2, 2>{{{310, 250}, {340, 310}}}, 10, Pavements::Footway);

    const std::array<Vec2, 2> toRiver{{{396, 314}, {360, 440}}};
    Works::Walkway(site, toRiver, 7);
    // These points lie on the line of `toRiver`, between z 360 and 430, so lamps and trees begin
    // past the square. If the path moves, they must be worked out again.
    const std::array<Vec2, 2> planted{{{382.9, 360}, {362.9, 430}}};
    Furniture::Lamps(site, planted, 24, 3.2f);
    for (const float side : {-6.5f, 6.5f})
        Trees::Row(site, planted, 10, side, Tree::Linden);
    Works::Road(site, std::array<Vec2, 3>{{{488, 345}, {600, 345}, {600, 325}}}, 7);
}

} // namespace Zolvan
