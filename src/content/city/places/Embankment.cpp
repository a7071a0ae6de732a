/*
 * Lays out a riverside park in world coordinates, where z grows towards the water and the quay
 * edge lies at 549. The quay strip, the lounge deck and the inland walks are built in turn on one
 * Site, and the trees are added by a separate entry point. Both entry points lean on the same list
 * of crossing paths, so a path moved there also moves the gaps in the lamps, benches and trees.
 * Objects that need the scene root are handed over as callbacks.
 */
#include "content/city/land/Terrain.h"
#include "content/city/parts/Colors.h"
#include "content/city/parts/Furniture.h"
#include "content/city/parts/Hall.h"
#include "content/city/parts/Trees.h"
#include "content/city/parts/Works.h"
#include "content/city/places/Places.h"
#include "content/kit/Kit.h"
#include "engine/scene/SceneObject.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>

namespace Zolvan {
namespace {

using Line = std::array<Vec2, 2>;

constexpr float QuayZ = 549;
constexpr float QuayWest = -80;
constexpr float QuayEast = 630;
/// Paths that run from the park to the water.
constexpr std::array Crosswalks{300.0f, 360.0f, 540.0f};

bool OnCrosswalk(float x)
{
    // The bound is strict: for the path at 360, x 356.5 is on it and x 366 is not.
    return std::ranges::any_of(Crosswalks, [x](float path) { return std::abs(x - path) < 6; });
}

void DrawLifebuoy(MeshBuilder& mesh)
{
    mesh.Use(Surface::Matte, Colors::Iron).Block({-0.05, -1.25, 0}, {0.05, 0.5, 0.1});
    // The tilted frame lasts as long as this variable, so the ring and its four balls stand
    // upright while the post above stays untilted.
    const auto upright = mesh.At({0, 0, -0.1}, Quat::Euler(90, 0, 0));
    mesh.Tint(Color::Hex(0xe8552f)).Torus({}, 0.3f, 0.14f, 12).Tint(Colors::Trim);
    for (const Vec2 at : Outlines::Ellipse({0.3, 0.3}, 4))
        mesh.Sphere(Vec3::FromXZ(at), 0.085f, 6);
}

void AddLifebuoys(SceneObject& root)
{
    // Built on the first call and then shared by the eight objects. The post reaches 1.25 below
    // the origin, so the height of -12.75 puts its foot at -14.
    static const auto lifebuoy = Kit::MakeMesh("Lifebuoy", DrawLifebuoy);
    for (int i = 0; i < 8; ++i) {
        Kit::AddMesh(root, fmt::format("EmbankmentFurniture{}", i), lifebuoy, Materials::Palette(),
                     {136 + 64 * i, -12.75, 548.5});
    }
}

void Promenade(Site& site)
{
    // A width of 27 about z 535.5 covers 522 to 549, exactly up to the quay edge.
    Works::Walkway(site, Line{{{QuayWest, 535.5}, {700, 535.5}}}, 27, Pavements::Square);
    // Ten pieces of 71 fill the 710 from west to east. Another quay length needs another step, or
    // the last piece overshoots.
    for (float x = QuayWest; x < QuayEast; x += 71) {
        site.Inlay(Convex::Span(x, x + 71, 538.6f, 542.4f), Pavements::CycleLane);
        site.Inlay(Convex::Span(x, x + 71, 522, 524.5f), Pavements::Clinker);
        site.Inlay(Convex::Span(x, x + 71, 547.6f, QuayZ), Pavements::Kerb);
    }
    for (float x = QuayWest + 9; x < QuayEast; x += 12) {
        // Turned by 45 degrees, the outer square reaches 5.1 from its middle, which keeps it clear
        // of the bands at 524.5 and 538.6. The smaller squares lie slightly higher, so they show
        // on top.
        const Spot diamond{{x, 0, 531.5}, 45};
        site.Inlay(diamond.Plan(-3.6f, 3.6f, -3.6f, 3.6f),
                   Pavements::Clinker.Tinted(Color::Hex(0x9fb0b5)), 45);
        site.Inlay(diamond.Plan(-2.6f, 2.6f, -2.6f, 2.6f), Pavements::Square.At(0.006f), 45);
        site.Inlay(diamond.Plan(-1, 1, -1, 1), Pavements::Clinker.At(0.012f), 45);
    }
    Works::Dashes(site, {QuayWest, 540.5}, {QuayEast, 540.5});
    Works::Fence(site, {QuayWest, Terrain::Plain, QuayZ - 0.15f},
                 {QuayEast, Terrain::Plain, QuayZ - 0.15f}, Works::Railing);
    // Lamps and benches alternate every 12, and each is tested by itself: at x 361 the lamp is
    // dropped but the bench at 373 stays, at x 529 it is the other way round. The upper limit
    // keeps the last bench on the quay.
    for (float x = QuayWest + 9; x < QuayEast - 12; x += 24) {
        if (!OnCrosswalk(x))
            Furniture::Lamp(site, OnGround({x, 546.8}));
        if (OnCrosswalk(x + 12))
            continue;
        Furniture::Bench(site, OnGround({x + 12, 544.6}));
        Furniture::FlowerBed(site, OnGround({x + 12, 523.2}), 1.2f);
    }
    site.Then(AddLifebuoys);

    // The slipway spans x 634 to 646, just past the end of the railing at 630.
    Works::Causeway(site, {{640, Terrain::Plain, QuayZ}, {640, -18, 570}}, 12, Terrain::Bed,
                    {Surface::Stone, Colors::Concrete, 0}, 0, "SwimmingSlipway");
    Furniture::Signboard(site, OnGround({652, 546}, 180), "СПУСК К ВОДЕ", 4.5f, 2.6f,
                         Color::Hex(0x2d527d));
    Works::Walkway(site, Line{{{698, 532.5}, {750, 570.54}}}, 10);
}

/// A deck with parasols where friends sit by the river.
void Lounge(Site& site)
{
    constexpr Vec2 Middle{575, 482};
    site.Pave(Convex::Disc(Middle, 11, 8), {Surface::Timber, Colors::Wood, 0});
    Works::Walkway(site, Line{{{540, 482}, {566, 482}}}, 3);
    // The spot is turned first and then moved along its own axis, which puts the tables on a
    // circle of radius 8. The lamps stand further out, at angles halfway between two tables.
    for (const float yaw : {0.0f, 60.0f, 120.0f, 180.0f})
        Furniture::CafeTable(site, OnGround(Middle, yaw).Moved({0, 0, 8}), Colors::Cream);
    for (const float yaw : {30.0f, 150.0f})
        Furniture::Lamp(site, OnGround(Middle, yaw).Moved({0, 0, 10}));
}

} // namespace

void Places::Embankment(Site& site)
{
    site.markingsName = "SurfaceDecals_River";
    site.Claim(LandUse::Park, Convex::Span(QuayWest, 740, 400, QuayZ));
    Promenade(site);
    Lounge(site);

    // The ends lie 3 beyond the outer crossing paths, half a path's width, so the corners close.
    const Line parkWalk{{{297, 467}, {543, 467}}};
    Works::Walkway(site, parkWalk, 6);
    // The path at 360 starts further inland, where its edge at 357 touches the small paved area
    // below.
    for (const float x : Crosswalks)
        Works::Walkway(site, Line{{{x, x == 360 ? 436 : 467}, {x, 522}}}, 6);
    for (float x = 318; x < 540; x += 30) {
        Furniture::Lamp(site, OnGround({x, 469.7}));
        Furniture::Bench(site, OnGround({x + 6, 463.6}));
    }
    site.Pave(Convex::Span(324, 357, 435, 446), Pavements::Footway);
    site.Pave(Convex::Span(466, 494, 438, 464), Pavements::Footway);
    Hall{24, 18, 7.5f, Colors::Trim, Color::Hex(0x2a8fb0)}.Build(site, OnGround({480, 438}),
                                                                 "Спортзал «Волнорез»");
}

void Places::RiversideTrees(Site& site)
{
    std::vector<Vec3> trees;
    for (const float z : {459.5f, 473.5f, 519.0f}) {
        for (float x = 309; x < 535; x += 9.5f) {
            // Applies to the row at 459.5, which would otherwise block the front of the gym: the
            // trees at 470.5, 480 and 489.5 drop out.
            const bool beforeGym = z < 467 && std::abs(x - 480) < 17;
            if (OnCrosswalk(x) || beforeGym)
                continue;
            trees.push_back({x, Terrain::Plain, z});
            site.Column("TreeTrunks", trees.back(), 0.3f, 3, 3);
            site.Claim(LandUse::Open, Convex::Disc({x, z}, 3, 4));
        }
    }
    // The list is captured by copy, since the local one is gone once this function returns.
    site.Then([trees](SceneObject& root) {
        Trees::AddSpecimenRow(root.CreateChild("AdditionalCityTrees"), trees, 0.95f);
    });
}

} // namespace Zolvan
