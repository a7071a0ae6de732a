/*
 * Plays a fall and a recovery by blending between a few key poses, starting from the pose the
 * figure has when Begin is called. Each Apply picks two keys and a weight from the times it is
 * given, writes the root and joints, and then turns the feet against the finished legs. Landing
 * after a flight starts a new blend from the last pose written. Begin has to come first, because
 * it finds the joints and captures the entry pose. With contact, GroundedBodyPose then fits the
 * result to the ground.
 */
#include "game/characters/body/HumanFallMotion.h"

#include "engine/scene/SceneObject.h"
#include "game/characters/body/GroundedBodyPose.h"

#include <string_view>

namespace Zolvan {
namespace {

// The order is shared with the rows of JointKeys, the joints of a BodyPose and the indices below,
// so all of them have to change together.
constexpr std::string_view Paths[] = {"HeadRig",
                                      "leftArm",
                                      "rightArm",
                                      "leftArm/Elbow",
                                      "rightArm/Elbow",
                                      "leftLeg",
                                      "rightLeg",
                                      "leftLeg/Knee",
                                      "rightLeg/Knee",
                                      "leftLeg/Knee/Ankle",
                                      "rightLeg/Knee/Ankle",
                                      "GarmentChest",
                                      "leftArm/Elbow/Wrist",
                                      "rightArm/Elbow/Wrist"};
/// Places in `Paths`. The right one follows each.
constexpr size_t LeftLeg = 5;
constexpr size_t LeftKnee = 7;
// Also the number of rows in JointKeys, as the keyed joints are those before the ankles.
constexpr size_t LeftAnkle = 9;

// Entry has no column in the tables, since KeyPose answers it with the captured pose. The others
// index the columns.
enum Key : int { Entry = -1, Startled, Falling, Lying, Sitting, Kneeling, Standing, KeyCount };

// clang-format off
constexpr Vec3 RootKeys[KeyCount] =
    {{-9, 0, 3},     {-69, 0, 9},   {-87, 0, 6},  {-38, 0, 14}, {23, 0, -4},   {0, 0, 0}};

/// For the joints of `Paths` up to the knees. The rest are straight in every key.
constexpr Vec3 JointKeys[LeftAnkle][KeyCount] = {
    {{12, 0, -3},    {24, 0, -8},   {8, 12, -5},  {18, -8, 0},  {-12, 0, 0},   {0, 0, 0}},
    {{-38, -8, -16}, {-35, 0, -28}, {12, 0, -24}, {60, 0, -20}, {-42, 0, -12}, {-4, -3, -4}},
    {{-24, 8, 18},   {-18, 0, 35},  {-8, 0, 30},  {55, 0, 24},  {-48, 0, 10},  {-4, 3, 4}},
    {{-32, 0, 0},    {-65, 0, 0},   {-28, 0, 0},  {-18, 0, 0},  {-28, 0, 0},   {-10, -4, 0}},
    {{-46, 0, 0},    {-85, 0, 0},   {-42, 0, 0},  {-22, 0, 0},  {-48, 0, 0},   {-11, 4, 0}},
    {{-24, 0, -5},   {-38, 0, -8},  {-12, 0, -8}, {-72, 0, -9}, {-110, 0, -4}, {-8, 0, 0}},
    {{-15, 0, 5},    {-25, 0, 10},  {-25, 0, 7},  {-50, 0, 9},  {-23, 0, 5},   {-8, 0, 0}},
    {{44, 0, 0},     {72, 0, 0},    {28, 0, 0},   {105, 0, 0},  {95, 0, 0},    {16, 0, 0}},
    {{30, 0, 0},     {55, 0, 0},    {48, 0, 0},   {90, 0, 0},   {90, 0, 0},    {16, 0, 0}},
};
// clang-format on

/// Seconds into a fall at which its keys are reached.
constexpr float StartledAt = 0.16f;
constexpr float FallingAt = 0.48f;
constexpr float LyingAt = 0.9f;
/// The shares of a recovery at which its keys are reached.
constexpr float SittingAt = 0.32f;
constexpr float KneelingAt = 0.68f;
// Seconds from touching down after a flight to lying still.
constexpr float SettleSeconds = 0.35f;

struct Segment {
    Key from;
    Key to;
    float weight;
};

// Eases from one key to the next. A recovery of 0.5 is halfway from 0.32 to 0.68, so it gives the
// middle between Sitting and Kneeling.
Segment Between(Key from, Key to, float start, float end, float at)
{
    return {from, to, Math::Ease(Math::InverseLerp(start, end, at))};
}

// The order of the tests sets the priority: a long flight holds the falling pose, then recovery
// counts, then a fresh landing, and only then the plain timeline of the fall.
Segment SegmentAt(float elapsed, float recovery, bool airborne, float sinceLanding)
{
    // A weight of 1 shows Falling alone for as long as the flight lasts.
    if (airborne && elapsed >= FallingAt)
        return {Startled, Falling, 1};
    if (recovery >= KneelingAt)
        return Between(Kneeling, Standing, KneelingAt, 1, recovery);
    if (recovery >= SittingAt)
        return Between(Sitting, Kneeling, SittingAt, KneelingAt, recovery);
    if (recovery > 0)
        return Between(Lying, Sitting, 0, SittingAt, recovery);
    if (!airborne && sinceLanding < SettleSeconds)
        return Between(Entry, Lying, 0, SettleSeconds, sinceLanding);
    if (elapsed < StartledAt)
        return Between(Entry, Startled, 0, StartledAt, elapsed);
    if (elapsed < FallingAt)
        return Between(Startled, Falling, StartledAt, FallingAt, elapsed);
    return Between(Falling, Lying, FallingAt, LyingAt, elapsed);
}

// Rises to 1 as the figure comes to its knees and returns to 0 as it stands up.
float KneelingShare(const Segment& segment)
{
    if (segment.to == Kneeling)
        return segment.weight;
    return segment.from == Kneeling ? 1 - segment.weight : 0;
}

} // namespace

void HumanFallMotion::Begin(int variant)
{
    // With this cleared, lastPose is not read until an Apply in flight has written it.
    inFlight = false;
    // Far enough in the past that no settling starts before a real landing.
    landedAt = NeverLanded;
    side = variant % 2 == 0 ? 1 : -1;
    // Ankles, chest and wrists come with the garment, which may be newer than this object.
    for (size_t joint = 0; joint < JointCount; ++joint)
        joints[joint] = visual->Find(Paths[joint]);
    entry = CurrentPose();
}

void HumanFallMotion::Apply(float elapsed, float recovery, bool airborne, Vec3 standing,
                            bool contact)
{
    // The first frame on the ground. The settling starts from lastPose, as other posing may have
    // changed the joints since the last call.
    if (inFlight && !airborne) {
        landedAt = elapsed;
        entry = lastPose;
    }
    inFlight = airborne;

    const Segment segment = SegmentAt(elapsed, recovery, airborne, elapsed - landedAt);
    const BodyPose from = KeyPose(segment.from);
    const BodyPose to = KeyPose(segment.to);
    // Setting the whole root pose anew also removes the tilt that the ground fit added in the last
    // frame.
    visual->SetLocalPose(airborne ? standing + Vec3::Up * 0.3f : standing,
                         Slerp(from.root, to.root, segment.weight));
    for (size_t joint = 0; joint < JointCount; ++joint) {
        if (joints[joint])
            joints[joint]->SetLocalRotation(
                Slerp(from.joints[joint], to.joints[joint], segment.weight));
    }
    // This reads the root, leg and knee rotations, so it has to follow the loop. It replaces the
    // ankle rotations written there.
    PoseFeet(recovery > 0 ? 1 : Math::Ease(elapsed / StartledAt), KneelingShare(segment), airborne);
    // Taken before the ground fit, so the slope's tilt does not get into a later blend.
    lastPose = CurrentPose();

    // The meshes are measured in each frame while the pose still changes: the fall ends at 0.9 s
    // and the settling 0.35 s after landing. A body at rest is left to the cheaper staleness test.
    if (contact && !airborne)
        GroundedBodyPose::Place(*visual, 1,
                                elapsed < 1 || recovery > 0 || elapsed - landedAt < 0.4f);
}

HumanFallMotion::BodyPose HumanFallMotion::CurrentPose() const
{
    BodyPose pose{visual->LocalRotation()};
    for (size_t joint = 0; joint < JointCount; ++joint) {
        // A joint the rig lacks keeps the default rotation.
        if (joints[joint])
            pose.joints[joint] = joints[joint]->LocalRotation();
    }
    return pose;
}

HumanFallMotion::BodyPose HumanFallMotion::KeyPose(int key) const
{
    if (key == Entry)
        return entry;

    // Falling to the other side negates yaw and roll and keeps pitch, so the lying root {-87, 0,
    // 6} becomes {-87, 0, -6}. Left and right limbs do not swap their keys.
    const Vec3 mirror{1, side, side};
    BodyPose pose{Quat::Euler(RootKeys[key] * mirror)};
    for (size_t joint = 0; joint < std::size(JointKeys); ++joint)
        pose.joints[joint] = Quat::Euler(JointKeys[joint][key] * mirror);
    return pose;
}

/// A foot keeps a pitch against the visual's parent, whatever its leg does. `tuck` folds the right
/// toes under for kneeling.
void HumanFallMotion::PoseFeet(float weight, float tuck, bool airborne) const
{
    const Quat body = visual->LocalRotation();
    // Brings the angle into the signed range, so that 273 degrees reads as -87.
    const float bodyPitch = Math::DeltaAngle(0, body.EulerAngles().x);
    // On the ground the feet pitch further as the body leans back: 0 at -25 degrees, -35 at -55
    // and -70 from -85 on.
    const float leftPitch = airborne ? -35 : -70 * Math::InverseLerp(-25, -85, bodyPitch);
    const float pitches[] = {leftPitch, Math::Lerp(leftPitch, 165, tuck)};
    for (size_t leg = 0; leg < 2; ++leg) {
        const Ref<SceneObject>& ankle = joints[LeftAnkle + leg];
        if (!ankle)
            continue;
        // An ankle's path runs through its leg and knee, so those two exist whenever the ankle
        // does.
        const Quat shin =
            body * joints[LeftLeg + leg]->LocalRotation() * joints[LeftKnee + leg]->LocalRotation();
        // Undoing the shin's rotation leaves only the wanted pitch, as seen from the visual's
        // parent.
        const Quat target = shin.Inverse() * Quat::Euler(pitches[leg], 0, 0);
        ankle->SetLocalRotation(Slerp(entry.joints[LeftAnkle + leg], target, weight));
    }
}

} // namespace Zolvan
