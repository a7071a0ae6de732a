/*
 * Moves a Walker by keyboard input and gravity, then turns the character towards the cursor or the
 * way it walks. OnFrame stores the movement that OnLate falls back on for facing.
 */
#include "game/characters/motor/TopDownCharacterController.h"

#include "engine/physics/Walker.h"
#include "engine/render/Camera.h"
#include "game/characters/input/DesktopInput.h"
#include "game/characters/input/MouseAim.h"
#include "game/characters/motor/Walking.h"
#include <algorithm>

namespace Zolvan {

std::optional<Vec3> TopDownCharacterController::TryGetMouseDirection() const
{
    const Ref<Camera> camera = AimCamera ? AimCamera : Camera::Main();
    if (!camera || !camera->ActiveAndEnabled())
        return std::nullopt;
    return MouseAim(*camera, Position(), AimPlaneHeight);
}

void TopDownCharacterController::OnCreated()
{
    controller = Require<Walker>();
}

void TopDownCharacterController::OnDisabled()
{
    movement = {};
    verticalSpeed = 0;
}

void TopDownCharacterController::OnFrame()
{
    // A disabled walker or a frame of zero length also drops the fall speed, so a later fall
    // starts from rest.
    if (!CanMove())
        return OnDisabled();

    movement = Vec3::FromXZ(DesktopInput::MovementWithArrows());
    verticalSpeed = std::max(verticalSpeed + Gravity * Clock::Delta(), -TerminalFallSpeed);
    const WalkerContacts contacts =
        controller->Move((movement * MoveSpeed).WithY(verticalSpeed) * Clock::Delta());
    // On the floor this leaves a small downward speed instead of 0, so the next move presses down
    // and meets the floor again.
    verticalSpeed = Walking::SpeedAfter(contacts, verticalSpeed, GroundStickSpeed);
}

void TopDownCharacterController::OnLate()
{
    if (!CanMove())
        return;
    const Vec3 facing = AimWithMouse ? TryGetMouseDirection().value_or(movement) : movement;
    Walking::TurnTowards(Object(), facing, TurnSpeed * Clock::Delta());
}

bool TopDownCharacterController::CanMove() const
{
    return controller->Enabled() && Clock::Delta() > 0;
}

} // namespace Zolvan
