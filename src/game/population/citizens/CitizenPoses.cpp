/*
 * Computes limb angles from the time passed in and keeps no state, so equal times give equal
 * poses. Activity picks the pose for what a citizen does, and the other functions are laid over it
 * by their callers. Nearly all joints get fixed or swinging angles outright, while Defiance turns
 * the upper arms from where they already are.
 */
#include "game/population/citizens/CitizenPoses.h"

#include "engine/scene/SceneObject.h"

namespace Zolvan::CitizenPoses {
namespace {

void Phone(const HumanJoints& joints)
{
    SetJoint(joints.rightArm, {-30, 0, 18});
    SetJoint(joints.rightElbow, {-130, 0, 0});
}

void Lounge(const HumanJoints& joints, float time)
{
    // One swing takes about 9 seconds and moves the right arm between -35 and -25 degrees; the
    // left arm stays still.
    const float fidget = std::sin(0.7f * time);
    SetJoint(joints.leftLeg, {-85, 0, 0});
    SetJoint(joints.rightLeg, {-85, 0, 0});
    SetJoint(joints.leftKnee, {85, 0, 0});
    SetJoint(joints.rightKnee, {85, 0, 0});
    SetJoint(joints.leftArm, {-28, 0, -10});
    SetJoint(joints.leftElbow, {-60, 0, 0});
    SetJoint(joints.rightArm, {5 * fidget - 30, 0, 10});
    SetJoint(joints.rightElbow, {7 * fidget - 58, 0, 0});
}

void Dance(SceneObject& visual, const HumanJoints& joints, float time)
{
    // Arms and knees work in opposition: at a beat of 1 the left knee is at 22 and the right at 2.
    // The offset of 12 exceeds the swing of 10, so neither knee bends the wrong way.
    const float beat = std::sin(4 * time);
    SetJoint(visual, {0, 12 * std::sin(2 * time), 5 * beat});
    SetJoint(joints.leftArm, {30 * beat - 45, 0, -30});
    SetJoint(joints.rightArm, {-30 * beat - 45, 0, 30});
    SetJoint(joints.leftKnee, {12 + 10 * beat, 0, 0});
    SetJoint(joints.rightKnee, {12 - 10 * beat, 0, 0});
}

void Guitar(const HumanJoints& joints, float time)
{
    SetJoint(joints.leftArm, {-42, 0, -25});
    SetJoint(joints.leftElbow, {-80, 0, 0});
    SetJoint(joints.rightArm, {-28, 0, 18});
    SetJoint(joints.rightElbow, {13 * std::sin(10 * time) - 65, 0, 0});
}

void Talk(const HumanJoints& joints, float time)
{
    const float speaking = TalkWeight(time);
    const float right = (0.35f * std::sin(1.8f * time) + 0.65f) * speaking;
    // The left hand moves while the citizen listens and the right while it speaks, and the two
    // weights hand over smoothly.
    const float left = (0.5f * std::sin(1.3f * time) + 0.5f) * (1 - speaking);
    SetJoint(joints.rightArm, {-22 * right - 5, -8 * right, 14 * right + 5});
    SetJoint(joints.rightElbow, {-55 * right - 14, 0, 0});
    SetJoint(joints.leftArm, {-16 * left - 3, 10 * left, -10 * left - 5});
    SetJoint(joints.leftElbow, {-42 * left - 14, 0, 0});
}

} // namespace

float TalkWeight(float time)
{
    // The weight is 0 while the sine is below -0.35 and 1 while it is above 0.55, so there are
    // real spells of listening and speaking in each cycle of about 8.7 seconds.
    return Math::Ease((std::sin(0.72f * time) + 0.35f) / 0.9f);
}

void Activity(AmbientActivity activity, SceneObject& visual, const HumanJoints& joints, float time)
{
    switch (activity) {
    case AmbientActivity::Talk:
        return Talk(joints, time);
    case AmbientActivity::Phone:
        return Phone(joints);
    case AmbientActivity::Lounge:
        return Lounge(joints, time);
    case AmbientActivity::Dance:
        return Dance(visual, joints, time);
    case AmbientActivity::Guitar:
        return Guitar(joints, time);
    // Walkers need only the gait, and CitizenAnimator places riders itself.
    case AmbientActivity::Walk:
    case AmbientActivity::Scooter:
        return;
    }
}

void Defiance(const HumanJoints& joints, float time)
{
    // Turns on top of the present rotation, so the arms must have been posed anew this frame or
    // the turns would add up. Both arms must exist.
    joints.rightArm->SetLocalRotation(joints.rightArm->LocalRotation() * Quat::Euler(-4, 0, 9));
    joints.leftArm->SetLocalRotation(joints.leftArm->LocalRotation() * Quat::Euler(0, 0, -6));
    SetJoint(joints.rightElbow, {8 * std::sin(-0.9f * time) - 35, 0, 0});
}

void Gesture(const HumanJoints& joints, bool defiant, float time)
{
    // Runs from 0 to 1, taking the arm from -12 to -28 and the elbow from -35 to -70.
    const float raised = 0.5f * std::sin(2 * time) + 0.5f;
    SetJoint(joints.rightArm, {-16 * raised - 12, 0, defiant ? 24 : 10});
    SetJoint(joints.rightElbow, {-35 * raised - 35, 0, 0});
}

void RaisedFists(const HumanJoints& joints, float thrust)
{
    // On guard the arm is at -40 with the elbow at -70; at full thrust the arm is at -100 and the
    // elbow straight. The left fist keeps its guard.
    SetJoint(joints.rightArm, {-60 * thrust - 40, 0, 10});
    SetJoint(joints.rightElbow, {-70 * (1 - thrust), 0, 0});
    SetJoint(joints.leftArm, {-35, 0, -16});
    SetJoint(joints.leftElbow, {-85, 0, 0});
}

} // namespace Zolvan::CitizenPoses
