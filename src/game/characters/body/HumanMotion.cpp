/*
 * Poses a figure each frame from sines and a leg solver instead of clips. The constructor finds
 * the movable parts and stores their rest poses, and `Apply` then works out the values that the
 * limbs share: how far the body drops, how the chest and pelvis turn, and the breath. The root is
 * lowered first, and the legs then raise their foot targets by the same drop. Head, arms and hips
 * do not inherit the turns of the trunk, so they are carried round its pivots explicitly.
 */
#include "game/characters/body/HumanMotion.h"

#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinRenderer.h"
#include "game/characters/appearance/GarmentPresentation.h"
#include "game/characters/body/HumanLocomotion.h"
#include "game/characters/body/HumanMeasures.h"
#include "game/population/citizens/RobotCitizen.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr Vec3 HipPivot{0, HumanMeasures::HipHeight, 0};
constexpr Vec3 ChestPivot{0, HumanMeasures::ChestHeight, 0};
// In the space of the knee, while the two pivots above are in that of the figure.
constexpr Vec3 FootPivot{0, -HumanMeasures::Shin, 0};
constexpr float WidestHeadTurn = 35;

/// Holds every pose of a skinned limb piece, so that its bounds are never measured.
constexpr Bounds LimbBounds = Bounds::Around({0, -0.3, 0}, {0.5, 1.5, 1.25});

float CycleSine(float cycle)
{
    // One cycle is a whole turn, so 0.25 gives 1 and 0.75 gives -1.
    return std::sin(Math::Tau * cycle);
}

/// A full blink opens every period, and a lighter one follows.
float EyeClosure(float time)
{
    // Both blinks are half sine waves: at 0.095 s the closure is 1, at 3.795 s it is 0.92, and at
    // 5.795 s the first blink peaks again.
    const float moment = Math::Repeat(time, 5.7f);
    if (moment < 0.19f)
        return std::sin(Math::Pi * moment / 0.19f);
    if (moment > 3.72f && moment < 3.87f)
        return 0.92f * std::sin(Math::Pi * (moment - 3.72f) / 0.15f);
    return 0;
}

} // namespace

HumanStride HumanStride::Of(const HumanLocomotion& gait, float time)
{
    // Gaze, nod and footwork keep their defaults; a caller that wants them sets them on the
    // result.
    return {.cycle = gait.Cycle(),
            .amount = gait.Amount(),
            .speed = gait.Speed(),
            .time = time,
            .turn = gait.Turn(),
            .moveYaw = gait.MoveYaw()};
}

HumanMotion::Part::Part(Ref<SceneObject> found) : object(std::move(found))
{
    if (object)
        rest = {object->LocalPosition(), object->LocalRotation()};
}

Vec3 HumanMotion::Part::PositionAround(Vec3 pivot, Quat rotation) const
{
    // Starts from the rest position, not the current one, so repeated calls do not add up.
    return pivot + rotation * (rest.position - pivot);
}

void HumanMotion::Part::RotateAround(Vec3 pivot, Quat rotation) const
{
    if (object)
        object->SetLocalPose(PositionAround(pivot, rotation), rotation * rest.rotation);
}

HumanMotion::HumanMotion(SceneObject& figure, const HumanJoints& joints)
    : root(figure), head(figure.Find("HeadRig")),
      eyelids{figure.Find("HeadRig/LeftEyelid"), figure.Find("HeadRig/RightEyelid")},
      leftArm{joints.leftArm, joints.leftElbow, {}},
      rightArm{joints.rightArm, joints.rightElbow, {}}
{
    // Comes before the searches below, so that they also find whatever dressing adds. Without
    // garments the chest stays empty and is skipped when posing.
    if (const Ref<GarmentPresentation> garments = GarmentPresentation::Ensure(figure)) {
        chest = garments->Chest();
        leftArm.wrist = garments->LeftWrist();
        rightArm.wrist = garments->RightWrist();
    }
    leftLeg = FindLeg(joints.leftLeg, joints.leftKnee);
    rightLeg = FindLeg(joints.rightLeg, joints.rightKnee);

    // Only direct children with a mesh are taken. The trouser waist turns with the hips, the
    // others with the chest.
    for (SceneObject* child : figure.Children()) {
        if (child->Get<MeshRenderer>())
            (child->Name() == "TrouserWaist" ? pelvis : torso).emplace_back(child);
    }
    // Inactive pieces are included, because they may be shown later. Garment LODs and natural
    // faces keep their own bounds.
    for (const Ref<SkinRenderer>& skin : figure.GetAllInChildren<SkinRenderer>(Inactive::Include)) {
        if (!skin->Name().starts_with("GarmentLOD") && !skin->Name().starts_with("NaturalFace"))
            skin->localBounds = LimbBounds;
    }
}

