/*
 * Collects a room as a plan, then turns it into scene objects. Calls such as Block, Put or Pendant
 * add to lists of drawings, collision boxes, occluders and baked lamps, while signs and people
 * wait as steps, since they need a root to be added to. BuildUnder bakes drawings and light into
 * one mesh and creates collision, steps and real lamps afresh for the given root. The mesh is kept
 * from the first build, so whatever is drawn or baked must be in the plan before it.
 */
#include "content/economy/interiors/Interior.h"

#include "content/economy/interiors/Furnishings.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Light.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "game/economy/lifestyle/CityInterior.h"
#include "game/economy/lifestyle/InteriorLamps.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/citizens/AmbientDistrict.h"

namespace Zolvan {
namespace {

constexpr float WallThickness = 0.4f;
/// Keeps a cord within its own storey.
constexpr float LongestCord = 2.3f;
constexpr Color LampLight{0.62f, 0.54f, 0.42f};
/// The share of the screen's height below which a room is not drawn: it lies under the city.
constexpr float SmallestSeen = 0.4f;

} // namespace

// Encloses the room with six slabs, one at either end of each axis. A slab is the outer box cut
// back to the room's face: with x from -8 to 8, the low one spans -8.4 to -8. They overlap at the
// edges, which closes the corners.
Interior::Interior(Bounds room, Finish floor, Finish walls, Color ambient, float grain) : room(room)
{
    light.ambient = ambient;
    light.grain = grain;

    const Bounds outer = room.Grown(WallThickness);
    for (int axis = 0; axis < 3; ++axis) {
        Bounds low = outer;
        Bounds high = outer;
        low.max[axis] = room.min[axis];
        high.min[axis] = room.max[axis];
        AddSolid(low);
        AddSolid(high);
    }

    // Here `room` is the parameter, so the drawing holds a copy and no pointer to the plan, which
    // may be handed on by value.
    Draw([=](MeshBuilder& mesh) {
        const Vec3 size = room.Size();
        const auto middle = mesh.At(room.Center().Flat());
        mesh.Use(floor.surface, floor.tint).Floor(Outlines::Rectangle(size.XZ()), 0);
        {
            const auto overhead = mesh.At({0, size.y, 0}, Quat::Euler(180, 0, 0));
            mesh.Use(Surface::Matte, Lerp(walls.tint, Color::Grey(1), 0.45f))
                .Floor(Outlines::Rectangle(size.XZ()), 0);
        }
        // Each turn brings another wall to the back, and odd sides swap the room's width and
        // depth. A placement from At lasts as long as its variable, hence the names that nothing
        // reads.
        for (int side = 0; side < 4; ++side) {
            const auto turned = mesh.At({}, 90.0f * side);
            const float width = side % 2 ? size.z : size.x;
            const float back = -(side % 2 ? size.x : size.z) / 2;
            mesh.Use(walls.surface, walls.tint)
                .Plate(Outlines::Rectangle({width, size.y}), {0, size.y / 2, back});
            const int lengths = Math::CeilToInt(width / 2);
            mesh.Use(Surface::Matte, walls.tint.Shaded(0.6f));
            for (int i = 0; i < lengths; ++i)
                mesh.Box({width * ((i + 0.5f) / lengths - 0.5f), 0.06, back},
                         {width / lengths, 0.12, 0.05});
        }
    });
}

void Interior::AddSolid(const Bounds& box)
{
    solids.push_back({box.Center(), box.Size()});
    light.occluders.push_back(box);
}

void Interior::Block(Vec3 from, Vec3 to, Finish finish)
{
    AddSolid({Min(from, to), Max(from, to)});
    Trim(from, to, finish);
}

void Interior::Trim(Vec3 from, Vec3 to, Finish finish)
{
    Draw([=](MeshBuilder& mesh) {
        mesh.Use(finish.surface, finish.tint).Block(Min(from, to), Max(from, to));
    });
}

void Interior::Draw(Kit::Drawing drawing)
{
    drawings.push_back(std::move(drawing));
}

void Interior::Put(const Furnishing& furnishing, Vec3 position, float yaw)
{
    Draw([=, drawing = furnishing.drawing](MeshBuilder& mesh) {
        const auto placed = mesh.At(position, yaw);
        drawing(mesh);
    });
    if (furnishing.solid == Vec3::Zero)
        return;

    // The collision box is not rotated; its turned size is used instead, so (3, 1, 0.5) at yaw 90
    // becomes (0.5, 1, 3). That holds for quarter turns, not for angles between.
    const Vec3 size = Abs(Quat::FromYaw(yaw) * furnishing.solid);
    solids.push_back({position + Vec3::Up * (size.y / 2), size});
    // Only its foot casts shade, or it would darken its own top and front.
    light.occluders.push_back(
        Bounds::Around(position + Vec3::Up * 0.3f, (size * 0.7f).WithY(0.3f)));
}

void Interior::Barrier(Vec3 from, Vec3 to, Vec2 section)
{
    // The box's z axis runs from one point to the other, and that line passes through the middle
    // of the section, so callers shift the points by half the height.
    solids.push_back({(from + to) / 2,
                      {section.x, section.y, Distance(from, to)},
                      Quat::LookRotation(to - from)});
}

void Interior::RoundBarrier(Vec3 base, float radius, float height)
{
    // Crossed bars, whose ends make up the sides of a polygon.
    constexpr int Bars = 6;
    // Six bars have twelve ends, the sides of a polygon whose flats touch the circle. For radius
    // 2.8 a side is 2 * 2.8 * tan 15°, about 1.5, and the corners reach about 2.9.
    const float side = 2 * radius * std::tan(Math::Pi / (2 * Bars));
    for (int bar = 0; bar < Bars; ++bar)
        solids.push_back({base + Vec3::Up * (height / 2),
                          {side, height, 2 * radius},
                          Quat::FromYaw(180.0f * bar / Bars)});
}

void Interior::Glow(Vec3 position, Color color, float range)
{
    light.lamps.push_back({position, color, range});
}

void Interior::Pendant(Vec3 position, Color shade, float range)
{
    Glow(position + Vec3::Down * 0.3f, LampLight, range);
    // The ceiling is worked out here, not inside the drawing, which would then need a pointer to
    // the plan. A lamp at 3.4 under a high roof ends its cord at 5.7.
    Draw([=, ceiling = std::min(room.max.y, position.y + LongestCord)](MeshBuilder& mesh) {
        mesh.Use(Surface::Matte, Color::Grey(0.15f))
            .Rod(position, position.WithY(ceiling), 0.012f, 4);
        mesh.Tint(shade).Cone(position, 0.3f, 0.24f, 14, 0.06f);
        mesh.Use(Surface::Glowing, Color::Hex(0xfff0cf)).Ellipsoid(position, {0.2, 0.07, 0.2}, 10);
    });
}

void Interior::LightPeople(Vec3 position, Color color, float range)
{
    realLamps.push_back({position, color, range});
}

void Interior::Sign(std::string text, Vec3 position, float facingYaw, float emSize, Color color)
{
    steps.push_back([=](SceneObject& root) {
        Kit::AddSign(root, "InteriorSign", text, position, facingYaw, emSize, color);
    });
}

void Interior::Person(std::string name, Vec3 position, float yaw, CitizenPlan plan)
{
    steps.push_back([=](SceneObject& root) {
        root.GetOrAdd<AmbientDistrict>().citizens.push_back(
            AddCitizen(root, name, position, yaw, plan));
    });
}

void Interior::Diner(Vec3 table, float side, int number)
{
    Person("Diner", table + Vec3::Right * (side * Furnishings::ChairOffset), -90 * side,
           {.number = number, .attire = {side > 0}, .activity = AmbientActivity::Lounge});
}

void Interior::BuildUnder(SceneObject& root)
{
    if (!mesh) {
        // The recipe owns copies of light and drawings, so it does not depend on a plan that its
        // caller drops right after building.
        mesh = Mesh::FromRecipe("InteriorRoom", room.Grown(WallThickness),
                                [light = light, drawings = drawings] {
                                    MeshBuilder builder;
                                    for (const Kit::Drawing& drawing : drawings)
                                        drawing(builder);
                                    return light.Apply(builder.Finish());
                                });
    }
    root.Add<CityInterior>();
    Kit::SetLevels(root.CreateChild("Room"), {{mesh, SmallestSeen}}, BakedLight::Palette());

    SceneObject& collision = root.CreateChild("Collision");
    for (const Solid& solid : solids)
        Kit::AddSolid(collision, "InteriorCollision", solid.center, solid.size)
            .Object()
            .SetLocalRotation(solid.rotation);
    for (const Step& step : steps)
        step(root);
    AddLamps(root);
}

void Interior::AddLamps(SceneObject& root) const
{
    // The group starts switched off, and InteriorLamps is handed it together with the volume of
    // the room and its walls.
    SceneObject& group = root.CreateChild("Lamps");
    group.SetActive(false);
    for (const BakedLight::Lamp& each : realLamps) {
        Light& lamp = group.CreateChild("Lamp", each.position).Add<Light>();
        lamp.color = each.color;
        lamp.range = each.range;
        lamp.intensity = 1.6f;
    }
    InteriorLamps& switcher = root.Add<InteriorLamps>();
    switcher.room = room.Grown(WallThickness);
    switcher.lamps = group;
}

} // namespace Zolvan
