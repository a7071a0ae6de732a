#include "game/characters/body/KneeBends.h"

namespace Zolvan {

void KneeBends::Apply(const HumanJoints& joints, double time) const
{
    const float depth = static_cast<float>(1 - std::cos(3.2 * time)) / 2;
    SetJoint(joints.leftLeg, {hip * depth, 0, 0});
    SetJoint(joints.rightLeg, {hip * depth, 0, 0});
    SetJoint(joints.leftKnee, {knee * depth, 0, 0});
    SetJoint(joints.rightKnee, {knee * depth, 0, 0});
    SetJoint(joints.leftArm, {arm * depth, 0, -armSpread});
    SetJoint(joints.rightArm, {arm * depth, 0, armSpread});
}

} // namespace Zolvan
