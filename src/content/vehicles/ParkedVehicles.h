#pragma once

namespace Zolvan {

class SceneObject;

/// Gives the city map's root object the vehicle spawner, and a marker for every parked vehicle.
void AddParkedVehicles(SceneObject& map);

} // namespace Zolvan
