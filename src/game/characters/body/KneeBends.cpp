/*
 * Derives all joint angles from one squat depth, then lowers the visual by the height that the
 * folded legs lose.
 */
#include "game/characters/body/KneeBends.h"

#include "engine/scene/SceneObject.h"
#include "game/characters/body/HumanMeasures.h"

namespace Zolvan {

void KneeBends::Apply(SceneObject& visual, const HumanJoints& joints, double time) const
{
    // Runs smoothly from 0 to 1 and back in about 1.96 s.
    const float depth = static_cast<float>(1 - std::cos(3.2 * time)) / 2;
    SetJoint(joints.leftLeg, {hip * depth, 0, 0});
    SetJoint(joints.rightLeg, {hip * depth, 0, 0});
    SetJoint(joints.leftKnee, {knee * depth, 0, 0});
    SetJoint(joints.rightKnee, {knee * depth, 0, 0});
    SetJoint(joints.leftArm, {arm * depth, 0, -armSpread});
    SetJoint(joints.rightArm, {arm * depth, 0, armSpread});

    // The ankles undo hip and knee together, which keeps the soles level.
    const float shinTilt = (hip + knee) * depth;
    for (const Ref<SceneObject>& joint : {joints.leftKnee, joints.rightKnee}) {
        if (joint)
            SetJoint(joint->Find("Ankle"), {-shinTilt, 0, 0});
    }
    // With a hip of -60 and a knee of 120 at full depth, the thigh loses 0.2075 and the shin
    // 0.215.
    const float drop = HumanMeasures::Thigh * (1 - std::cos(Math::Radians(hip * depth))) +
                       HumanMeasures::Shin * (1 - std::cos(Math::Radians(shinTilt)));
    visual.SetLocalPosition(visual.LocalPosition() + Vec3::Down * (drop * visual.LocalScale().y));
}

} // namespace Zolvan
