#pragma once

#include "engine/core/Vec3.h"

/// The flight of a body that a vehicle has thrown.
namespace Zolvan::VehicleImpactMotion {

/// How far a simulated body keeps from the peace zone, and above the ground, in metres.
constexpr float PeaceMargin = 0.4f;
constexpr float GroundClearance = 0.03f;

Vec3 Launch(Vec3 vehicleVelocity);

/// True once the body has landed; `velocity` is then that of its slide. A body still in flight
/// never has a vertical velocity of exactly 0.
bool Step(Vec3& position, Vec3& velocity, float seconds);

} // namespace Zolvan::VehicleImpactMotion
