#pragma once

#include "engine/core/Ref.h"
#include "engine/core/Vec3.h"

namespace Zolvan {

class SceneObject;

/// The eight limb joints of the humanoid rig. Bones hang along local -y at rest.
struct HumanJoints {
    Ref<SceneObject> leftArm;
    Ref<SceneObject> rightArm;
    Ref<SceneObject> leftElbow;
    Ref<SceneObject> rightElbow;
    Ref<SceneObject> leftLeg;
    Ref<SceneObject> rightLeg;
    Ref<SceneObject> leftKnee;
    Ref<SceneObject> rightKnee;

    /// Takes the joints of the rig under `root`, by their fixed names.
    void FindJoints(const SceneObject& root);
};

/// Both leave a missing joint alone. Angles are in degrees.
void SetJoint(const Ref<SceneObject>& joint, Vec3 angles);
void BlendJoint(const Ref<SceneObject>& joint, Vec3 angles, float blend);

} // namespace Zolvan