HumanMotion::Leg HumanMotion::FindLeg(const Ref<SceneObject>& hip, const Ref<SceneObject>& knee)
{
    Leg leg{hip, knee, {}, {}};
    // A leg without a knee is one rigid piece, which `PoseLeg` moves but does not bend.
    if (!knee)
        return leg;

    leg.ankle = knee->Find("Ankle");
    // Under a robot's knee only the meshes named as feet may roll with the ankle; the others stay
    // with the shin. For other figures all direct child meshes roll.
    const bool robot = static_cast<bool>(knee->GetInParents<RobotCitizen>());
    for (SceneObject* child : knee->Children()) {
        if (child->Get<MeshRenderer>() && (!robot || child->Name().ends_with("Foot")))
            leg.foot.emplace_back(child);
    }
    return leg;
}

void HumanMotion::Apply(HumanStride stride) const
{
    // The clamped amount is also written back, because the methods below read it from the stride.
    const float amount = stride.amount = Math::Clamp01(stride.amount);
    const float run = Gait::RunBlend(stride.speed);
    const float breath = std::sin(1.65f * stride.time);
    // Sway fades out as the figure starts to move, and twist fades in. Twist is 1 at the start of
    // a cycle and -1 halfway.
    const float sway = (1 - amount) * std::sin(0.63f * stride.time);
    const float twist = amount * std::cos(Math::Tau * stride.cycle);

    // The feet run half a cycle apart.
    const Gait::Foot leftFoot = Gait::FootTarget(stride.cycle, amount, stride.speed);
    const Gait::Foot rightFoot = Gait::FootTarget(stride.cycle + 0.5f, amount, stride.speed);
    // The leg that needs the greater drop decides, so that both feet can be reached. At full
    // stride the body sinks 8 mm more.
    const float drop =
        std::max(Gait::RequiredDrop(leftFoot.position), Gait::RequiredDrop(rightFoot.position)) +
        0.008f * amount;
    // The offset is in the figure's own units, so it is scaled to fit the parent's space.
    const Vec3 bob{0.004f * sway, 0.0025f * breath - drop, 0};
    root.object->SetLocalPosition(root.rest.position + bob * root.object->LocalScale());

    // Chest and pelvis turn against each other: at a walk with a twist of 1, the chest yaws by
    // -2.5 degrees and the pelvis by 2.5. The forward lean grows with the run blend, from 1.5
    // degrees to 6.5 at a blend of 1.
    const Quat chestTurn =
        Quat::Euler(0.35f * breath + amount * (1.5f + 5 * run),
                    0.65f * sway + 0.12f * amount * stride.moveYaw - twist * (2.5f + 1.5f * run),
                    0.9f * twist + 0.65f * sway - 3 * amount * stride.turn);
    const Quat pelvisTurn = Quat::Euler(0, (2.5f - 0.5f * run) * twist, -0.8f * twist);
    for (const Part& part : pelvis)
        part.RotateAround(HipPivot, pelvisTurn);
    for (const Part& part : torso)
        part.RotateAround(ChestPivot, chestTurn);
    if (chest)
        chest->SetLocalRotation(chestTurn);

    PoseHead(stride, chestTurn, sway);
    PoseArms(stride, chestTurn, breath);
    // Both hips slide the same way, up to 12 mm to either side.
    const Vec3 weightShift{0.012f * twist, 0, 0};
    PoseLeg(leftLeg, leftLeg.hip.PositionAround(HipPivot, pelvisTurn) + weightShift, leftFoot, drop,
            stride);
    PoseLeg(rightLeg, rightLeg.hip.PositionAround(HipPivot, pelvisTurn) + weightShift, rightFoot,
            drop, stride);
}

void HumanMotion::PoseHead(const HumanStride& stride, Quat chestTurn, float sway) const
{
    if (!head.object)
        return;

    const float idle = 1 - stride.amount;
    const float pitch = stride.nod + 1.1f * idle * std::sin(0.83f * stride.time);
    // The limit applies to the sum: a look of 30 degrees with a turn of 1 asks for 39 and gets 35.
    const float yaw = stride.lookYaw + 9 * stride.turn + 5 * idle * std::sin(0.39f * stride.time);
    const Quat look =
        Quat::Euler(pitch, Math::Clamp(yaw, -WidestHeadTurn, WidestHeadTurn), -0.7f * sway);
    // The head moves with the chest in full but takes only 35% of its rotation, which keeps the
    // gaze steadier: 10 degrees of chest turn become 3.5.
    head.object->SetLocalPose(head.PositionAround(ChestPivot, chestTurn),
                              Slerp(Quat::Identity, chestTurn, 0.35f) * head.rest.rotation * look);

    // An open eye has its lid squashed to 2.5% of its height; a closed one has it at full height.
    const Vec3 lidScale{1, Math::Lerp(0.025f, 1, EyeClosure(stride.time)), 1};
    for (const Ref<SceneObject>& lid : eyelids) {
        if (lid)
            lid->SetLocalScale(lidScale);
    }
}

