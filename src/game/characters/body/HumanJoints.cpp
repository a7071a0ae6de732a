/*
 * Finds the limb joints of a rig by path and turns them, either outright or part of the way from
 * their present rotation.
 */
#include "game/characters/body/HumanJoints.h"

#include "engine/scene/SceneObject.h"

namespace Zolvan {

void HumanJoints::FindJoints(const SceneObject& root)
{
    leftArm = root.Find("leftArm");
    rightArm = root.Find("rightArm");
    leftElbow = root.Find("leftArm/Elbow");
    rightElbow = root.Find("rightArm/Elbow");
    leftLeg = root.Find("leftLeg");
    rightLeg = root.Find("rightLeg");
    leftKnee = root.Find("leftLeg/Knee");
    rightKnee = root.Find("rightLeg/Knee");
}

void SetJoint(const Ref<SceneObject>& joint, Vec3 angles)
{
    if (joint)
        joint->SetLocalRotation(Quat::Euler(angles));
}

// The result builds on whatever was posed before. Without a fresh pose in between, calls add up:
// two at 0.5 cover 0.75 of the way.
void BlendJoint(const Ref<SceneObject>& joint, Vec3 angles, float blend)
{
    if (joint)
        joint->SetLocalRotation(Slerp(joint->LocalRotation(), Quat::Euler(angles), blend));
}

} // namespace Zolvan
