#pragma once

#include <cstdint>

namespace Zolvan {

class NetworkVehicle;

/// Finds the citizens and players in a driven vehicle's way, on the server, and hurts them.
namespace VehicleImpacts {

/// For a vehicle at that many metres a second.
int32_t Damage(float speed);

void Step(NetworkVehicle& vehicle, double now);
void Reset();

} // namespace VehicleImpacts

} // namespace Zolvan