void HumanMotion::PoseArms(const HumanStride& stride, Quat chestTurn, float breath) const
{
    const float amount = stride.amount;
    const float idle = 1 - amount;
    const float run = Gait::RunBlend(stride.speed);

    // Added to the left shoulder and taken from the right, so that one rises while the other
    // falls.
    const Vec3 shrug =
        chestTurn * Vec3{-0.006f * amount, 0.006f * amount * CycleSine(stride.cycle), 0};
    // Peaks slightly after the twist, at 0.055 of the cycle. The arms take it with opposite signs,
    // up to 16 degrees at a walk and 32 at a run blend of 1.
    const float swing = amount * std::cos(Math::Tau * (stride.cycle - 0.055f)) * (16 + 16 * run) +
                        1.5f * idle * std::sin(0.83f * stride.time);
    const float spread = 4 + 0.25f * breath + amount;
    leftArm.shoulder.object->SetLocalPose(
        leftArm.shoulder.PositionAround(ChestPivot, chestTurn) + shrug,
        chestTurn * Quat::Euler(swing - 4, -3 - 4 * stride.turn, -spread));
    rightArm.shoulder.object->SetLocalPose(
        rightArm.shoulder.PositionAround(ChestPivot, chestTurn) - shrug,
        chestTurn * Quat::Euler(-swing - 4, 3 - 4 * stride.turn, spread));

    // Runs from 0 to 1, and the right arm uses the remainder, so the elbows bend in turn. At full
    // stride and a lead of 1, the left elbow is at -18 degrees walking and at -64 with a run blend
    // of 1.
    const float leftLead = (CycleSine(stride.cycle - 0.08f) + 1) / 2;
    const auto elbowBend = [&](float lead, float idlePhase) {
        return -40 * amount * run - lead * amount * (8 + 6 * run) +
               3 * idle * std::sin(0.71f * stride.time + idlePhase);
    };
    SetJoint(leftArm.elbow, {elbowBend(leftLead, 0) - 10, -4, 0});
    SetJoint(rightArm.elbow, {elbowBend(1 - leftLead, 1.7f) - 11, 4, 0});

    // Trails the elbows by another 0.08 of the cycle, so the movement seems to run down the arm.
    const float flick = 3 * amount * CycleSine(stride.cycle - 0.16f);
    SetJoint(leftArm.wrist, {flick - 3, 3 * amount * leftLead + 5, -4});
    SetJoint(rightArm.wrist, {-flick - 3, -3 * amount * (1 - leftLead) - 5, 4});
}

void HumanMotion::PoseLeg(const Leg& leg, Vec3 hip, const Gait::Foot& foot, float drop,
                          const HumanStride& stride)
{
    if (!leg.knee) {
        leg.hip.object->SetLocalPosition(hip);
        return;
    }

    // The foot keeps its place on the ground wherever the pelvis has carried the hip.
    const Quat travel = Quat::FromYaw(stride.moveYaw);
    // Seen from the hip and before the yaw of travel. The root was lowered by `drop`, so the foot
    // must be that much higher to stay on the ground. The last term takes back the hip's own
    // shift: 0.012 to the right at zero yaw puts the target 0.012 to the left.
    const Vec3 target =
        foot.position + Vec3::Up * drop + travel.Inverse() * (leg.hip.rest.position - hip);
    // Tilts the plane of the leg sideways until it holds the target, so that the solver needs only
    // two dimensions. A target 0.05 aside and 0.8 down gives about 3.6 degrees.
    const float roll = Math::Degrees(std::atan2(target.x, -target.y));
    const Gait::LegAngles angles =
        Gait::SolveLeg(target.z, -target.XY().Length(), HumanMeasures::Thigh, HumanMeasures::Shin);
    // Applied from right to left: the hip bends, the leg tilts sideways, and the result turns to
    // the direction of travel.
    const Quat thigh =
        travel * Quat::AngleAxis(roll, Vec3::Forward) * Quat::AngleAxis(angles.hip, Vec3::Right);
    const Quat shin = Quat::AngleAxis(angles.knee, Vec3::Right);
    leg.hip.object->SetLocalPose(hip, thigh);
    leg.knee->SetLocalRotation(shin);

    const Quat sole = travel * Quat::AngleAxis(foot.pitch * stride.amount, Vec3::Right);
    // Undoes thigh and shin, so that the sole depends only on the travel and the foot's pitch.
    // Without footwork the foot simply follows the shin.
    const Quat ankle = stride.footwork ? (thigh * shin).Inverse() * sole : Quat::Identity;
    for (const Part& part : leg.foot)
        part.RotateAround(FootPivot, ankle);
    if (leg.ankle)
        leg.ankle->SetLocalRotation(ankle);
}

} // namespace Zolvan
