/*
 * Bends a player's limbs by hand, late in each frame. `Play` records the action, the aim and a
 * time window, and `OnLate` then picks one of three states: practice, attack, or release of the
 * body. Practice goes before an attack, and death or the peace zone ends an attack's pose. The
 * attack poses are scaled by `Swing`, so they grow and fade with the time window.
 */
#include "game/conflict/combat/CombatPresentation.h"

#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/Staging.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/combat/WeaponPresentation.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/session/progression/NetworkProgression.h"

namespace Zolvan {
namespace {

constexpr double PoseSeconds = 0.36;
constexpr double KickSeconds = 0.65;
/// The right arm's pitch when it levels a pistol.
constexpr float AimPitch = -83;

} // namespace

// Starts the time window afresh, so a second attack during the first begins again from a swing of
// 0. It may be called at any time; whether the pose shows is decided in `OnLate`.
void CombatPresentation::Play(CombatAction attack, Vec3 aim)
{
    action = attack;
    direction = aim;
    started = Clock::Game();
    until = started + (attack == CombatAction::Kick ? KickSeconds : PoseSeconds);
    playing = true;
}

void CombatPresentation::OnCreated()
{
    progression = Get<NetworkProgression>();
    health = Get<NetworkHealth>();
    pistol->SetActive(false);
    Object().GetOrAdd<WeaponPresentation>();
}

void CombatPresentation::OnLate()
{
    // A body without health counts as alive, and one without progression never practises.
    const bool alive = !health || health->IsAlive();
    const bool shooting = alive && progression && progression->ShootingTraining();
    const bool sparring = alive && progression && progression->BoxingTraining();
    pistol->SetActive(shooting);

    if (shooting || sparring) {
        // Sets the world rotation, so during practice the body faces the same way however its
        // object is turned.
        visual->SetRotation(Quat::Identity);
        // An attack during shooting practice lifts the pitch from -83 to -76 at mid-pose and back.
        if (shooting)
            PoseAiming(AimPitch + (IsPlaying() ? 7 * Swing() : 0));
        else
            PoseSparring();
        turned = true;
    } else if (alive && IsPlaying() && !KremlinPeaceZone::Contains(Position())) {
        PoseAttack();
        turned = true;
    } else {
        // The rotation is put back once, in the first frame after a pose. Later frames leave the
        // visual alone, so other code may turn it.
        if (std::exchange(turned, false) && alive)
            visual->SetLocalRotation(Quat::Identity);
        // Forgets the attack, so one cut short by the peace zone does not go on after the player
        // steps out.
        playing = false;
    }
}

// Half a sine wave over the time window: a punch of 0.36 s gives 0.71 at 0.09 s, 1 at 0.18 s and 0
// at the end. Call it only while `IsPlaying`; before the first `Play` both times are 0, and the
// division would be 0 by 0.
float CombatPresentation::Swing() const
{
    return std::sin(Math::Pi * Math::Clamp01(static_cast<float>((Clock::Game() - started) /
                                                                (until - started))));
}

void CombatPresentation::PoseAiming(float pitch)
{
    Bend(*rightArm, pitch);
    Bend(*rightElbow, 0);
    Bend(*leftArm, -65, 0, -20);
    Bend(*leftElbow, -25);
}

// The positive half of the wave drives the left arm and the negative half the right, so one guards
// while the other strikes. At a wave of 0.5, `left` is 0.25: the left arm is at -53.75 and its
// elbow at -63.75, while the right stays at -40 and -85.
void CombatPresentation::PoseSparring()
{
    const auto wave = static_cast<float>(std::sin(5.5 * Clock::Game()));
    const float left = Math::Square(std::max(wave, 0.0f));
    const float right = Math::Square(std::max(-wave, 0.0f));
    Bend(*leftArm, -40 - 55 * left, 0, -10);
    Bend(*rightArm, -40 - 55 * right, 0, 10);
    Bend(*leftElbow, -85 * (1 - left));
    Bend(*rightElbow, -85 * (1 - right));
}

/// The left hand covers the chin while the right strikes.
void CombatPresentation::PoseGuard()
{
    Bend(*leftArm, -35, 0, -12);
    Bend(*leftElbow, -95);
}

void CombatPresentation::PoseAttack()
{
    const Ref<NetworkCombat> combat = Get<NetworkCombat>();
    const float swing = Swing();
    float twist = 0;

    // A blade turns the punch into a slash: the arm sweeps from a yaw of 25 to -55 at full swing.
    // Without a combat component it is a plain punch.
    if (action == CombatAction::Punch && combat && combat->Weapon().Blade()) {
        twist = -35;
        Bend(*rightArm, -45 - 75 * swing, 25 - 80 * swing, 25);
        Bend(*rightElbow, -25);
    } else if (action == CombatAction::Punch) {
        Bend(*rightArm, -100 * swing, 0, 8);
        Bend(*rightElbow, -65 * (1 - swing));
        PoseGuard();
    } else if (action == CombatAction::Kick) {
        Bend(*rightLeg, -80 * swing);
        Bend(*rightKnee, 22 * (1 - swing));
        Bend(*leftArm, -25, 0, -15);
    } else if (action == CombatAction::Jab) {
        Bend(*leftArm, -95 * swing, 0, -8);
        Bend(*leftElbow, -80 * (1 - swing));
        Bend(*rightArm, -35, 0, 12);
        Bend(*rightElbow, -95);
    } else if (action == CombatAction::Hook) {
        twist = -28;
        Bend(*rightArm, -65 * swing, -75 * swing, 30);
        Bend(*rightElbow, -85);
        PoseGuard();
    } else if (action == CombatAction::Uppercut) {
        twist = -18;
        Bend(*rightArm, 20 - 125 * swing, 0, 12);
        Bend(*rightElbow, 35 * swing - 100);
        Bend(*rightKnee, 20 * (1 - swing));
        PoseGuard();
    } else {
        // Left for `Shoot`, and for a value outside the enum.
        PoseAiming(AimPitch + 9 * swing);
    }

    // Only the level part of the aim turns the body, so aiming up or down does not tilt it. An aim
    // that is almost vertical keeps the object's own facing.
    const Vec3 aim = direction.Flat();
    const Quat facing = aim.LengthSquared() > 0.01f ? Quat::LookRotation(aim) : Rotation();
    // The twist follows the swing, so the body begins and ends the pose square to the aim.
    visual->SetRotation(facing * Quat::FromYaw(twist * swing));
}

} // namespace Zolvan
