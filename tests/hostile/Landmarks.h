#pragma once

#include "engine/core/Vec3.h"

#include <vector>

namespace Zolvan {
class SceneObject;
}

namespace Zolvan::Hostile {

/// The places where the server lets a player do something. `player` supplies the catalogs.
std::vector<Vec3> FindLandmarks(const SceneObject& player);

} // namespace Zolvan::Hostile
