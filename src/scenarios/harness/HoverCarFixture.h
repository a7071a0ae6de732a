#pragma once

#include "engine/core/Ref.h"

namespace Zolvan {

class NetworkVehicle;

/// The city parks no hover car, so a host that needs one spawns it: on the road south of the
/// Kremlin, facing away from it, with open sky above and room to stand on both sides.
Ref<NetworkVehicle> SpawnHoverCar();

} // namespace Zolvan
