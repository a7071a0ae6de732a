#include "game/characters/vehicles/drive/StandingTurn.h"

#include "engine/physics/RigidBody.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/drive/Pedals.h"

namespace Zolvan {
namespace {

/// Whoever starts off has long gone by then, even uphill.
constexpr float PatienceSeconds = 0.8f;
/// The peace zone withdraws the input of whoever presses against it, until the next tick.
constexpr float RestSeconds = 0.1f;
constexpr float DegreesPerSecond = 45;
/// In m/s. By then it answers to its own steering.
constexpr float FreeSpeed = 1.5f;

} // namespace

void StandingTurn::Step()
{
    const VehicleInputState& input = vehicle.AppliedInput();
    const bool pressesOn = input.Throttle > 0 && input.Brake == 0 && !input.Handbrake;
    restedSeconds = pressesOn ? 0 : restedSeconds + Clock::PhysicsStep;

    // Against a wall it makes many short starts.
    const bool resting = restedSeconds > RestSeconds;
    const float speed = vehicle.SignedSpeed();
    const bool slow = !resting && speed < (heldUp ? FreeSpeed : Pedals::CreepSpeed);
    changedSeconds = slow == heldUp ? 0 : changedSeconds + Clock::PhysicsStep;
    if (resting || changedSeconds > PatienceSeconds)
        heldUp = slow;
    if (!heldUp || !pressesOn)
        return;

    RigidBody& body = *vehicle.Body();
    const float degreesPerSecond = Math::Lerp(DegreesPerSecond, 0, speed / FreeSpeed);
    const float degrees = input.Steering * degreesPerSecond * Clock::PhysicsStep;
    body.TurnTo(Quat::LookRotation(Quat::FromYaw(degrees) * body.Rotation() * Vec3::Forward));
}

} // namespace Zolvan
