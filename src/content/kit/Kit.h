#pragma once

#include "content/kit/Materials.h"
#include "content/kit/MeshBuilder.h"
#include "engine/core/Bounds.h"
#include "engine/render/Mesh.h"

#include <functional>
#include <memory>
#include <string>

namespace Zolvan {

class BoxCollider;
class CollisionMesh;
class DetailGroup;
class MeshCollider;
class MeshRenderer;
class SceneObject;
class WorldText;

/// One call for each thing that content hangs on an object. Every `Add` makes a named child.
namespace Kit {

/// Runs later and on any thread, or never on a server, so it captures plain values only.
using Drawing = std::function<void(MeshBuilder&)>;

/// A mesh that is drawn when it is first needed. Keep it in a static to share it between objects.
std::shared_ptr<Mesh> MakeMesh(std::string name, Drawing drawing);
/// With its bounds known, not before a camera comes near.
std::shared_ptr<Mesh> MakeMesh(std::string name, const Bounds& bounds, Drawing drawing);

std::shared_ptr<const CollisionMesh> MakeCollision(const MeshData& shape);

MeshRenderer& AddMesh(SceneObject& parent, std::string name, std::shared_ptr<Mesh> mesh,
                      MaterialList materials = Materials::Palette(), Vec3 position = {},
                      float yaw = 0);

/// A mesh of its own in the shared palette: choose surfaces with `MeshBuilder::Use`.
MeshRenderer& AddModel(SceneObject& parent, std::string name, Drawing drawing, Vec3 position = {},
                       float yaw = 0);

/// The share of the screen's height that something `size` metres large covers from `distance`.
constexpr float ScreenShare(float size, float distance)
{
    return size / (1.1f * distance);
}

/// A level of detail, shown while the group covers that share of the screen's height.
struct Level {
    std::shared_ptr<Mesh> mesh;
    float screenHeight = 0;
};

/// Puts a group on `object` itself, and a child for each level, named as its mesh.
DetailGroup& SetLevels(SceneObject& object, const std::vector<Level>& levels,
                       const MaterialList& materials = Materials::Palette());

/// All that is drawn on and under the object so far is left out beyond about that many metres; the
/// graphics settings stretch the distance.
void HideBeyond(SceneObject& object, float distance);

/// An unseen box on "Environment".
BoxCollider& AddSolid(SceneObject& parent, std::string name, Vec3 center, Vec3 size, float yaw = 0);
MeshCollider& AddSolid(SceneObject& parent, std::string name,
                       std::shared_ptr<const CollisionMesh> shape);

/// A box that is both seen and solid: a wall, a floor, a counter.
BoxCollider& AddBlock(SceneObject& parent, std::string name, Vec3 center, Vec3 size,
                      Surface surface, Color tint, float yaw = 0);

/// Text centred on `position` that is read by someone standing towards `facingYaw`. `emSize` is in
/// metres; a letter is about 0.6 of it wide.
WorldText& AddSign(SceneObject& parent, std::string name, std::string text, Vec3 position,
                   float facingYaw, float emSize, Color color = Color::Grey(1));

} // namespace Kit
} // namespace Zolvan
