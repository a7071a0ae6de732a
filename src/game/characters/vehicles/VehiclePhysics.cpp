/*
 * Steps a vehicle's body on the peer that simulates it and turns its visible wheels everywhere
 * else from the motion it is told of. Each physics step first passes the road and peace guards,
 * and then hands over to one drive: water, hover or wheels. SetInput only stores what the next
 * step will use. SetSimulation switches between a free body and a kinematic one, and OnCreated
 * starts with the latter.
 */
#include "game/characters/vehicles/VehiclePhysics.h"

#include "engine/core/Memory.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Wheel.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/drive/WaterDrive.h"
#include "game/population/simulation/NpcSimulation.h"
#include <algorithm>

namespace Zolvan {

namespace {

/// A vehicle that stands without a driver looks for its ground only once in so many steps.
constexpr int UnattendedCheckSteps = 10;

constexpr float LandedClearance = 0.45f;
constexpr float LandedVerticalSpeed = 0.4f;

} // namespace

void VehiclePhysics::SetSimulation(bool value)
{
    // What the guard remembers belongs to the time before the switch.
    road.Reset();
    simulates = value;
    if (!simulates)
        peace.Forget();
    body->useGravity = !watercraft && !hovercraft;
    body->interpolate = simulates;
    SetBodyFree(simulates);
}

void VehiclePhysics::SetInput(const VehicleInputState& input)
{
    appliedInput = input.Clamped();
    // A sleeping body would not answer to the throttle by itself.
    if (simulates && appliedInput.Throttle > 0)
        body->Wake();
}

float VehiclePhysics::SignedSpeed() const
{
    return Dot(body->Velocity(), body->Rotation() * Vec3::Forward);
}

float VehiclePhysics::SpeedKph() const
{
    return body->Velocity().Length() * KphPerMetreASecond;
}

bool VehiclePhysics::HoverLanded() const
{
    return hovercraft && HoverClearance() < LandedClearance &&
           std::abs(body->Velocity().y) < LandedVerticalSpeed;
}

void VehiclePhysics::PlaceAtRest(const Pose& pose)
{
    road.Reset();
    peace.Forget();
    hoverDrive.ForgetSupport();
    body->SetPosition(pose.position);
    body->SetRotation(pose.rotation);
    body->Stop();
}

void VehiclePhysics::OnCreated()
{
    body = Require<RigidBody>();
    network = Require<NetworkVehicle>();
    for (const auto& collider : Object().GetAllInChildren<Collider>()) {
        if (collider->IsTrigger())
            continue;
        const Bounds bounds = collider->WorldBounds();
        // Half sizes of 1.5 and 2 m give 2.5, and a centre 1 m away makes it 3.5. The field's
        // starting value of 3 is the least it can be.
        peaceRadius = std::max(peaceRadius, bounds.HalfSize().Flat().Length() +
                                                Distance(bounds.Center(), Position()));
    }
    body->SetCenterOfMass(centerOfMass->LocalPosition());
    SetSimulation(false);
}

void VehiclePhysics::OnPhysicsStep()
{
    const bool unattended = Parked() || (RoadPaused() && appliedInput == VehicleInputState::Stop);
    // Counts 0 to 9 while unattended and goes on only at 0, one step in ten. Any other vehicle
    // stays at 0 and steps each time.
    unattendedSteps = unattended ? (unattendedSteps + 1) % UnattendedCheckSteps : 0;
    // The road is asked before the second Parked, so a parked vehicle still has its ground checked
    // but is not driven.
    if (!simulates || unattendedSteps > 0 || !road.Admit() || Parked())
        return;
    if (twoWheeler || watercraft)
        standingTurn.Step();
    if (peace.Enforce())
        return;

    // Noted only on steps that get this far, so Parked cannot hold before the brakes have been
    // through a step.
    lastStepBraked = appliedInput == VehicleInputState::Stop;
    NpcSimulation::VehicleStep(*network);
    if (watercraft) {
        steeringAngle = StepOnWater(*this);
    } else if (hovercraft) {
        steeringAngle = hoverDrive.Step();
    } else {
        AllocationMeter allocations;
        const double started = Clock::Real();
        steeringAngle = wheeledDrive.Step();
        road.Watch(wheeledDrive.AllWheelsGrounded());
        lastPhysicsMs = float((Clock::Real() - started) * 1000);
        maxSteadyGC = std::max(maxSteadyGC, allocations.Lap());
    }
}

void VehiclePhysics::OnLate()
{
    if (wheels.empty() || Parked())
        return;

    if (simulates && !RoadPaused()) {
        visualSteering.reset();
        for (size_t index = 0; index < wheels.size(); ++index)
            visuals[index]->SetPose(wheels[index]->WorldPose());
        return;
    }

    const VehicleMotion& motion = network->Motion();
    // The empty value left by simulation differs from any angle, so the wheels are posed once even
    // at a standstill.
    if (std::exchange(visualSteering, motion.Steering) == motion.Steering && motion.Speed == 0)
        return;
    // 36 km/h is 10 m/s, and a radius of 0.5 m makes that 20 radians a second.
    const float radiansPerSecond = motion.Speed / KphPerMetreASecond / wheels.front()->radius;
    visualRoll = Math::Repeat(visualRoll + Math::Degrees(radiansPerSecond) * Clock::Delta(), 360);
    for (size_t index = 0; index < visuals.size(); ++index)
        visuals[index]->SetLocalRotation(
            Quat::Euler(visualRoll, Steers(index) ? motion.Steering : 0, 0));
}

bool VehiclePhysics::Parked() const
{
    return lastStepBraked && appliedInput == VehicleInputState::Stop && !hovercraft &&
           body->IsSleeping();
}

void VehiclePhysics::SetBodyFree(bool free)
{
    body->SetKinematic(!free);
    body->continuousCollision = free;
    // A hovercraft's wheels stay off even when its body is free.
    for (const auto& wheel : wheels)
        wheel->SetEnabled(free && !hovercraft);
}

} // namespace Zolvan
