#pragma once

namespace Zolvan {

class VehiclePhysics;

/// One step of a boat, which floats level and stops at the shore. Returns the rudder's angle.
float StepOnWater(VehiclePhysics& vehicle);

} // namespace Zolvan
