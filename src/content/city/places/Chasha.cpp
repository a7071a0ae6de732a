/*
 * Builds a cauldron-shaped landmark on a round terrace, with the plaza, alley and towers around
 * it. Ground is claimed and paved first, then the building is added as a drawn model plus separate
 * collision shapes. The model and the collision share the radii and the rib function, so what is
 * seen and what is solid stay together. Most of the layout is placed relative to one centre spot,
 * while the park, the alley and the towers use fixed coordinates.
 */
#include "content/city/land/Terrain.h"
#include "content/city/parts/Furniture.h"
#include "content/city/parts/Ornaments.h"
#include "content/city/parts/Parks.h"
#include "content/city/parts/Slab.h"
#include "content/city/parts/Works.h"
#include "content/city/places/Places.h"
#include "content/kit/Kit.h"

namespace Zolvan {
namespace {

using namespace Ornaments;

// Turned by 180 degrees, so local +z points to lower world z, towards the alley and the ramp.
constexpr Spot Middle{{192.804, -14, 1641.61}, 180};
constexpr float TerraceRadius = 28;
constexpr float TerraceHeight = 1;
constexpr float CoreRadius = 13.2f;

// Kept apart from the cauldron because it is used twice: for the visible model and for the
// collision shell.
void DrawRibs(MeshBuilder& mesh, Detail)
{
    // Pairs stand 10 degrees either side of 45, 135, 225 and 315, which leaves the four axes open.
    // The ramp comes in along yaw 0.
    for (const float yaw : {35.0f, 55.0f, 125.0f, 145.0f, 215.0f, 235.0f, 305.0f, 325.0f}) {
        const auto turned = mesh.At({}, yaw);
        // The outline is distance from the centre against height. The feet, at 24 to 27.5, stay
        // inside the terrace radius of 28.
        mesh.Use(Surface::FloodlitStone, Color::Hex(0x8d6e58))
            .ExtrudeAcross({{24, 0}, {27.5, 0}, {24.5, 9}, {25.5, 22}, {20, 16}, {21.5, 8}}, -0.8f,
                           0.8f);
    }
}

/// A copper cauldron held up by four pairs of ribs over a round glass hall.
void DrawCauldron(MeshBuilder& mesh, Detail detail)
{
    constexpr Color Copper = Color::Hex(0xa8643c);
    const int sides = Sides(detail, 48);
    // The wall, the floor and the terrace's collision column all use 24 sides; a different count
    // in one would open gaps along the edge.
    mesh.Use(Surface::Stone, Color::Hex(0xd8d0c4))
        .Lathe({}, {{TerraceRadius, -0.5}, {TerraceRadius, TerraceHeight}}, 24, Shading::Flat);
    mesh.Use(Surface::Tiles, Color::Hex(0xd8d0c4))
        .Floor(Convex::Disc({}, TerraceRadius, 24), TerraceHeight);
    // Panes centred at 5 and 8 high reach from the terrace at 1 to the bowl's lower rim at 9.
    OnWalls(mesh, RegularPlan(24, CoreRadius - 0.2f), [&](float width, int i) {
        Glaze(mesh, Surface::Glazing, {0, 5, 0}, {width, 8}, {1, 2}, i);
    });

    const Outline bowl = Outlines::Smoothed(Outline{{13, 9}, {19, 13}, {23, 20}, {24, 28}}, 3);
    mesh.Use(Surface::FloodlitGlaze, Copper).Lathe({}, bowl, sides);
    // Follows the rim out, up and back in, then closes the top with a shallow roof that rises from
    // 29.5 to 31 at the centre.
    mesh.Lathe({}, {{24, 28}, {25.5, 29}, {25.5, 30.5}, {23, 30.5}, {23, 29.5}, {0, 31}}, sides);
    mesh.Tint(Colors::Gold).Lathe({}, {{23.75, 24}, {24.1, 26}}, sides);
    OnWalls(mesh, RegularPlan(24, 23.4f), [&](float, int i) {
        const auto leaning = mesh.At({0, 19.6, -0.35}, Quat::Euler(12, 0, 0));
        GlazeArch(mesh, Outlines::PointedArch(2, 3.8f), {}, {2, 4}, i);
    });
    DrawRibs(mesh, detail);
}

/// The towers behind it are one mesh, so that they show as a skyline from the far bank.
void Neighbourhood(Site& site)
{
    std::vector<std::pair<Slab, Spot>> towers;
    for (int i = 0; i < 5; ++i) {
        // The third value groups as 14 + ((i * 7) % 6), giving 14, 15, 16, 17 and 18. The first
        // two, 22 and 18, have to match the collision box below.
        const Slab slab{22,
                        18,
                        14 + i * 7 % 6,
                        Color::Hex(0xeee6d8),
                        i % 2 ? Color::Hex(0x4d8fb5) : Color::Hex(0xd9824b),
                        i};
        const Spot spot = OnGround({164 + 37 * i, 1727}, 180);
        site.Building("HouseCollision", spot, {-11, 0, -9}, {11, slab.Height(), 9});
        towers.emplace_back(slab, spot);
    }
    // The callback takes its own copy of the list, so it does not depend on this function's local
    // still existing when it runs.
    site.Then([towers](SceneObject& root) {
        Kit::AddModel(root, "ChashaDistantNeighborhoods", [towers](MeshBuilder& mesh) {
            for (const auto& [slab, spot] : towers) {
                const auto placed = mesh.At(spot.position, spot.yaw);
                slab.Draw(mesh, Detail::Coarse);
            }
        });
    });
}

} // namespace

void Places::Chasha(Site& site)
{
    const Vec2 center = Middle.position.XZ();
    site.Claim(LandUse::Park, Convex::Span(110, 340, 1540, 1690));
    site.Claim(LandUse::Open, Convex::Strip(center, {265, 1560}, 50));
    site.Pave(Convex::Disc(center, 54, 32), Pavements::Square);
    site.Inlay(Convex::Disc(center, 36, 32), Pavements::Clinker);
    for (int i = 0; i < 12; ++i) {
        // The ring starts at 15 degrees, so no lamp stands on an axis. The nearest ones are about
        // 13 to the side of the ramp's middle line.
        const Spot rim = Middle.Moved({}, 15 + 30 * i);
        Furniture::Lamp(site, rim.Moved({0, 0, 51}));
        Furniture::FlowerBed(site, rim.Moved({0, 0, 43}), 2.2f);
    }
    Parks::Alley(site, std::array<Vec2, 2>{{{100, 1556}, {340, 1556}}}, 8, 20);
    Works::Walkway(site, std::array<Vec2, 2>{{{center.x, 1560}, {center.x, 1590}}}, 10);

    site.Add({"ChashaArchitecture", Middle, {29, 32}, DrawCauldron});
    site.Claim(LandUse::Building, Convex::Disc(center, 25));
    site.Column("ChashaTerraceCollision", Middle.position, TerraceRadius, TerraceHeight, 24);
    site.Column("ChashaCoreCollision", Middle.position, CoreRadius, 12, 24);
    site.ShellOf("ChashaRibCollision", Middle, DrawRibs);
    // Climbs 1 over a run of 14.3. It ends at 27.7 from the centre because a 24-sided terrace of
    // radius 28 is just 27.76 away at the middle of a flat side, so the ramp still meets it.
    Works::Causeway(site, {Middle({0, 0, 42}), Middle({0, TerraceHeight, TerraceRadius - 0.3f})}, 8,
                    Terrain::Plain, {Surface::Tiles, Color::Hex(0xd8d0c4), 0}, 0,
                    "ChashaAccessibleRamp");
    Neighbourhood(site);
}

} // namespace Zolvan
