#pragma once

#include "engine/core/Vec3.h"

/// Watches on the server how players walk into citizens and into each other.
namespace Zolvan::CrowdContacts {

/// The closing speed, in metres a second, at which both fall.
constexpr float FallSpeed = 3.4f;

/// One step of the simulation.
void Tick(double now);
void Reset();

/// A player on foot stands within a metre.
bool PlayerNear(Vec3 point);

} // namespace Zolvan::CrowdContacts
