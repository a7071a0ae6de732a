/*
 * Builds the things a player can use: a medkit pickup, the pedestal that spawns it, and a door.
 * The `Draw` functions give the visible shapes, and the `Build` and `Add` functions combine them
 * with network components and colliders. Pickup and door both get a trigger from `AddPickTrigger`,
 * separate from what is drawn. The spawner refers to the pickup by its template name, so that
 * template has to be registered first.
 */
#include "content/session/Usables.h"

#include "content/economy/Catalogs.h"
#include "content/kit/Kit.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Resources.h"
#include "game/session/interaction/NetworkDoor.h"
#include "game/session/interaction/NetworkPickup.h"
#include "game/session/interaction/NetworkPickupSpawner.h"
#include "game/shared/Layers.h"

namespace Zolvan {
namespace {

constexpr Color Teal = Color::Hex(0x1f7f86);
constexpr Color Brass = Color::Hex(0xd9b25a);
constexpr Color MedicalGreen = Color::Hex(0x2fae66);
constexpr Vec3 LeafSize{1.6, 2.4, 0.08};

void DrawMedkit(MeshBuilder& mesh)
{
    // The case is 0.36 high around y 0.85, so its underside is at 0.67, exactly the top of the
    // pedestal. The origin is therefore at floor level, not in the case.
    mesh.Use(Surface::Glossy, Color::Grey(0.96f)).BevelBox({0, 0.85, 0}, {0.5, 0.36, 0.2}, 0.04f);
    mesh.Use(Surface::Glowing, MedicalGreen)
        .Box({0, 0.85, 0}, {0.22, 0.07, 0.21})
        .Box({0, 0.85, 0}, {0.07, 0.22, 0.212});
    mesh.Use(Surface::Matte, Color::Grey(0.2f))
        .Tube({{-0.09, 1.02, 0}, {-0.07, 1.09, 0}, {0.07, 1.09, 0}, {0.09, 1.02, 0}}, {0.014f});
}

void DrawPedestal(MeshBuilder& mesh)
{
    mesh.Use(Surface::Metal, Color::Grey(0.35f))
        .Lathe({}, {{0.3f, 0},
                    {0.3f, 0.04f},
                    {0.05f, 0.1f},
                    {0.05f, 0.58f},
                    {0.3f, 0.64f},
                    {0.3f, 0.67f},
                    {0, 0.67f}});
    mesh.Use(Surface::Glowing, MedicalGreen).Torus({0, 0.655, 0}, 0.3f, 0.012f);
}

void DrawLeaf(MeshBuilder& mesh)
{
    // The leaf extends from x 0 to 1.6, with its edge at the origin, so turning the hinge swings
    // it about that edge instead of its middle.
    const Vec3 center{LeafSize.x / 2, LeafSize.y / 2, 0};
    mesh.Use(Surface::Glossy, Teal).Box(center, LeafSize);
    // The panels span x 0.15 to 0.71 and 0.89 to 1.45, which leaves room for the handle at 1.48.
    for (const float x : {0.43f, 1.17f}) {
        mesh.Use(Surface::Glossy, Teal.Shaded(1.25f))
            .BevelBox({x, 0.55, 0}, {0.56, 0.7, 0.11}, 0.02f, Shading::Flat)
            .BevelBox({x, 1.7, 0}, {0.56, 1.05, 0.11}, 0.02f, Shading::Flat);
    }
    mesh.Use(Surface::Metal, Brass).Rod({1.48, 1.05, -0.1}, {1.48, 1.05, 0.1}, 0.015f);
    for (const float z : {-0.1f, 0.1f})
        mesh.Sphere({1.48, 1.05, z}, 0.045f);
}

} // namespace

void AddPickTrigger(SceneObject& parent, Vec3 center, Vec3 size)
{
    SceneObject& object = parent.CreateChild("PickTrigger", center);
    object.SetLayer(Layers::Interactable);
    BoxCollider& trigger = object.Add<BoxCollider>();
    trigger.SetSize(size);
    // As a trigger it can be found by a ray without blocking anyone's way.
    trigger.SetTrigger(true);
}

void BuildMedkitPickup(SceneObject& root)
{
    // The mesh is made on the first call and shared by later pickups, so spawning another does not
    // build it again.
    static const auto medkit = Kit::MakeMesh("Medkit", DrawMedkit);
    root.Add<NetworkObject>().templateName = MedkitPickupName;
    root.Add<NetworkPickup>().catalog = Items();
    Kit::AddMesh(root, "Medkit", medkit);
    // Reaches from y 0.4 to 1.6 and well past the case on all sides, so a player need not aim
    // precisely.
    AddPickTrigger(root, {0, 1, 0}, {0.7, 1.2, 0.7});
}

void AddMedkitSpawner(SceneObject& parent, std::string name, Vec3 position)
{
    SceneObject& object = parent.CreateChild(std::move(name), position);
    object.Add<NetworkObject>();
    object.Add<NetworkPickupSpawner>().pickupTemplate =
        Resources::Require<ObjectTemplate>(MedkitPickupName);
    Kit::AddModel(object, "Pedestal", DrawPedestal);
}

void AddDoor(SceneObject& parent, Vec3 threshold)
{
    SceneObject& object = parent.CreateChild("Door", threshold);
    object.Add<NetworkObject>();
    NetworkDoor& door = object.Add<NetworkDoor>();
    door.interactionPoint = object.CreateChild("InteractionPoint", {0, 1.2, 0});
    // Puts the hinge on the left edge of the opening. The leaf is 0.08 thick around z 0.05, so
    // when closed it lies within z 0.01 to 0.09, just inside the threshold.
    door.hinge = object.CreateChild("Hinge", {-LeafSize.x / 2, 0, 0.05});

    Kit::AddModel(*door.hinge, "Leaf", DrawLeaf);
    // The solid collider hangs from the hinge and turns with the leaf, so an open door clears the
    // doorway.
    Kit::AddSolid(*door.hinge, "LeafCollider", {LeafSize.x / 2, LeafSize.y / 2, 0}, LeafSize);
    // It does not swing, so an open door is picked where a closed one is.
    AddPickTrigger(object, {0, LeafSize.y / 2, 0.05}, {LeafSize.x, LeafSize.y, 0.2});
}

} // namespace Zolvan
