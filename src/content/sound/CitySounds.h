#pragma once

#include "engine/scene/SceneObject.h"

namespace Zolvan {

/// Gives a player the city's soundscape, with its footsteps and loops.
void AddCitySoundscape(SceneObject& player);

} // namespace Zolvan
