/*
 * Turns stick, keys and camera direction into movement of the local body through the Walker. Each
 * frame reads a direction, turns the body, refreshes the swimming state and then either swims or
 * walks; only walking applies gravity and advances the jump timing. When SetLocalControl withdraws
 * control, a falling body keeps the component enabled without input until the fall ends, and
 * OnFrame then disables it. Disabling clears the vertical speed, the jump timing and the stick.
 */
#include "game/characters/motor/PlayerMotor.h"

#include "engine/core/Log.h"
#include "engine/input/Input.h"
#include "engine/os/Device.h"
#include "engine/physics/Walker.h"
#include "engine/render/Camera.h"
#include "engine/ui/Ui.h"
#include "game/characters/input/DesktopInput.h"
#include "game/characters/input/MobileJoystick.h"
#include "game/characters/input/MouseAim.h"
#include "game/characters/motor/PlayerSwimming.h"
#include "game/characters/motor/Walking.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/world/WaterSurface.h"
#include <algorithm>

namespace Zolvan {

bool PlayerMotor::Grounded() const
{
    // A rising body does not count as grounded even if the Walker still reports contact; otherwise
    // Walk would overwrite the take-off speed on the next frame.
    return controller && controller->Enabled() && controller->Grounded() && verticalSpeed <= 0;
}

bool PlayerMotor::JumpAllowed() const
{
    return ActiveAndEnabled() && localControlEnabled && controller && controller->Enabled() &&
           player && player->CanUseActions() && !(swimming && swimming->Swimming()) &&
           !(progression && progression->Training());
}

bool PlayerMotor::CanJump() const
{
    return JumpAllowed() && jump.Ready(Clock::Game(), Grounded());
}

bool PlayerMotor::RequestJump()
{
    if (!JumpAllowed())
        return false;
    jump.Request();
    return true;
}

void PlayerMotor::SetLocalControl(bool value)
{
    localControlEnabled = value;
    if (movementInput)
        movementInput->ResetInput();
    // Falling is false for a component that is already disabled, so withdrawing control does not
    // wake one that is off.
    SetEnabled((value || Falling()) && movementInput && cameraTransform);
}

bool PlayerMotor::Falling() const
{
    if (!Enabled() || !controller || !controller->Enabled() || controller->Grounded())
        return false;
    const std::optional<float> water = WaterSurface::Deep(Position());
    // Over deep water the fall ends at the surface, since no ground contact may follow there.
    return !water || Position().y > *water;
}

void PlayerMotor::OnCreated()
{
    controller = Get<Walker>();
    player = Get<NetworkPlayer>();
    progression = Get<NetworkProgression>();
    swimming = Get<PlayerSwimming>();
    lifestyle = Get<NetworkLifestyle>();
    health = Get<NetworkHealth>();
    combat = Get<NetworkCombat>();
    if (cameraTransform)
        aimCamera = cameraTransform->Get<Camera>();
    if (!movementInput || !cameraTransform) {
        Log::Error("PlayerMotor: назначьте Movement Input и Camera Transform.");
        SetEnabled(false);
    }
}

void PlayerMotor::OnDisabled()
{
    Halt();
    if (movementInput)
        movementInput->ResetInput();
}

void PlayerMotor::OnFrame()
{
    if (!controller->Enabled() || !movementInput || !cameraTransform)
        return;
    if (!localControlEnabled) {
        // The fall advances before the check, so the frame that lands the body also switches the
        // component off.
        Walk({});
        SetEnabled(Falling());
        return;
    }

    const bool topDown = player && player->TopDownEnabled();
    const Vec3 move = ReadMove(topDown);
    Walking::TurnTowards(Object(), Facing(move, topDown), turnSpeed * Clock::Delta());

    if (swimming)
        swimming->Refresh();
    if (swimming && swimming->Swimming()) {
        // Entering the water discards fall speed and any pending jump, so neither carries over
        // when walking resumes.
        Halt();
        controller->Move(swimming->Velocity(move * InjuryFactor()) * Clock::Delta());
    } else {
        Walk(move * (moveSpeed * InjuryFactor() * FitnessFactor()));
    }
}

Vec3 PlayerMotor::ReadMove(bool topDown) const
{
    if (combat && combat->Stumbling())
        return {};

    const Vec2 keys = topDown ? DesktopInput::MovementWithArrows() : DesktopInput::Movement();
    // Stick and keys are summed and then clamped, so using both at once gives no extra speed.
    const Vec2 input =
        ClampLength(DevelopmentOverride ? DevelopmentMovement : movementInput->Value() + keys, 1);
    if (topDown)
        return Vec3::FromXZ(input);

    Vec3 forward = cameraTransform->Forward().Flat();
    if (forward.LengthSquared() < 0.0001f) // Looking straight down.
        forward = cameraTransform->Up().Flat();
    forward = forward.Normalized();
    // Up crossed with forward points right, so input.x moves the body sideways relative to the
    // camera.
    return forward * input.y + Cross(Vec3::Up, forward) * input.x;
}

Vec3 PlayerMotor::Facing(Vec3 move, bool topDown) const
{
    // The cursor must be clear of UI, so a right click on a panel does not turn the body.
    const bool aiming = topDown && aimWithMouse && aimCamera && !Device::IsPhone() &&
                        !DesktopInput::Typing() && Input::Held(MouseButton::Right) &&
                        Ui::HitsAt(Input::MousePosition()).empty();
    return aiming ? MouseAim(*aimCamera, Position(), Position().y).value_or(move) : move;
}

void PlayerMotor::Walk(Vec3 velocity)
{
    const bool grounded = Grounded();
    // A small downward speed keeps the body pressed to the ground, so that it does not lift off on
    // slopes and steps. It has to be set before the jump below, which replaces it.
    if (grounded)
        verticalSpeed = -groundStickSpeed;
    if (DesktopInput::Pressed(Key::Space))
        RequestJump();
    // Take-off speed follows from v² = 2gh: with gravity -25 and height 0.9 it is the root of 45,
    // about 6.7 m/s. Gravity must be negative for the root to be real. Passing JumpAllowed here
    // drops a request that was valid when made but is no longer allowed.
    if (jump.Advance(Clock::Game(), grounded, JumpAllowed()))
        verticalSpeed = std::sqrt(-2 * gravity * jumpHeight);

    // The mean of the speeds before and after makes a jump equally high at any frame rate.
    const float before = verticalSpeed;
    verticalSpeed = std::max(before + gravity * Clock::Delta(), -terminalFallSpeed);
    const WalkerContacts contacts =
        controller->Move(velocity.WithY((before + verticalSpeed) / 2) * Clock::Delta());
    verticalSpeed = Walking::SpeedAfter(contacts, verticalSpeed, groundStickSpeed);
}

float PlayerMotor::InjuryFactor() const
{
    // A missing component counts as a factor of 1, here and in FitnessFactor. Swimming uses this
    // factor alone, walking uses both.
    return health ? health->Injuries().WalkMultiplier() * health->RecoveryWalkMultiplier() : 1;
}

float PlayerMotor::FitnessFactor() const
{
    return (lifestyle ? lifestyle->AlcoholWalkMultiplier() : 1) *
           (progression ? progression->WalkMultiplier() : 1);
}

void PlayerMotor::Halt()
{
    verticalSpeed = 0;
    // Also forgets the last ground contact, so the grace period cannot allow a jump straight after
    // a halt in mid-air.
    jump.Clear();
}

} // namespace Zolvan
