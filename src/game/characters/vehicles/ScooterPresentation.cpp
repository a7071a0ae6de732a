/*
 * Turns the handlebar and fork with the steering, then poses the rider, whose hands follow the bar
 * and so must come after it.
 */
#include "game/characters/vehicles/ScooterPresentation.h"

#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehiclePhysics.h"

namespace Zolvan {

void ScooterPresentation::OnCreated()
{
    vehicle = Get<NetworkVehicle>();
}

void ScooterPresentation::OnLate()
{
    if (!vehicle || !handlebar)
        return;

    const VehiclePhysics& physics = *vehicle->Physics();
    const Quat steering =
        Quat::FromYaw(vehicle->IsServer() ? physics.SteeringAngle() : vehicle->Motion().Steering);
    handlebar->SetLocalRotation(steering);
    if (frontFork) {
        frontFork->SetPosition(physics.visuals.front()->Position());
        frontFork->SetLocalRotation(steering);
    }

    if (!rider || !rider->ActiveInHierarchy())
        return;
    rider->SetLocalRotation({});
    // Built when the rider is first seen active, then kept.
    if (!pose)
        pose.emplace(rider->Child(0));
    pose->Apply(Object(), *handlebar);
}

} // namespace Zolvan
