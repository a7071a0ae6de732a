/*
 * Turns drawings and measurements into named children of a scene object: meshes, solids, signs and
 * levels of detail. A drawing is kept as a recipe that fills a MeshBuilder of its own when the
 * mesh is needed, so adding a model does not yet build its geometry. The larger helpers rest on
 * the smaller ones: AddModel and SetLevels go through AddMesh, and AddBlock hangs a renderer on
 * the object that AddSolid made. HideBeyond gathers the renderers present at the time of the call,
 * so it belongs after the others.
 */
#include "content/kit/Kit.h"

#include "engine/physics/BoxCollider.h"
#include "engine/physics/CollisionMesh.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/DetailGroup.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/WorldText.h"
#include "engine/scene/SceneObject.h"
#include "game/shared/Layers.h"
#include "game/world/props/WorldSign.h"

namespace Zolvan::Kit {
namespace {

Mesh::Recipe RecipeOf(Drawing drawing)
{
    // The closure owns the drawing, because it outlives the call that made it. Each run starts
    // from an empty builder.
    return [drawing = std::move(drawing)] {
        MeshBuilder builder;
        drawing(builder);
        return builder.Finish();
    };
}

} // namespace

std::shared_ptr<Mesh> MakeMesh(std::string name, Drawing drawing)
{
    return Mesh::FromRecipe(std::move(name), RecipeOf(std::move(drawing)));
}

std::shared_ptr<Mesh> MakeMesh(std::string name, const Bounds& bounds, Drawing drawing)
{
    return Mesh::FromRecipe(std::move(name), bounds, RecipeOf(std::move(drawing)));
}

std::shared_ptr<const CollisionMesh> MakeCollision(const MeshData& shape)
{
    // Collision has no use for material slots, so the submeshes are joined into one list. Their
    // indices all count into the same positions and need no offset.
    std::vector<uint32_t> indices;
    for (const std::vector<uint32_t>& submesh : shape.submeshes)
        indices.insert(indices.end(), submesh.begin(), submesh.end());
    return std::make_shared<const CollisionMesh>(shape.positions, std::move(indices));
}

MeshRenderer& AddMesh(SceneObject& parent, std::string name, std::shared_ptr<Mesh> mesh,
                      MaterialList materials, Vec3 position, float yaw)
{
    SceneObject& object = parent.CreateChild(std::move(name), position, Quat::FromYaw(yaw));
    return MeshRenderer::AddTo(object, std::move(mesh), std::move(materials));
}

MeshRenderer& AddModel(SceneObject& parent, std::string name, Drawing drawing, Vec3 position,
                       float yaw)
{
    // The mesh copies the name here, before the next call moves it away.
    auto mesh = MakeMesh(name, std::move(drawing));
    return AddMesh(parent, std::move(name), std::move(mesh), Materials::Palette(), position, yaw);
}

DetailGroup& SetLevels(SceneObject& object, const std::vector<Level>& levels,
                       const MaterialList& materials)
{
    std::vector<DetailLevel> shown;
    for (const auto& [mesh, screenHeight] : levels)
        shown.push_back({screenHeight, {&AddMesh(object, mesh->Name(), mesh, materials)}});
    DetailGroup& group = object.Add<DetailGroup>();
    group.SetLevels(std::move(shown));
    return group;
}

void HideBeyond(SceneObject& object, float distance)
{
    // With the extent fixed at 1 metre, the same 1 that ScreenShare gets, the limit depends on
    // distance alone and not on the object's size. A distance of 100 gives a share of 1 / 110,
    // about 0.009.
    DetailGroup& group = object.Add<DetailGroup>();
    group.SetLevels(
        {{ScreenShare(1, distance), object.GetAllInChildren<Renderer>(Inactive::Include)}});
    group.SetExtent({}, 1);
}

BoxCollider& AddSolid(SceneObject& parent, std::string name, Vec3 center, Vec3 size, float yaw)
{
    SceneObject& object = parent.CreateChild(std::move(name), center, Quat::FromYaw(yaw));
    object.SetLayer(Layers::Environment);
    BoxCollider& collider = object.Add<BoxCollider>();
    collider.SetSize(size);
    return collider;
}

MeshCollider& AddSolid(SceneObject& parent, std::string name,
                       std::shared_ptr<const CollisionMesh> shape)
{
    SceneObject& object = parent.CreateChild(std::move(name));
    object.SetLayer(Layers::Environment);
    MeshCollider& collider = object.Add<MeshCollider>();
    collider.SetMesh(std::move(shape));
    return collider;
}

BoxCollider& AddBlock(SceneObject& parent, std::string name, Vec3 center, Vec3 size,
                      Surface surface, Color tint, float yaw)
{
    // Box and bounds are centred on the origin, since the child itself carries the centre and yaw.
    // Drawn box and collider therefore stay aligned.
    auto mesh = MakeMesh(name, Bounds::Around({}, size),
                         [=](MeshBuilder& block) { block.Use(surface, tint).Box({}, size); });
    BoxCollider& collider = AddSolid(parent, std::move(name), center, size, yaw);
    MeshRenderer::AddTo(collider.Object(), std::move(mesh), Materials::Palette());
    return collider;
}

WorldText& AddSign(SceneObject& parent, std::string name, std::string text, Vec3 position,
                   float facingYaw, float emSize, Color color)
{
    SceneObject& object =
        parent.CreateChild(std::move(name), position, Quat::FromYaw(facingYaw + 180));
    WorldText& sign = object.Add<WorldText>();
    sign.text = std::move(text);
    sign.color = color;
    sign.SetEmSize(emSize);
    sign.SetMainMaterial(Materials::Sign());
    sign.castShadows = false;
    object.Add<WorldSign>();
    return sign;
}

} // namespace Zolvan::Kit
