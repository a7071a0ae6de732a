#pragma once

#include "engine/scene/Component.h"
#include "game/characters/vehicles/VehicleInputState.h"
#include "game/characters/vehicles/drive/HoverDrive.h"
#include "game/characters/vehicles/drive/PeaceGuard.h"
#include "game/characters/vehicles/drive/RoadGuard.h"
#include "game/characters/vehicles/drive/StandingTurn.h"
#include "game/characters/vehicles/drive/WheeledDrive.h"
#include "game/shared/LateStage.h"
#include <vector>

namespace Zolvan {

class NetworkVehicle;
class RigidBody;
class Wheel;

/// Drives a vehicle's rigid body, where it is simulated: on the server. With no flag set it is a
/// car. Torques are in N·m and angles in degrees.
class VehiclePhysics final : public Component {
public:
    static constexpr float HoverCeiling = 5;
    static constexpr float LandingHeight = 0.18f;

    bool twoWheeler = false;
    bool watercraft = false;
    bool hovercraft = false;
    /// A car: front left, front right, then the rear pairs. A two-wheeler: front, rear.
    std::vector<Ref<Wheel>> wheels;
    /// What is shown for each wheel.
    std::vector<Ref<SceneObject>> visuals;
    Ref<SceneObject> centerOfMass;
    float motorTorque = 950;
    float brakeTorque = 2400;
    float handbrakeTorque = 4000; ///< Added on the rear wheels of a car.
    float maxSpeedKph = 90;
    float reverseSpeedKph = 22;
    float lowSpeedSteer = 32; ///< The lock at rest,
    float highSpeedSteer = 9; ///< and at top speed.
    float antiRoll = 4500;    ///< Newtons for a whole travel's difference across an axle.
    float rollingResistance = 100;

    const Ref<RigidBody>& Body() const { return body; }
    bool Simulates() const { return simulates; }
    /// While off, the body is kinematic and its wheels are disabled.
    void SetSimulation(bool value);

    const VehicleInputState& AppliedInput() const { return appliedInput; }
    void SetInput(const VehicleInputState& input);

    /// m/s along the forward axis.
    float SignedSpeed() const;
    /// Whichever way it moves; never negative.
    float SpeedKph() const;
    float SteeringAngle() const { return steeringAngle; }
    bool Steers(size_t wheel) const { return wheel < (twoWheeler ? 1u : 2u); }

    float HoverClearance() const { return hoverDrive.Clearance(); }
    bool HoverLanded() const;

    /// Held still until the road under it and ahead of it is loaded.
    bool RoadPaused() const { return road.Paused(); }
    /// Where the road must be loaded for it to go on.
    Vec3 RoadLookAhead() const { return road.LookAhead(); }
    int RoadRecoveries() const { return road.Recoveries(); }
    void SetRoadReady(bool ready) { road.SetReady(ready); }
    void ResetRoadSafety() { road.Reset(); }

    /// The radius of its footprint, for tests against the peace zone.
    float PeaceRadius() const { return peaceRadius; }
    /// Keeps it out of the peace zone; true when it had to be stopped.
    bool EnforcePeaceBoundary() { return simulates && peace.Enforce(); }

    /// Puts it somewhere else, at rest, with no memory of the way there.
    void PlaceAtRest(const Pose& pose);

    /// Real time taken by the last step on wheels.
    float LastPhysicsMs() const { return lastPhysicsMs; }
    /// The most bytes that one such step has allocated.
    int64_t MaxSteadyGC() const { return maxSteadyGC; }

private:
    friend class RoadGuard;

    void OnCreated() override;
    void OnPhysicsStep() override;
    void OnLate() override;
    int LateOrder() const override { return LateStage::Placement; }

    void SetBodyFree(bool free);
    /// Asleep, and the last step had the brakes on already: another would change nothing.
    bool Parked() const;

    Ref<RigidBody> body;
    Ref<NetworkVehicle> network;
    WheeledDrive wheeledDrive{*this};
    HoverDrive hoverDrive{*this};
    StandingTurn standingTurn{*this};
    RoadGuard road{*this};
    PeaceGuard peace{*this};
    VehicleInputState appliedInput;
    float steeringAngle = 0;
    float peaceRadius = 3;
    float visualRoll = 0;
    std::optional<float> visualSteering;
    float lastPhysicsMs = 0;
    int64_t maxSteadyGC = 0;
    int unattendedSteps = 0;
    bool simulates = false;
    bool lastStepBraked = false;
};

} // namespace Zolvan
