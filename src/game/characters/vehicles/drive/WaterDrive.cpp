/*
 * Moves a boat by setting its velocity and heading outright on each physics step, with no forces
 * applied. A step samples the water level, works out thrust and drag in the horizontal plane, and
 * halts the boat if its leading end would leave deep water. It then adds the vertical speed that
 * brings the hull to its floating height, and turns it by the rudder.
 */
#include "game/characters/vehicles/drive/WaterDrive.h"

#include "engine/physics/RigidBody.h"
#include "game/characters/vehicles/VehicleMotion.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/world/WaterSurface.h"

namespace Zolvan {

namespace {

constexpr float Thrust = 5.5f; ///< m/s².
// Shares of the speed lost each second.
constexpr float CoastingDrag = 0.16f;
constexpr float BrakingDrag = 2.8f;
constexpr float SideDrag = 4;

constexpr float BowLength = 1.45f;
constexpr float SternLength = 1.3f;
constexpr float Freeboard = 0.08f;
// Vertical m/s for each metre off the floating height: 0.2 m too low gives 1.4 m/s upwards, and
// from about 0.43 m `FastestBob` is the limit.
constexpr float Buoyancy = 7;
constexpr float FastestBob = 3;
constexpr float StillSpeed = 0.005f;
constexpr float RudderDegrees = 28;
/// A rudder bites only in moving water.
constexpr float TurnDegreesPerMetre = 5;
constexpr float FastestTurn = 70; ///< Degrees a second, like the next.
constexpr float FastestTurnAstern = 35;

} // namespace

float StepOnWater(VehiclePhysics& vehicle)
{
    RigidBody& body = *vehicle.Body();
    const VehicleInputState& input = vehicle.AppliedInput();
    const Vec3 position = body.Position();
    body.SetAngularVelocity({});
    const auto level = WaterSurface::Sample(position);
    if (!level) {
        body.SetVelocity({});
        return vehicle.SteeringAngle();
    }

    const Vec3 forward = (body.Rotation() * Vec3::Forward).Flat().Normalized();
    const float speed = vehicle.SignedSpeed();
    const float drag = input.Handbrake || input.Brake > 0 ? BrakingDrag : CoastingDrag;
    // Drag grows with speed, so full throttle levels off near 5.5 / 0.16 = 34 m/s unless the
    // vehicle's own limit is lower.
    const float acceleration = (input.Handbrake ? 0 : input.Throttle * Thrust) - speed * drag;
    Vec3 velocity = body.Velocity().Flat();
    velocity +=
        (forward * acceleration - (velocity - forward * speed) * SideDrag) * Clock::PhysicsStep;
    velocity = ClampLength(velocity, vehicle.maxSpeedKph / KphPerMetreASecond);

    const Vec3 next = position + velocity * Clock::PhysicsStep;
    // The end that follows may be aground, or whoever has turned round could not leave the shore.
    const Vec3 end = forward * (Dot(velocity, forward) < 0 ? -SternLength : BowLength);
    // From deep water the centre may not enter the shallows, but a boat already in them may move
    // on while its leading end is over deep water.
    if (!WaterSurface::Deep(next + end) ||
        (!WaterSurface::Deep(next) && WaterSurface::Deep(position)))
        velocity = {};
    velocity.y = Math::Clamp((*level + Freeboard - position.y) * Buoyancy, -FastestBob, FastestBob);
    // The length includes the vertical speed, so a boat that is still bobbing does not fall
    // asleep.
    if (input.Throttle == 0 && velocity.Length() < StillSpeed) {
        body.Sleep();
        return input.Steering * RudderDegrees;
    }
    body.SetVelocity(velocity);

    // At 4 m/s full rudder turns it 20 degrees a second. Going astern the speed is negative, which
    // reverses the turn.
    const float degreesPerSecond =
        input.Steering * Math::Clamp(speed * TurnDegreesPerMetre, -FastestTurnAstern, FastestTurn);
    body.TurnTo(Quat::FromYaw(forward.Yaw() + degreesPerSecond * Clock::PhysicsStep));
    return input.Steering * RudderDegrees;
}

} // namespace Zolvan
