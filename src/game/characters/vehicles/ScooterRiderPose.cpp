/*
 * Poses a rider by solving each arm and leg as two bones. The constructor finds the joints and
 * notes the resting shoulders; Apply then aims feet at the deck and hands at the bar through Limb,
 * and levels ankles and wrists afterwards, since they hang from the lower bones.
 */
#include "game/characters/vehicles/ScooterRiderPose.h"

#include "game/characters/appearance/GarmentPresentation.h"
#include <algorithm>

namespace Zolvan {

namespace {

/// Left and right, in the scooter's frame: one foot stands behind the other.
constexpr Vec3 Feet[] = {{-0.057f, 0.395f, 0.04f}, {0.057f, 0.395f, -0.24f}};
constexpr Vec3 RightGrip{0.265f, 0, -0.02f};
constexpr float Shin = 0.43f;
constexpr float Forearm = 0.25f;
constexpr float LongestShoulderReach = 0.06f;

} // namespace

ScooterRiderPose::ScooterRiderPose(SceneObject& model)
{
    GarmentPresentation::Ensure(model); // Adds the wrists and ankles.
    for (const bool right : {false, true}) {
        Side& side = sides[right];
        side.arm = model.Find(right ? "rightArm" : "leftArm");
        side.elbow = side.arm->Find("Elbow");
        side.leg = model.Find(right ? "rightLeg" : "leftLeg");
        side.knee = side.leg->Find("Knee");
        side.restShoulder = side.arm->LocalPosition();
    }
}

void ScooterRiderPose::Apply(const SceneObject& scooter, const SceneObject& bar)
{
    for (const bool right : {false, true}) {
        const Side& side = sides[right];
        Limb(*side.leg, *side.knee, scooter.PointToWorld(Feet[right]), Shin, scooter.Forward(),
             false);
        if (const auto ankle = side.knee->Find("Ankle"))
            ankle->SetRotation(scooter.Rotation());

        const float outward = right ? 1 : -1;
        // Limb may have moved the shoulder last time; without this the shifts would add up.
        side.arm->SetLocalPosition(side.restShoulder);
        // Multiplying x by -1 mirrors the right grip for the left hand.
        Limb(*side.arm, *side.elbow, bar.PointToWorld(RightGrip * Vec3(outward, 1, 1)), Forearm,
             scooter.Right() * (outward / 2) - scooter.Forward(), true);
        if (const auto wrist = side.elbow->Find("Wrist"))
            wrist->SetRotation(bar.Rotation() * Quat::Euler(-75, 0, 0));
    }
}

void ScooterRiderPose::Limb(SceneObject& upper, SceneObject& lower, Vec3 target, float distal,
                            Vec3 pole, bool shoulderReach)
{
    const float bone = lower.LocalPosition().Length();
    if (shoulderReach) {
        // With bones of 0.3 and 0.25 m and a target 0.58 m away, the shoulder moves 0.035 m,
        // leaving the elbow slightly bent.
        const float excess = Distance(upper.Position(), target) - (bone + distal - 0.005f);
        upper.SetPosition(
            MoveTowards(upper.Position(), target, Math::Clamp(excess, 0, LongestShoulderReach)));
    }

    const Vec3 toTarget = target - upper.Position();
    const Vec3 direction = toTarget.Normalized();
    // The lower limit avoids a division by zero below, the upper one an arm too short for its
    // target.
    const float reach = Math::Clamp(toTarget.Length(), 0.001f, bone + distal - 0.0001f);
    // Only the part of the pole across the limb can bend it; a pole nearly in line with the target
    // leaves too little, so another axis steps in.
    Vec3 bend = pole - direction * Dot(pole, direction);
    if (bend.LengthSquared() < 0.01f)
        bend = Cross(direction, Vec3::Right);

    // The law of cosines: bones of 0.3 and 0.25 m with a reach of 0.5 put the joint 0.278 m along
    // and 0.114 m aside.
    const float along = (bone * bone - distal * distal + reach * reach) / (2 * reach);
    const float aside = std::sqrt(std::max(bone * bone - along * along, 0.0f));
    const Vec3 joint = direction * along + bend.Normalized() * aside;

    // Swinging from the body's own frame, not the world's, keeps a limb from twisting as the
    // rider turns.
    const Quat frame = upper.Parent() ? upper.Parent()->Rotation() : Quat::Identity;
    const Vec3 hanging = frame * Vec3::Down;
    upper.SetRotation(Quat::FromTo(hanging, joint) * frame);
    // Set after the upper bone, whose turn carries the lower one with it.
    lower.SetRotation(Quat::FromTo(hanging, direction * reach - joint) * frame);
}

} // namespace Zolvan
