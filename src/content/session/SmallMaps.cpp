/*
 * Builds two small maps from code: a furnished yard and a bare square. Both start with `AddMap`,
 * which creates the root with its spawn points, sun and atmosphere and then lays the fenced
 * grounds. The yard adds walls, a door, obstacles, pickups and a damage zone as children of that
 * root. Positions are written in metres with the floor at y 0, and many of them depend on each
 * other, such as the doorway and the door that fills it.
 */
#include "content/session/SmallMaps.h"

#include "content/city/parts/Furniture.h"
#include "content/city/parts/Trees.h"
#include "content/conflict/DamageZone.h"
#include "content/economy/places/CourierRoutes.h"
#include "content/kit/Kit.h"
#include "content/session/Usables.h"
#include "engine/render/Atmosphere.h"
#include "engine/render/Light.h"
#include "engine/scene/Scene.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/world/WorldMap.h"

namespace Zolvan {
namespace {

constexpr float WallHeight = 3;
constexpr Color Cream = Color::Hex(0xf1e3c4);
constexpr Color Mint = Color::Hex(0xa9d3bd);
constexpr Color Ochre = Color::Hex(0xe3b36b);
constexpr Color Sandstone = Color::Hex(0xcfc3ad);
constexpr Color Terracotta = Color::Hex(0xb4634a);
constexpr Color Pine = Color::Hex(0xb88a55);

/// The grounds of both maps, on the ground plan.
constexpr Vec2 GroundsMin{-15, -25};
constexpr Vec2 GroundsMax{35, 35};

// Takes two opposite corners and converts them to the centre and size that the kit wants. The
// platform's {4, 0, 4} and {10, 1, 8} give centre {7, 0.5, 6} and size {6, 1, 4}. `from` must be
// the lower corner on every axis, or a size turns negative.
void AddBlock(SceneObject& parent, std::string name, Vec3 from, Vec3 to, Surface surface,
              Color tint)
{
    Kit::AddBlock(parent, std::move(name), (from + to) / 2, to - from, surface, tint);
}

/// Plastered, with a stone plinth and a tiled coping that are only for show.
void AddWall(SceneObject& parent, std::string name, Vec2 from, Vec2 to, Color tint = Cream)
{
    const Vec3 low = Vec3::FromXZ(from);
    const Vec3 high = Vec3::FromXZ(to, WallHeight);
    // The trim takes its name from `name` before the plaster block moves that string away, so
    // these two calls cannot be swapped. The plinth stands 0.03 proud up to y 0.5, and the coping
    // overhangs by 0.09 from y 3 to 3.1.
    Kit::AddModel(parent, name + "Trim", [=](MeshBuilder& mesh) {
        constexpr Vec3 Proud{0.03, 0, 0.03};
        mesh.Use(Surface::Stone, Sandstone).Block(low - Proud, high.WithY(0.5f) + Proud);
        mesh.Use(Surface::Tiles, Terracotta)
            .Block(low.WithY(WallHeight) - Proud * 3, high + Proud * 3 + Vec3::Up * 0.1f);
    });
    AddBlock(parent, std::move(name), low, high, Surface::Plaster, tint);
}

/// A fenced square of paving in a park.
void AddGrounds(SceneObject& root)
{
    AddBlock(root, "RoadPavingFloor", Vec3::FromXZ(GroundsMin, -1), Vec3::FromXZ(GroundsMax),
             Surface::Paving, Sandstone);
    // The lawn's top lies 0.1 below the paving, so the two surfaces do not flicker where they
    // overlap.
    Kit::AddModel(root, "Park", [](MeshBuilder& mesh) {
        mesh.Use(Surface::Lawn).Block({-400, -1, -400}, {400, -0.1, 400});
    });

    // The corners run round the grounds in order, and the modulo below joins the last to the
    // first. The direction of travel matters, since `outward` is derived from it.
    const std::array<Vec2, 4> corners{
        {GroundsMin, {GroundsMax.x, GroundsMin.y}, GroundsMax, {GroundsMin.x, GroundsMax.y}}};
    for (size_t side = 0; side < corners.size(); ++side) {
        const Vec3 from = Vec3::FromXZ(corners[side]);
        const Vec3 to = Vec3::FromXZ(corners[(side + 1) % corners.size()]);
        const Vec3 along = (to - from).Normalized();
        const float length = Distance(from, to);
        // The collider is long on its own z axis and turned to face along the side. At 3 m it is
        // taller than the 1.6 m fence that is seen.
        Kit::AddSolid(root, "FenceCollider", Lerp(from, to, 0.5f) + Vec3::Up * 1.5f,
                      {0.2, 3, length}, along.Yaw());
        Kit::AddModel(root, "Fence", [=](MeshBuilder& mesh) {
            mesh.Use(Surface::Metal, Color::Hex(0x27403c));
            for (const float height : {0.25f, 1.45f})
                mesh.Beam(from.WithY(height), to.WithY(height), {0.05f, 0.05f});
            // Stops short of the far corner, where the next side places its own first bar and
            // pillar. A side of 50 m gets ten pillars, at 0 to 45.
            for (float at = 0; at < length; at += 0.25f)
                mesh.Box(from + along * at + Vec3::Up * 0.8f, {0.03, 1.6, 0.03});
            for (float at = 0; at < length; at += 5)
                mesh.Use(Surface::Brick, Terracotta)
                    .Box(from + along * at + Vec3::Up, {0.4, 2, 0.4});
        });

        // A quarter turn of `along` that points away from the grounds. On the first side `along`
        // is {1, 0, 0}, which gives {0, 0, -1}.
        const Vec3 outward{along.z, 0, -along.x};
        std::vector<Vec3> trees;
        // A tree stands every 10 m, set back 4, 6 or 8 m in turn so that the row looks less
        // regular.
        for (int tree = 0; tree * 10 < length; ++tree)
            trees.push_back(from + along * (tree * 10.0f) + outward * (4.0f + tree % 3 * 2));
        Trees::AddSpecimenRow(root, trees, 1.15f);
    }
}

SceneObject& AddMap(Scene& scene, bool cityCamera)
{
    SceneObject& root = scene.CreateObject("WorldMap");
    WorldMap& map = root.Add<WorldMap>();
    map.kulSharif = cityCamera;
    map.spawnPoints = {root.CreateChild("Spawn0", {-1.5, 0, -1}),
                       root.CreateChild("Spawn1", {1.5, 0, -2.5})};

    Light& sun = root.CreateChild("Sun", {}, Quat::Euler(52, 35, 0)).Add<Light>();
    sun.kind = LightKind::Directional;
    sun.color = Color::Hex(0xfff1d8);
    sun.intensity = 0.85f;
    sun.shadows = true;
    // Replaces the whole atmosphere, so settings not listed here return to their defaults instead
    // of keeping their previous values.
    Atmosphere::Current() = {.sun = sun,
                             .ambientEquator = Color::Hex(0xb4b8c0),
                             .ambientGround = Color::Hex(0x9a9182),
                             .fog = true,
                             .fogStart = 70,
                             .fogEnd = 160};
    AddGrounds(root);
    return root;
}

void AddOuterWalls(SceneObject& room)
{
    AddWall(room, "EastWall", {10, -8}, {10.2f, 8.2f});
    AddWall(room, "WestWall", {-10.2f, -8}, {-10, 8.2f});
    AddWall(room, "NorthWall", {-10, 8}, {10, 8.2f});
    // The two south walls leave a gap from x -0.8 to 0.8, and the lintel starts at y 2.4. That is
    // the opening `AddDoor` expects, with its threshold on the outer edge at z -8.
    AddWall(room, "SouthWallWest", {-10, -8}, {-0.8f, -7.8f});
    AddWall(room, "SouthWallEast", {0.8f, -8}, {10, -7.8f});
    AddBlock(room, "Lintel", {-0.8, 2.4, -8}, {0.8, WallHeight + 0.3f, -7.8}, Surface::Brick,
             Terracotta);
    AddWall(room, "PorchWall", {1.2f, -10}, {1.4f, -8}, Ochre);
    AddDoor(room, {0, 0, -8});

    for (const float z : {-3.0f, 5.0f})
        Kit::AddModel(room, "Bench", Furniture::DrawBench, {-9.4, 0, z}, 90);
}

void AddCrate(SceneObject& room, Vec3 center)
{
    constexpr float Side = 1.2f;
    Kit::AddBlock(room, "Crate", center, Vec3::One * Side, Surface::Timber, Pine);
    Kit::AddModel(room, "CrateBattens", [=](MeshBuilder& mesh) {
        mesh.Use(Surface::Timber, Pine.Shaded(0.7f));
        for (const float yaw : {0.0f, 90.0f, 180.0f, 270.0f}) {
            const auto face = mesh.At(center, yaw);
            for (const float edge : {-0.55f, 0.55f}) {
                mesh.Box({0, edge, Side / 2}, {Side, 0.12, 0.03});
                // The uprights are 0.04 deep and the crosspieces 0.03, so their front faces do not
                // coincide where they cross.
                mesh.Box({edge, 0, Side / 2}, {0.12, Side, 0.04});
            }
            mesh.Beam({-0.5, -0.5, Side / 2}, {0.5, 0.5, Side / 2}, {0.025f, 0.12f});
        }
    });
}

/// A platform one metre up, with stairs and a ramp that both reach it at z 4.
void AddPlatform(SceneObject& room)
{
    AddBlock(room, "Platform", {4, 0, 4}, {10, 1, 8}, Surface::Stone, Sandstone);
    // Each step is 0.2 higher and 0.5 further on than the last. The fourth spans z 3.5 to 4 at
    // height 0.8, which leaves one more rise of 0.2 to the platform.
    for (int step = 1; step <= 4; ++step) {
        const float z = 1.5f + 0.5f * static_cast<float>(step);
        AddBlock(room, "Step", {4, 0, z}, {6, 0.2f * static_cast<float>(step), z + 0.5f},
                 Surface::Stone, Sandstone.Shaded(step % 2 == 0 ? 1 : 0.9f));
    }

    const auto drawRamp = [](MeshBuilder& mesh) {
        mesh.Use(Surface::Timber, Pine).ExtrudeAcross({{-1, 0}, {4, 0}, {4, 1}}, 7.5f, 9.5f);
    };
    // The same function draws the collision shape and the visible ramp, so they cannot drift
    // apart. It climbs 1 m over 5 m, from z -1 to 4.
    MeshBuilder shape;
    drawRamp(shape);
    Kit::AddSolid(room, "RampCollider", Kit::MakeCollision(shape.Finish()));
    Kit::AddModel(room, "Ramp", drawRamp);
}

} // namespace

void BuildStarterRoom(Scene& scene)
{
    SceneObject& room = AddMap(scene, false);
    KremlinPeaceZone::LiftWhileAlive(room);

    AddOuterWalls(room);
    AddWall(room, "ScreenWall", {-2, 2.8f}, {2, 3}, Mint);
    // Hangs 0.02 in front of the screen wall's face at z 2.8, so the lettering is not buried in
    // the plaster.
    Kit::AddSign(room, "Welcome", "ZOLVAN", {0, 2, 2.78}, 180, 0.7f, Color::Hex(0x1f5f66));
    AddWall(room, "PassageWest", {-4.5f, 1}, {-4.35f, 4.5f}, Ochre);
    // Leaves a passage 1.2 m wide, twice the width of a player whose radius is 0.3.
    AddWall(room, "PassageEast", {-3.15f, 1}, {-3, 4.5f}, Ochre);
    // The centre is at half the crate's side of 1.2, so the crate rests on the floor.
    AddCrate(room, {-7, 0.6, 1.95});
    AddPlatform(room);

    AddMedkitSpawner(room, "MedkitWest", {-3, 0, -6});
    AddMedkitSpawner(room, "MedkitEast", {3, 0, -6});
    AddDamageZone(room);
    AddStarterRoomCourierRoute(room);
}

void BuildLegacyMap(Scene& scene)
{
    AddMap(scene, true);
}

} // namespace Zolvan
