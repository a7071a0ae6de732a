/*
 * Lays an air pose and a landing crouch over a figure that has already been posed in the same
 * frame. Apply follows the time off the ground, moves the weight of the air pose up or down, and
 * starts the crouch when a flight ends. Both poses blend from the joints' present rotations and
 * the crouch lowers the root from where it is, so the base pose has to be set anew before each
 * call.
 */
#include "game/characters/body/HumanJumpMotion.h"

#include "engine/physics/Physics.h"
#include "game/shared/Layers.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr float LandingSeconds = 0.2f;
// Rising faster than this counts as a jump at once, without waiting for the time below.
constexpr float TakeOffSpeed = 1;
/// A shorter drop, such as off a kerb, shows nothing.
constexpr float ShortestFallSeconds = 0.08f;
/// Of a player's walker. It stands with its middle past an edge, and keeps a gap to walls.
constexpr float BodyRadius = 0.3f;

} // namespace

HumanJumpMotion::HumanJumpMotion(SceneObject& visual) : root(visual)
{
    joints.FindJoints(visual);
}

void HumanJumpMotion::Apply(bool grounded, float vertical, bool suppressed, float seconds)
{
    if (suppressed) {
        Reset();
        return;
    }

    // This has to be tested before wasAirborne is updated, as it looks for the change from air to
    // ground.
    if (grounded && wasAirborne)
        landing = LandingSeconds;
    airTime = grounded ? 0 : airTime + seconds;
    wasAirborne = !grounded && (vertical > TakeOffSpeed || airTime > ShortestFallSeconds);
    // The air pose comes in fully within 1/14 s and fades within 1/10 s, so it can overlap the
    // crouch.
    airBlend = Math::MoveTowards(airBlend, wasAirborne ? 1 : 0, (wasAirborne ? 14 : 10) * seconds);
    if (airBlend > 0)
        PoseInAir(vertical);

    if (landing > 0) {
        landing = std::max(0.0f, landing - seconds);
        PoseLanding();
    }
}

void HumanJumpMotion::Reset()
{
    wasAirborne = false;
    airTime = 0;
    landing = 0;
    airBlend = 0;
}

bool HumanJumpMotion::GroundBelow(Vec3 position)
{
    // The sphere's underside starts 0.18 m above the feet and travels 0.32 m, so ground down to
    // 0.14 m below them counts.
    return Physics::SphereCast(position + Vec3::Up * (0.18f + BodyRadius), BodyRadius, Vec3::Down,
                               0.32f, Layers::Mask(Layers::Environment, Layers::Vehicle))
        .has_value();
}

void HumanJumpMotion::PoseInAir(float vertical) const
{
    // 0 when falling at 2 m/s or faster, 1 when rising at 4 m/s or faster. At 1 m/s up it is 0.5,
    // which puts the left arm at -23.5 degrees.
    const float rising = Math::InverseLerp(-2, 4, vertical);
    BlendJoint(joints.leftArm, {-12 - 23 * rising, 0, -12}, airBlend);
    BlendJoint(joints.rightArm, {-8 - 20 * rising, 0, 12}, airBlend);
    BlendJoint(joints.leftElbow, {-35, 0, 0}, airBlend);
    BlendJoint(joints.rightElbow, {-40, 0, 0}, airBlend);
    BlendJoint(joints.leftLeg, {-12 - 26 * rising, 0, -3}, airBlend);
    BlendJoint(joints.rightLeg, {-8 - 16 * rising, 0, 3}, airBlend);
    BlendJoint(joints.leftKnee, {25 + 40 * rising, 0, 0}, airBlend);
    BlendJoint(joints.rightKnee, {22 + 26 * rising, 0, 0}, airBlend);
}

void HumanJumpMotion::PoseLanding() const
{
    // Half a sine wave: 0 at touchdown, 1 with 0.1 s left, and 0 again at the end.
    const float crouch = std::sin(Math::Pi * (1 - landing / LandingSeconds));
    BlendJoint(joints.leftLeg, {-22, 0, 0}, crouch);
    BlendJoint(joints.rightLeg, {-22, 0, 0}, crouch);
    BlendJoint(joints.leftKnee, {42, 0, 0}, crouch);
    BlendJoint(joints.rightKnee, {42, 0, 0}, crouch);
    // The dip grows with the figure's scale and is 5.5 cm at most for a scale of 1.
    root->SetLocalPosition(root->LocalPosition() +
                           Vec3::Down * (0.055f * crouch * root->LocalScale().y));
}

} // namespace Zolvan
