/*
 * Flies a hover car by setting its body's velocity and rotation directly, one physics step at a
 * time. `Step` finds the ground or water below, then takes the horizontal velocity from `Cruise`
 * and the vertical from `Climb`. Without usable support the car stops and goes back to the last
 * supported position, if one is remembered.
 */
#include "game/characters/vehicles/drive/HoverDrive.h"

#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "game/characters/vehicles/VehicleMotion.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/drive/Pedals.h"
#include "game/shared/Layers.h"
#include "game/world/WaterSurface.h"
#include <algorithm>

namespace Zolvan {

namespace {

constexpr float Thrust = 7; ///< m/s².
// Shares of the speed lost each second.
constexpr float CoastingDrag = 0.16f;
constexpr float BrakingDrag = 4;
constexpr float SideDrag = 5;

constexpr float SteepestGroundNormal = 0.65f;
constexpr float EdgeLookAheadSeconds = 0.25f;
constexpr float LiftSpeed = 2;
constexpr float CruisingHeight = 1.1f;
constexpr float HeightStiffness = 18;
constexpr float HeightDamping = 8;
constexpr float HardestClimb = 22;
constexpr float FastestClimb = 2.5f;
constexpr float LevellingRate = 12;
constexpr float RudderDegrees = 25;
// Degrees a second, at rest and from `FullTurnSpeed` m/s on.
constexpr float SlowestTurn = 25;
constexpr float FastestTurn = 52;
constexpr float FullTurnSpeed = 8;

/// Or the water over it, as whoever sank could not rise above the next quay.
std::optional<CastHit> GroundUnder(Vec3 point)
{
    // Starting 0.8 m above the point still finds ground that lies slightly higher than it; the ray
    // ends 9.2 m below. Water can only raise a hit, so water with no ground within reach gives no
    // support.
    auto ground = Physics::Raycast(point + Vec3::Up * 0.8f, Vec3::Down, 10,
                                   Layers::Mask(Layers::Environment));
    if (const auto water = ground ? WaterSurface::Sample(point) : std::nullopt)
        ground->point.y = std::max(ground->point.y, *water);
    return ground;
}

} // namespace

float HoverDrive::Step()
{
    RigidBody& body = *vehicle.Body();
    const Vec3 position = body.Position();
    const auto ground = GroundUnder(position);
    if (!ground || ground->normal.y < SteepestGroundNormal) {
        body.Stop();
        if (lastSupported)
            body.SetPosition(*lastSupported);
        return vehicle.SteeringAngle();
    }
    lastSupported = position;
    clearance = std::max(position.y - ground->point.y, 0.0f);

    const Vec3 forward = (body.Rotation() * Vec3::Forward).Flat().Normalized();
    const float speed = Dot(body.Velocity(), forward);
    body.SetVelocity(Cruise(forward, speed).WithY(Climb(ground->point.y)));
    body.SetAngularVelocity({});

    const VehicleInputState& input = vehicle.AppliedInput();
    // Steering flips in reverse, so that the car swings as one on wheels would. The handbrake
    // stops the turn, yet the returned angle still follows the raw input.
    const float steering = input.Handbrake               ? 0
                           : speed < -Pedals::CreepSpeed ? -input.Steering
                                                         : input.Steering;
    // At 4 m/s, half of `FullTurnSpeed`, full steering turns the car by 25 + 27 * 0.5 = 38.5
    // degrees a second.
    const float degreesPerSecond =
        steering * Math::Lerp(SlowestTurn, FastestTurn, std::abs(speed) / FullTurnSpeed);
    // The target keeps only the heading, so pitch and roll fade out over several steps instead of
    // snapping level.
    const Quat levelled =
        Slerp(body.Rotation(), Quat::FromYaw(forward.Yaw()), LevellingRate * Clock::PhysicsStep);
    body.TurnTo(Quat::FromYaw(degreesPerSecond * Clock::PhysicsStep) * levelled);
    return input.Steering * RudderDegrees;
}

Vec3 HoverDrive::Cruise(Vec3 forward, float speed) const
{
    const RigidBody& body = *vehicle.Body();
    const Pedals pedals = Pedals::From(vehicle.AppliedInput(), speed, true);
    // With full throttle and no brake, thrust and drag balance at 7 / 0.16 = 43.75 m/s, about 157
    // km/h; a lower limit below cuts in first.
    const float acceleration =
        pedals.drive * Thrust - speed * (pedals.brake > 0 ? BrakingDrag : CoastingDrag);
    Vec3 velocity = body.Velocity().Flat();
    // What remains of the velocity without its forward part is sideways slip, which is damped far
    // harder than coasting speed.
    velocity +=
        (forward * acceleration - (velocity - forward * speed) * SideDrag) * Clock::PhysicsStep;
    const float limitKph = pedals.drive < 0 ? vehicle.reverseSpeedKph : vehicle.maxSpeedKph;
    velocity = ClampLength(velocity, limitKph / KphPerMetreASecond);
    // Looks a quarter of a second ahead, 5 m at 20 m/s, and stops dead if nothing lies below that
    // point.
    return GroundUnder(body.Position() + velocity * EdgeLookAheadSeconds) ? velocity : Vec3{};
}

float HoverDrive::Climb(float groundHeight)
{
    const VehicleInputState& input = vehicle.AppliedInput();
    const bool driving = input.Throttle > 0.01f || input.Brake > 0.01f;
    const float lowest = driving ? CruisingHeight : VehiclePhysics::LandingHeight;
    // The chosen height lasts between steps. Pressing a pedal lifts it at once to at least
    // `CruisingHeight`, while the handbrake discards it.
    targetHeight = input.Handbrake
                       ? VehiclePhysics::LandingHeight
                       : Math::Clamp(targetHeight + input.Lift * LiftSpeed * Clock::PhysicsStep,
                                     lowest, VehiclePhysics::HoverCeiling);

    const RigidBody& body = *vehicle.Body();
    const float climb = body.Velocity().y;
    // A damped spring: resting 0.5 m too low gives a pull of 0.5 * 18 = 9 m/s². The damping term
    // works against the present climb, which curbs overshoot.
    const float pull =
        (groundHeight + targetHeight - body.Position().y) * HeightStiffness - climb * HeightDamping;
    return Math::Clamp(climb + Math::Clamp(pull, -HardestClimb, HardestClimb) * Clock::PhysicsStep,
                       -FastestClimb, FastestClimb);
}

} // namespace Zolvan
