#pragma once

#include "engine/scene/SceneObject.h"

namespace Zolvan::Buses {

/// Route 407 with its fleet, in the map scene.
void AddFleet(SceneObject& map);
/// The route's shelters, in the chunk of the canal.
void AddStops(SceneObject& chunk);
/// The technopark's shuttle, with a fleet of its own.
void AddShuttle(SceneObject& chunk);

} // namespace Zolvan::Buses
