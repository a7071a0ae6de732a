#pragma once

#include "game/economy/lifestyle/CityVenue.h"

namespace Zolvan {

class SceneObject;

/// Three storeys of shops round an atrium, with the food court on the top one.
void BuildMall(SceneObject& root, const CityVenue& venue, int index);

} // namespace Zolvan
