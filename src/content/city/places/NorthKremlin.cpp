/*
 * Builds the north end of the Kremlin: a leaning brick tower, a white domed cathedral, a long
 * palace house and a yard with three wings, with their paving, lamps and trees. The drawing
 * functions work in their building's own space, and the collision boxes are given apart from them
 * in the same coordinates, so a wall that moves must be moved in both. The tower goes in through
 * `site.Then`, because AddTower needs the scene root to wire a component to the tower object and
 * its lamps.
 */
#include "content/city/parts/Furniture.h"
#include "content/city/parts/House.h"
#include "content/city/parts/Ornaments.h"
#include "content/city/parts/Trees.h"
#include "content/city/parts/Works.h"
#include "content/city/places/Places.h"
#include "content/kit/Kit.h"
#include "engine/render/Light.h"
#include "engine/scene/SceneObject.h"
#include "game/world/props/SuyumbikeLandmark.h"

#include <fmt/format.h>

#include <array>

namespace Zolvan {
namespace {

using namespace Ornaments;

constexpr Spot TowerSpot{{24, 0, 292}, 180};
constexpr float LeanDegrees = 1.9f;
constexpr float GateWidth = 4.4f;
constexpr float GateHeight = 8.4f;
constexpr Color TowerBrick = Color::Hex(0xb9583f);
constexpr Color Shadowed = Color::Hex(0x3a2c28);

// Serves twice: as the line of the paving and lamps, and as the landmark's approach path. It stops
// at z 272, short of the gate, which faces z 286 because the tower is turned by 180 degrees.
const std::vector<Vec2> Approach{{43, 79}, {43, 200}, {24, 250}, {24, 272}};
// The first and last points are the same, which closes the loop. It keeps 6 m off the tower: x
// runs from 12 to 36, while the walls stand at 18 and 30.
const std::vector<Vec2> Loop{{24, 280}, {36, 280}, {36, 304}, {12, 304}, {12, 280}, {24, 280}};

// A tier begins at the `top` of the one before it, so tiers must be listed from the ground up.
// `top` is a height above the ground, not above the tier below.
struct Tier {
    int sides;
    float apothem;
    float top;
};

/// Six of brick; the seventh is the spire.
constexpr std::array<Tier, 6> Tiers{
    {{4, 6, 12}, {4, 4.9f, 19}, {4, 3.9f, 25}, {8, 3.3f, 31}, {8, 2.7f, 36.5f}, {8, 1.6f, 46}}};

// Puts a wall 1 m thick, from z 5 to 6, before the tower's body, and fills its arch with a dark
// backing and a lattice. The body itself ends at z 5, so the opening looks 1 m deep.
void DrawGate(MeshBuilder& mesh, Detail detail)
{
    const Outline arch = Outlines::RoundArch(GateWidth, GateHeight, Sides(detail, 12));
    // The wall is one outline without a hole: along the ground to the arch's first point, back
    // through its other points in reverse down to `arch[1]`, then round the outside. Adding
    // `arch[0]` again would double a corner.
    Outline front{{-6, 0}};
    front.push_back(arch[0]);
    front.insert(front.end(), arch.rbegin(), arch.rend() - 1);
    front.insert(front.end(), {{6, 0}, {6, Tiers[0].top}, {-6, Tiers[0].top}});
    mesh.Use(Surface::FloodlitBrick, TowerBrick).Extrude(front, 5, 6);
    Archivolt(mesh.Tint(Color::Hex(0xd18563)), arch, {0, 0, 6}, 0.6f, 0.25f);
    for (const float x : {-5.0f, -3.7f, 3.7f, 5.0f})
        Column(mesh, {x, 0, 6.1}, 0.36f, 10, detail);

    // The layers stand a little apart, at z 5.05, 5.2 and 5.22, so that neither the backing and
    // the body at z 5 nor the crossing bars lie in one plane and flicker.
    mesh.Use(Surface::Matte, Shadowed).Plate(arch, {0, 0, 5.05});
    mesh.Use(Surface::FloodlitGlaze, Colors::Gold);
    mesh.Plate(Outlines::Ellipse({0.8, 0.8}, 12), {0, 6.6, 5.2});
    OnBays(mesh, GateWidth, 0.4f, [&](float, int) { mesh.Panel({0, 2.7, 5.2}, {0.05, 5.4}); });
    for (const float y : {0.6f, 3.0f, 5.4f})
        mesh.Panel({0, y, 5.22}, {GateWidth, 0.1});
}

void DrawTower(MeshBuilder& mesh, Detail detail)
{
    // The gate and the block are drawn before the frames below exist, so the lowest tier stays
    // upright.
    DrawGate(mesh, detail);
    mesh.Use(Surface::FloodlitBrick, TowerBrick).Block({-6, -1, -6}, {6, Tiers[0].top, 5});

    // Together the two frames turn everything above about the point at y 12 while heights still
    // count from the ground. The spire's foot at y 46 is 34 m above that point and so shifts by
    // about 34 * sin(1.9°) = 1.1 m. Both must live until the end of the function.
    const auto leaning = mesh.At({0, Tiers[0].top, 0}, Quat::Euler(0, 0, LeanDegrees));
    const auto grounded = mesh.At({0, -Tiers[0].top, 0});
    for (size_t i = 0; i < Tiers.size(); ++i) {
        const auto [sides, apothem, top] = Tiers[i];
        mesh.Use(Surface::FloodlitBrick, TowerBrick);
        // The topmost tier rises out of a brick cone, which narrows from 2.8 m at y 36.5 to 1.7 m
        // at y 42.5.
        if (i + 1 == Tiers.size())
            mesh.Lathe({}, {{2.8, Tiers[i - 1].top}, {1.7, top - 3.5f}}, 8, Shading::Flat);
        // The lowest tier is already drawn, and has no tier before it to start from. The others
        // begin half a metre inside the one below, which leaves no gap at the joint.
        if (i > 0)
            mesh.Prism(RegularPlan(sides, apothem), Tiers[i - 1].top - 0.5f, top);
        mesh.Tint(Color::Hex(0xd18563)).Prism(RegularPlan(sides, apothem + 0.35f), top - 0.5f, top);
        OnWalls(mesh, RegularPlan(sides, apothem), [&](float width, int) {
            // A parapet needs a ledge, which a tier has where a narrower one follows. The last
            // carries the spire instead.
            if (i + 1 < Tiers.size()) {
                mesh.Use(Surface::FloodlitBrick, TowerBrick)
                    .Block({-width / 2, top, -0.2}, {width / 2, top + 1.1f, 0.15});
                OnBays(mesh, width, 1.1f, [&](float, int) {
                    mesh.Tint(Color::Hex(0x7d3a2b)).Panel({0, top + 0.55f, 0.18}, {0.45, 0.45});
                });
            }
            if (i == 0)
                return;
            // The window shrinks with the wall. An octagon of apothem 3.3 has walls 2.73 m wide
            // and gets the full 1.2 m; at apothem 1.6 they are 1.33 m wide and the window is 0.6
            // m.
            const Outline window = Outlines::RoundArch(std::min(1.2f, width * 0.45f), 2.1f, 5);
            mesh.Use(Surface::Matte, Shadowed).Plate(window, {0, top - 3.2f, 0.03});
            mesh.Use(Surface::FloodlitBrick, Color::Hex(0xd18563));
            if (detail == Detail::Distant)
                return;
            Archivolt(mesh, window, {0, top - 3.2f, 0}, 0.2f, 0.14f);
            // One shaft at the same end of each wall gives every corner exactly one.
            mesh.Cylinder({width / 2, top - 6, 0}, apothem * 0.08f, 5.6f, 6);
        });
    }
    mesh.Use(Surface::FloodlitGlaze, Color::Hex(0x3d8f6a))
        .Lathe({0, Tiers.back().top, 0}, {{2.1, 0}, {1.1, 1.6}, {0.08, 9.5}}, 8, Shading::Flat);
    Crescent(mesh, {0, Tiers.back().top + 9.3f, 0}, 2.7f, detail);
}

void AddTower(SceneObject& root)
{
    SceneObject& tower = MakeLandmark(root, {"SuyumbikeTower", TowerSpot, {8, 58}, DrawTower});
    // Fills the arch between the two gate piers that NorthKremlin makes solid. Being a child of
    // the tower, it is placed in the tower's space.
    Kit::AddSolid(tower, "SuyumbikeClosedGate", {0, GateHeight / 2, 5},
                  {GateWidth, GateHeight, 0.4});

    auto& landmark =
        root.CreateChild("SuyumbikeLandmark", TowerSpot.position).Add<SuyumbikeLandmark>();
    // The component keeps plain pointers to the tower and, further down, to the lights, while root
    // goes on gaining children. It relies on those objects staying where they are in memory.
    landmark.tower = &tower;
    for (const Vec2 point : Approach)
        landmark.approach.push_back(Vec3::FromXZ(point));
    for (const Vec2 point : Loop)
        landmark.walkLoop.push_back(Vec3::FromXZ(point));
    for (const float x : {-9.0f, 9.0f}) {
        // The count of lamps so far numbers the name, so the light must be added to `uplights`
        // before the next pass.
        SceneObject& lamp = root.CreateChild(
            fmt::format("SuyumbikeUplight{}", landmark.uplights.size()), TowerSpot({x, 0.5, 15}));
        lamp.LookAt(TowerSpot({0, 22, 0}));
        Light& light = lamp.Add<Light>();
        light.kind = LightKind::Spot;
        light.color = Color::Hex(0xffd9a8);
        light.range = 70;
        light.spotAngle = 65;
        // The lamps start dark; `uplights` is how the landmark reaches them.
        light.SetEnabled(false);
        landmark.uplights.push_back(&light);
    }
}

/// The Annunciation cathedral: white, under four blue domes and a golden one.
void DrawCathedral(MeshBuilder& mesh, Detail detail)
{
    constexpr float Height = 14;
    const Outline plan = RegularPlan(4, 11);
    mesh.Use(Surface::FloodlitStone, Colors::Whitewash).Prism(plan, -1, Height);
    OnWalls(mesh, plan, [&](float width, int) {
        // A third of the wall's width per bay gives three bays, so `i == 1` below is the middle
        // one, which gets the door. On the 22 m wall a bay is 7.33 m and its gable 6.53 m wide.
        OnBays(mesh, width, width / 3, [&](float bay, int i) {
            const Outline gable = Outlines::RoundArch(bay - 0.8f, Height + 3, Sides(detail, 10));
            mesh.Use(Surface::FloodlitStone, Colors::Whitewash).Extrude(gable, -0.6f, 0.05f);
            Archivolt(mesh, gable, {}, 0.4f, 0.45f);
            // The roof behind a gable repeats its outline and runs inwards to 10 m, 1 m short of
            // the middle of the building.
            mesh.Use(Surface::Roof, Colors::RoofGreen).Extrude(gable, -10, -0.6f);
            GlazeArch(mesh, Outlines::RoundArch(1.2f, 3.8f), {0, 9, 0.1}, {0.6, 1}, i);
            if (i == 1)
                mesh.Use(Surface::Timber, Colors::OldWood)
                    .Plate(Outlines::RoundArch(3, 4.6f), {0, 0, 0.1});
        });
    });
    const auto cupola = [&](Vec2 at, float radius, float top, Color color) {
        const auto frame = mesh.At(Vec3::FromXZ(at));
        mesh.Use(Surface::FloodlitStone, Colors::Whitewash)
            .Lathe({},
                   {{radius * 0.75f, Height}, {radius * 0.75f, top - 0.6f}, {radius * 0.86f, top}},
                   Sides(detail, 16));
        // The octagon's apothem equals the drum's radius, so its walls touch the round drum at
        // their middles, just where the narrow window panels go.
        OnWalls(mesh, RegularPlan(8, radius * 0.75f), [&](float, int) {
            mesh.Use(Surface::Matte, Shadowed).Panel({0, top - 2.6f, 0.02}, {0.4, 2.4});
        });
        Onion(mesh, {0, top, 0}, radius, color, detail);
    };
    cupola({}, 4, 25, Colors::Gold);
    for (const Vec2 corner : Outlines::Rectangle({13, 13}))
        cupola(corner, 2.7f, 21.5f, Color::Hex(0x3f7fd1));
}

} // namespace

void Places::NorthKremlin(Site& site)
{
    Works::Walkway(site, std::array<Vec2, 2>{{{43, 70}, {43, 79}}}, 9, Pavements::Square);
    Works::Walkway(site, Approach, 9, Pavements::Square);
    // Trees and benches keep to the straight first stretch, while paving and lamps follow the
    // whole approach.
    const std::span<const Vec2> avenue = std::span(Approach).first(2);
    for (const float side : {-1.0f, 1.0f}) {
        Furniture::Lamps(site, Approach, 30, side * 4.2f);
        Trees::Row(site, avenue, 12, side * 8, Tree::Linden);
    }
    Furniture::Benches(site, avenue, 24, -5.2f);

    site.Pave(Convex::Span(-4, 52, 268, 316), Pavements::Footway);
    site.Inlay(Convex::Disc(TowerSpot.position.XZ(), 15, 8), Pavements::Clinker);
    site.Claim(LandUse::Open, Convex::From({{10, 270}, {40, 270}, {72, 226}, {44, 220}}));
    for (const Vec2 corner : Outlines::Rectangle({46, 38})) {
        Furniture::Lamp(site, OnGround(TowerSpot.position.XZ() + corner));
        // Scaling only z keeps the bed in line with its lamp but draws it from 19 m to 11.4 m from
        // the tower's middle.
        Furniture::FlowerBed(site, OnGround(TowerSpot.position.XZ() + corner * Vec2{1, 0.6}), 2.4f);
    }
    site.Then(AddTower);
    // The body's box stops at z 4.8, where the two piers below begin, so the gateway stays free
    // for the gate's own solid. It ignores the lean and ends at 25 m, the top of the third tier.
    site.Building("SuyumbikeCollision", TowerSpot, {-6, 0, -6}, {6, 25, 4.8});
    for (const float side : {-1.0f, 1.0f})
        site.Building("SuyumbikeCollision", TowerSpot, {side * GateWidth / 2, 0, 4.8},
                      {side * 6, 12, 6});

    const Spot cathedral{{84, 0, 170}, -90};
    site.Pave(Convex::Span(47, 104, 150, 190), Pavements::Footway);
    site.Add({"AnnunciationCathedral", cathedral, {12, 39}, DrawCathedral});
    site.Building("CathedralCollision", cathedral, {-11, 0, -11}, {11, 17, 11});

    // The governor's palace behind the tower, and the cannon yard on the way to it.
    site.Pave(Convex::Span(-10, 70, 316, 338), Pavements::Square);
    House{.width = 60, .depth = 16, .storeys = 3, .wall = Colors::Mint, .roof = Colors::RoofGreen}
        .Build(site, {{34, 0, 338}, 180});
    // The paving runs to x 39, just under the edge of the 9 m wide approach at 38.5. The three
    // wings leave that side of the yard open.
    site.Pave(Convex::Span(-30, 39, 120, 160), Pavements::Footway);
    Furniture::Statue(site, OnGround({4, 140}, 90));
    for (const Spot& wing :
         {Spot{{-30, 0, 140}, 90}, Spot{{-4, 0, 120}, 0}, Spot{{-4, 0, 160}, 180}}) {
        House{.width = 40,
              .storeys = 2,
              .style = HouseStyle::Merchant,
              .wall = Colors::Whitewash,
              .roof = Colors::RoofRed}
            .Build(site, wing);
    }
    KremlinWall(site, Rect::Between({-200, 70}, {300, 500}));
}

} // namespace Zolvan
