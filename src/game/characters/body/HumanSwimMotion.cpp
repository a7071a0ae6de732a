/*
 * Lays a swimming pose over the one that the figure already has this frame. Speed shifts the pose
 * from treading water to a crawl, one phase times the body and all limbs, and `blend` fades
 * everything in and out.
 */
#include "game/characters/body/HumanSwimMotion.h"

#include "engine/scene/SceneObject.h"

#include <algorithm>

namespace Zolvan {

void HumanSwimMotion::Apply(SceneObject& visual, const HumanJoints& joints, bool swimming,
                            float speed, float seconds)
{
    // A full change takes about 0.29 s.
    blend = Math::MoveTowards(blend, swimming ? 1 : 0, 3.5f * seconds);
    const float crawl = Math::Ease((speed - 0.1f) / 1.6f);
    phase = Math::Repeat(phase + (2.2f + 1.6f * crawl) * seconds, Math::Tau);

    const Quat tilt = Quat::Euler(78 * crawl, 0, 5 * crawl * std::sin(phase));
    const float lift = 1.08f * crawl - 0.32f + 0.025f * std::sin(2 * phase);
    // The lift is added to the current position, so the visual must be placed anew before each
    // call, or it would drift.
    visual.SetLocalPose(visual.LocalPosition() + Vec3::Up * (blend * lift),
                        Slerp(Quat::Identity, tilt, blend));
    if (blend > 0)
        PoseLimbs(joints, crawl);
}

void HumanSwimMotion::PoseLimbs(const HumanJoints& joints, float crawl) const
{
    const float tread = 1 - crawl;
    const float stroke = std::sin(phase);
    const float circle = Math::Degrees(phase);
    const float scull = 18 * stroke * tread;
    // In a crawl the arms make full circles half a turn apart; treading water, they only swing.
    BlendJoint(joints.leftArm,
               {Math::LerpAngle(12 * stroke - 35, -circle, crawl), scull,
                -Math::Lerp(30 + 8 * stroke, 12, crawl)},
               blend);
    BlendJoint(joints.rightArm,
               {Math::LerpAngle(-12 * stroke - 35, 180 - circle, crawl), -scull,
                Math::Lerp(30 - 8 * stroke, 12, crawl)},
               blend);

    // Each elbow bends in its own half of the stroke. At full crawl the left goes from -25 to -90
    // degrees.
    const float pull = 15 + 50 * crawl;
    BlendJoint(joints.leftElbow, {-25 - pull * std::max(stroke, 0.0f), 0, 0}, blend);
    BlendJoint(joints.rightElbow, {-25 + pull * std::min(stroke, 0.0f), 0, 0}, blend);

    // One kick per arm cycle when treading water, three at full crawl.
    const float kick = std::sin(phase * (2 * crawl + 1));
    BlendJoint(joints.leftLeg, {12 * tread + 18 * crawl * kick, 0, -5 * tread}, blend);
    BlendJoint(joints.rightLeg, {12 * tread - 18 * crawl * kick, 0, 5 * tread}, blend);
    BlendJoint(joints.leftKnee, {12 + 25 * std::max(-kick, 0.0f), 0, 0}, blend);
    BlendJoint(joints.rightKnee, {12 + 25 * std::max(kick, 0.0f), 0, 0}, blend);
}

} // namespace Zolvan
