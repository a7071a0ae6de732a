/*
 * Builds a paved fortress plaza with its patterns, gardens, fence and surrounding buildings. The
 * plaza is a solid slab slightly above the ground, and flat layers of stone and lawn are laid over
 * it. Those layers overlap a great deal, so their lifts decide which one shows. The main function
 * claims the ground, registers the slab to be added through a callback, and then adds patterns,
 * gardens, walls, fence and houses.
 */
#include "content/city/parts/Colors.h"
#include "content/city/parts/Furniture.h"
#include "content/city/parts/House.h"
#include "content/city/parts/Trees.h"
#include "content/city/parts/Works.h"
#include "content/city/places/Places.h"
#include "content/kit/Kit.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"

#include <array>

namespace Zolvan {
namespace {

constexpr float PlazaLevel = 0.06f;
constexpr Bounds Plaza{{-80, -0.3, -107}, {80, PlazaLevel, 70}};

// Lifts include PlazaLevel, since anything lower would be buried in the slab. They rise from bands
// at 0.065 to the avenue at 0.072 and beds at 0.08, and that order decides what covers what.
constexpr Pavement Band{Surface::Paving, Color::Hex(0xb9a48f), PlazaLevel + 0.005f};
constexpr Pavement Avenue{Surface::Tiles, Color::Hex(0xefe8da), PlazaLevel + 0.012f};
constexpr Pavement Bed{Surface::Lawn, Color::Grey(1), PlazaLevel + 0.02f};

Spot OnPlaza(float x, float z, float yaw = 0)
{
    return {{x, PlazaLevel, z}, yaw};
}

void AddPaving(SceneObject& root)
{
    const std::string name = "KremlinCourtyardPaving";
    // The mesh is built around the origin because the object that carries it is placed at the
    // plaza's centre.
    auto slab = Kit::MakeMesh(name, Bounds::Around({}, Plaza.Size()), [](MeshBuilder& mesh) {
        mesh.Tint(Pavements::Square.tint).Box({}, Plaza.Size());
    });
    SceneObject& paving = Kit::AddSolid(root, name, Plaza.Center(), Plaza.Size()).Object();
    MeshRenderer::AddTo(paving, std::move(slab), {Materials::Of(Surface::Paving)}).castShadows =
        false;
}

/// An eight-pointed star in a ring, set in the paving.
void Rosette(Site& site, Vec2 center, float radius)
{
    Pavement stone{Surface::Tiles, {}, Avenue.lift};
    // Every call changes stone, raising it by another 0.002, so the order of calls is the order of
    // layers. The seven pieces end 0.014 above the avenue, and later ones cover earlier ones.
    const auto next = [&](uint32_t color) {
        return stone = stone.Lifted(0.002f).Tinted(Color::Hex(color));
    };
    // Two squares, one turned by 45 degrees, make the eight points. A corner reaches 1.41 times
    // half the side: 0.62 of the radius becomes 0.88, still inside the ring that starts at 0.92.
    const auto star = [&](float half, uint32_t color) {
        for (const float yaw : {0.0f, 45.0f})
            site.Inlay(Spot{Vec3::FromXZ(center), yaw}.Plan(-half, half, -half, half), next(color));
    };
    site.Inlay(Convex::Disc(center, radius, 32), next(0xa9705c));
    site.Inlay(Convex::Disc(center, radius * 0.92f, 32), next(0xefe8da));
    star(radius * 0.62f, 0x5aa5ad);
    star(radius * 0.45f, 0xefe8da);
    site.Inlay(Convex::Disc(center, radius * 0.3f, 8), next(0xd9ac58));
}

void Pattern(Site& site)
{
    for (float x = -70; x <= 70; x += 20)
        site.Inlay(Convex::Span(x - 0.625f, x + 0.625f, -107, 70), Band);
    for (float z = -100; z <= 60; z += 20)
        site.Inlay(Convex::Span(-80, 80, z - 0.625f, z + 0.625f), Band);
    // Wider than the avenue by 0.6 on each side and 0.004 lower, it shows as a border. At 0.068 it
    // still covers the bands at 0.065.
    site.Inlay(Convex::Span(-4.6f, 4.6f, -107, -6),
               Avenue.Tinted(Color::Hex(0xa9705c)).Lifted(-0.004f));
    site.Inlay(Convex::Span(-4, 4, -107, -6), Avenue);
    Rosette(site, {0, -50}, 8);
    Rosette(site, {0, -94}, 5);
}

/// A lawn in a stone edging, with a row of trees down its middle.
void Parterre(Site& site, float x0, float x1, float z0, float z1, Tree kind)
{
    // The edging is a larger rectangle under the lawn, so 0.3 of it shows all round. Its lift of
    // 0.074 lies between the avenue and the bed.
    site.Inlay(Convex::Span(x0 - 0.3f, x1 + 0.3f, z0 - 0.3f, z1 + 0.3f),
               Pavements::Kerb.At(Bed.lift - 0.006f));
    site.Inlay(Convex::Span(x0, x1, z0, z1), Bed);
    const float middle = (x0 + x1) / 2;
    Trees::Row(site, std::array<Vec2, 2>{{{middle, z0}, {middle, z1}}}, 9, 0, kind);
    for (const float x : {x0 + 1.5f, x1 - 1.5f})
        Trees::Row(site, std::array<Vec2, 2>{{{x, z0}, {x, z1}}}, 6, 0, Tree::Bush);
}

void Gardens(Site& site)
{
    // Beds are 36 long and start 40 apart, which leaves passages of 4 between them.
    for (const float z : {-78.0f, -38.0f, 2.0f}) {
        Parterre(site, -68, -52, z, z + 36, z == 2 ? Tree::Spruce : Tree::Linden);
        // The east side has no bed at -78, so its row starts at -38.
        if (z > -78)
            Parterre(site, 53, 68, z, z + 36, z == 2 ? Tree::Spruce : Tree::Linden);
    }
    // Plants six birches, from z -76 to -21. The next step lands on -10, which the strict
    // comparison leaves out.
    for (float z = -76; z < -10; z += 11) {
        Trees::Plant(site, OnPlaza(-47, z).position, Tree::Birch);
        site.Inlay(Convex::Disc({-47, z}, 1.1f, 8), Bed);
        Furniture::Bench(site, OnPlaza(-39.5f, z + 5, 90));
    }
    for (const float side : {-1.0f, 1.0f}) {
        Furniture::FlowerBed(site, OnPlaza(side * 15.5f, -27), 3.6f);
        Furniture::Fountain(site, OnPlaza(side * 40, 14), 4.5f);
        for (const float z : {-76.0f, -58.0f, -40.0f, -22.0f, -4.0f})
            Furniture::Lamp(site, OnPlaza(side * 22.5f, z));
        // Each bench is halfway between two lamps of the same row, as -67 is between -76 and -58.
        for (const float z : {-67.0f, -49.0f, -31.0f})
            Furniture::Bench(site, OnPlaza(side * 22.5f, z, side * -90));
        for (const float x : {14.0f, 34.0f, 54.0f, 74.0f}) {
            Furniture::Lamp(site, OnPlaza(side * x, -97));
            Furniture::FlowerBed(site, OnPlaza(side * (x + 10), -100), 1.8f);
        }
        for (const float z : {30.0f, 44.0f, 58.0f}) {
            Trees::Plant(site, OnPlaza(side * 38, z).position, Tree::Spruce);
            site.Inlay(Convex::Disc({side * 38, z}, 2.6f, 12), Bed);
        }
        Furniture::Flagpole(site, OnPlaza(side * 11.5f, -86),
                            side < 0 ? Color::Hex(0x2e9c62) : Color::Hex(0xd1433c));
    }
}

} // namespace

void Places::Courtyard(Site& site)
{
    site.Claim(LandUse::Paved, Convex::Span(Plaza.min.x, Plaza.max.x, Plaza.min.z, Plaza.max.z));
    site.Then(AddPaving);
    Pattern(site);
    Gardens(site);
    KulSharif(site);
    KremlinWall(site, Rect::Between({-200, -200}, {85, 70}));

    constexpr Works::FenceStyle Grille{"KremlinFenceCollision", 2,           5, 0.3f,
                                       Colors::Whitewash,       Colors::Iron};
    // The two runs start 10 from the middle, leaving an opening of 20 for the avenue.
    for (const float side : {-1.0f, 1.0f})
        Works::Fence(site, {side * 10, PlazaLevel, -84}, {side * 80, PlazaLevel, -84}, Grille);

    // The old cadet school closes the plaza on the west.
    for (const float z : {-62.0f, 32.0f}) {
        // Turned by 90 degrees, the width of 54 runs along z: from -89 to -35 and from 5 to 59.
        // The space between them stays open.
        House{.width = 54, .storeys = 3, .wall = Color::Hex(0xf0d288), .roof = Colors::RoofGreen}
            .Build(site, {{-84, 0, z}, 90});
    }
    site.Mark(Convex::Span(-3.25f, 3.25f, -108.4f, -108), Colors::RoadPaint);
}

} // namespace Zolvan
