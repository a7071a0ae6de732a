/*
 * Checks a vehicle's path against the peace zone, allowing for its radius. `Enforce` first tests
 * the way from the last clear pose to the present one, so a fast pass between steps is caught and
 * undone. It then tests the coming step and halts the vehicle ahead of the border; only a pose
 * that passes both tests is remembered.
 */
#include "game/characters/vehicles/drive/PeaceGuard.h"

#include "engine/physics/RigidBody.h"
#include "engine/physics/Wheel.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/conflict/KremlinPeaceZone.h"

namespace Zolvan {

namespace {

/// How far a pedal may take the vehicle before it is looked at again, in metres.
constexpr float PedalReach = 0.35f;

} // namespace

bool PeaceGuard::Enforce()
{
    RigidBody& body = *vehicle.Body();
    const float radius = vehicle.PeaceRadius();
    const Pose pose{body.Position(), body.Rotation()};
    if (KremlinPeaceZone::Crosses(lastClear.value_or(pose).position, pose.position, radius)) {
        const bool canReturn =
            lastClear && !KremlinPeaceZone::Contains(lastClear->position, radius);
        body.SetPosition(canReturn ? lastClear->position
                                   : KremlinPeaceZone::Outside(pose.position, radius));
        body.SetRotation(lastClear.value_or(pose).rotation);
        Halt();
        return true;
    }

    const VehicleInputState& input = vehicle.AppliedInput();
    // Velocity alone would miss a standing vehicle about to pull away, so the pedals add up to
    // 0.35 m forwards or backwards.
    const Vec3 next = pose.position + body.Velocity() * Clock::PhysicsStep +
                      pose.Forward() * ((input.Throttle - input.Brake) * PedalReach);
    if (KremlinPeaceZone::Crosses(pose.position, next, radius)) {
        Halt();
        return true;
    }
    lastClear = pose;
    return false;
}

void PeaceGuard::Halt()
{
    vehicle.Body()->Stop();
    for (const auto& wheel : vehicle.wheels) {
        wheel->motorTorque = 0;
        wheel->brakeTorque = vehicle.handbrakeTorque;
    }
    vehicle.SetInput(VehicleInputState::Stop);
}

} // namespace Zolvan
