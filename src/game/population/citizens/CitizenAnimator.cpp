/*
 * Poses a citizen's rig in layers: stride, activity, conversation, arm smoothing and, for a rider,
 * the scooter. Each layer works on what the one before left, so their order matters. An active
 * NpcActor takes the activity and scooter layers away. Gait and smoothing compare with the frame
 * before, and Rest cuts that link when the citizen has been hidden or moved.
 */
#include "game/population/citizens/CitizenAnimator.h"

#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/citizens/CitizenPoses.h"
#include "game/population/dialogue/NpcDialogue.h"
#include "game/population/simulation/NpcActor.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr Vec3 RiderOffset{0, 0.09, 0.07};
constexpr Vec3 ScooterUnderRider{0, -0.22, -0.07};

bool StandsOnOwnFeet(AmbientActivity activity)
{
    using enum AmbientActivity;
    return activity != Scooter && activity != Lounge && activity != Dance;
}

} // namespace

// The owner's visual must be set before this runs, as it is dereferenced here.
CitizenAnimator::CitizenAnimator(AmbientCitizen& owner)
    : citizen(owner), motion(*owner.visual, owner), scooter(owner.visual->Find("ElectricScooter")),
      handlebar(owner.visual->Find("ElectricScooter/Handlebar"))
{
    if (handlebar)
        riderPose.emplace(*owner.visual);
}

void CitizenAnimator::Animate(float time, bool moving, float glance)
{
    // The floor keeps the time step above zero on a frame in which the clock stood still.
    const float seconds = std::max(Clock::Delta(), 0.001f);
    const Ref<NpcActor> actor = citizen.Get<NpcActor>();
    const bool disturbed = actor && actor->Active();
    const AmbientActivity activity = citizen.activity;
    // A disturbed citizen counts as moving until it is down, whatever the caller says.
    StepGait(disturbed ? !actor->Down() : moving, seconds);

    HumanStride stride = HumanStride::Of(locomotion, time);
    stride.lookYaw = glance;
    stride.footwork = disturbed || StandsOnOwnFeet(activity);
    // Riders, loungers and dancers take no steps unless they are disturbed.
    if (!stride.footwork)
        stride.amount = 0;
    if (activity == AmbientActivity::Talk)
        stride.nod = 3.5f * std::sin(2.1f * time) * CitizenPoses::TalkWeight(time);
    motion.Apply(stride);

    if (!disturbed)
        CitizenPoses::Activity(activity, *citizen.visual, citizen, time);
    PoseConversation(time);
    // This has to follow every layer that bends the arms for talk or activity, so that a switch
    // between two of them is blended as well.
    SmoothArms(seconds);
    if (activity == AmbientActivity::Scooter && scooter && !disturbed)
        PoseOnScooter(moving);
    else
        wheelMotion.Reset();
    // Set last, because StepGait and SmoothArms read it as the state of the frame before.
    animated = true;
}

void CitizenAnimator::Rest()
{
    animated = false;
    locomotion.Reset();
    wheelMotion.Reset();
}

void CitizenAnimator::StepGait(bool moving, float seconds)
{
    const Vec3 position = citizen.Position();
    const float yaw = citizen.Object().Forward().Yaw();
    // The first frame after a rest only records place and yaw, so a jump is not taken for a
    // stride.
    if (animated)
        locomotion.Step(position - lastPosition, citizen.Rotation(), Math::DeltaAngle(lastYaw, yaw),
                        seconds, moving,
                        citizen.visual->LocalScale().z * citizen.Object().WorldScale().z);
    lastPosition = position;
    lastYaw = yaw;
}

void CitizenAnimator::PoseConversation(float time) const
{
    const Ref<NpcDialogue> dialogue = citizen.Get<NpcDialogue>();
    if (!dialogue)
        return;
    if (dialogue->IsDefiant())
        CitizenPoses::Defiance(citizen, time);

    const bool handsBusy =
        citizen.activity == AmbientActivity::Scooter || citizen.activity == AmbientActivity::Lounge;
    if (dialogue->Talking() && !handsBusy && !dialogue->IsPatient())
        CitizenPoses::Gesture(citizen, dialogue->IsDefiant(), time);
}

void CitizenAnimator::SmoothArms(float seconds)
{
    // A share of 1 takes the new pose at once, so the stale armPose of a rested citizen does not
    // show.
    const float share = animated ? Math::Decay(18, seconds) : 1;
    const std::array joints{citizen.leftArm.Get(), citizen.rightArm.Get(), citizen.leftElbow.Get(),
                            citizen.rightElbow.Get()};
    for (size_t joint = 0; joint < joints.size(); ++joint) {
        if (!joints[joint])
            continue;
        armPose[joint] = Slerp(armPose[joint], joints[joint]->LocalRotation(), share);
        joints[joint]->SetLocalRotation(armPose[joint]);
    }
}

void CitizenAnimator::PoseOnScooter(bool moving)
{
    citizen.visual->SetLocalPose(RiderOffset, Quat::Identity);
    // The scooter hangs under the visual, so at scale 1 the z offsets cancel out (0.07 - 0.07) and
    // it sits 0.13 below the citizen's origin (0.09 - 0.22).
    scooter->SetLocalPosition(ScooterUnderRider);
    const float angle = wheelMotion.Step(citizen.Position(), citizen.Object().Forward(), moving);
    for (const Ref<SceneObject>& wheel : citizen.wheels)
        SetJoint(wheel, {angle, 0, 0});
    // riderPose exists only if the handlebar was found, so the handlebar can be dereferenced here.
    if (riderPose)
        riderPose->Apply(*scooter, *handlebar);
}

} // namespace Zolvan
