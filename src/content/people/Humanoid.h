#pragma once

#include "engine/render/Material.h"

namespace Zolvan {

class Mesh;
class SceneObject;

/// How a rig is dressed once the game puts its garments on.
struct Attire {
    bool female = false;
    /// Of the rig's hidden torso. One of `Cloths::Uniform` makes the garment that uniform.
    std::shared_ptr<Material> jacket;
};

/// Gives `root` the joints alone.
void BuildSkeleton(SceneObject& root);

/// The mesh of the hidden piece "RenderTorso".
const std::shared_ptr<Mesh>& PlainTorso();

/// Makes `root` a humanoid rig: the joints, a detail group and the hidden pieces that tell its
/// attire. It shows nothing until `GarmentPresentation::Ensure` dresses it, as posing it does.
void BuildHumanoid(SceneObject& root, const Attire& attire = {});

/// The same on a new child.
SceneObject& AddHumanoid(SceneObject& parent, std::string name, const Attire& attire = {});

/// A dressed figure that sits still, such as a driver. `position` is where its root would stand.
void AddSeatedFigure(SceneObject& parent, Vec3 position, float yaw, int gender, int look);

} // namespace Zolvan
