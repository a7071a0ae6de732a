#pragma once

#include "game/economy/lifestyle/CityVenue.h"

namespace Zolvan {

class SceneObject;

/// Furnishes the interior of a club, an eating place, a gym or a gallery. `index` varies its look.
void BuildVenueRoom(SceneObject& root, const CityVenue& venue, int index);

} // namespace Zolvan
