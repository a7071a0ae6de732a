/*
 * Poses a figure late in each frame from how far its travel root has moved. OnLate measures the
 * step, feeds it to the locomotion and applies the stride first; swimming, jumping and then
 * drunken sway or training follow on that pose, so their order matters. The fallen and bus or
 * metro passengers leave early with gait and jump reset. OnEnabled sets the starting point, and
 * OnStarted must have built the motions before OnLate uses them.
 */
#include "game/characters/body/CharacterVisual.h"

#include "game/characters/body/KneeBends.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/characters/motor/PlayerSwimming.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/shared/LateStage.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr KneeBends Training{.hip = -40, .knee = 75, .arm = -65, .armSpread = 8};

bool Teleported(Vec3 moved)
{
    return moved.Flat().Length() > 4 || std::abs(moved.y) > 3;
}

} // namespace

void CharacterVisual::OnEnabled()
{
    // Without a fresh start, travel made while disabled would look like one huge step.
    previousPosition = TravelRoot().Position();
    previousYaw = TravelRoot().Yaw();
    locomotion.Reset();
}

void CharacterVisual::OnStarted()
{
    SceneObject& visual = Object();
    networkPlayer = visual.GetInParents<NetworkPlayer>();
    motor = visual.GetInParents<PlayerMotor>();
    swimming = visual.GetInParents<PlayerSwimming>();
    combat = visual.GetInParents<NetworkCombat>();
    health = visual.GetInParents<NetworkHealth>();
    progression = visual.GetInParents<NetworkProgression>();
    lifestyle = visual.GetInParents<NetworkLifestyle>();
    jumpMotion.emplace(visual);
    motion.emplace(visual, *this);
}

void CharacterVisual::OnLate()
{
    // Nobody sees a figure on a dedicated server, and hits are judged against the root alone.
    if (networkPlayer && networkPlayer->IsServerOnly())
        return;

    const SceneObject& traveller = TravelRoot();
    const Vec3 moved = traveller.Position() - previousPosition;
    const float yawDelta = Math::DeltaAngle(previousYaw, traveller.Yaw());
    // Updated before the early returns below, so a figure that gets up or leaves a bus starts from
    // where it is.
    previousPosition = traveller.Position();
    previousYaw = traveller.Yaw();

    const float time = HumanMotion::Time(Clock::Game());
    const bool fallen = health && !health->IsAlive();
    const bool passenger =
        networkPlayer && (networkPlayer->InBus() || networkPlayer->InMetroRide());
    if (fallen || passenger) {
        locomotion.Reset();
        jumpMotion->Reset();
    }
    if (fallen)
        return;
    if (passenger) {
        swimMotion.Reset();
        Object().SetLocalRotation(Quat::Identity);
        motion->Apply({.time = time});
        return;
    }

    locomotion.Step(moved, traveller.Rotation(), yawDelta, Clock::Delta(), true,
                    Object().WorldScale().z);
    motion->Apply(HumanStride::Of(locomotion, time));

    // Caps the blends after a long frame: 0.5 s counts as 0.1.
    const float seconds = std::min(Clock::Delta(), 0.1f);
    swimMotion.Apply(Object(), *this, swimming && swimming->Swimming(), locomotion.Speed(),
                     seconds);
    PoseJump(moved, seconds);
    PoseHabits();
}

int CharacterVisual::LateOrder() const
{
    return LateStage::BodyMotion;
}

// The parent carries the movement; this object's own rotation is altered by the poses and would
// distort the yaw.
const SceneObject& CharacterVisual::TravelRoot() const
{
    const Ref<SceneObject> parent = Object().Parent();
    return parent ? *parent : Object();
}

void CharacterVisual::PoseJump(Vec3 moved, float seconds)
{
    const bool suppressed = SwimBlend() > 0.01f || Teleported(moved) ||
                            (networkPlayer && networkPlayer->InTransport()) ||
                            (combat && combat->Stumbling());
    if (motor && networkPlayer && networkPlayer->IsOwner()) {
        jumpMotion->Apply(motor->Grounded(), motor->VerticalSpeed(), suppressed, seconds);
        return;
    }
    // Figures other than the owner's have their speed estimated: rising 0.05 in 0.02 s is 2.5. The
    // floor avoids dividing by zero, and previousPosition already holds the present position.
    const float vertical = moved.y / std::max(Clock::Delta(), 0.001f);
    jumpMotion->Apply(HumanJumpMotion::GroundBelow(previousPosition), vertical, suppressed,
                      seconds);
}

void CharacterVisual::PoseHabits()
{
    const double time = Clock::Game();
    const int drinks = lifestyle ? lifestyle->Intoxication() : 0;
    if (drinks > 0 && SwimBlend() < 0.01f) {
        // Grows with the drinks: three sway up to 3 about x and 6 about z.
        const Vec3 sway{std::sin(0.8 * time), 0, 2 * std::sin(1.3 * time)};
        Object().SetLocalRotation(Object().LocalRotation() * Quat::Euler(sway * drinks));
    }

    const bool exercising = progression && progression->Training() &&
                            !progression->BoxingTraining() && !progression->ShootingTraining();
    if (exercising && SwimBlend() < 0.05f)
        Training.Apply(Object(), *this, time);
}

} // namespace Zolvan
