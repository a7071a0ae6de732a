#pragma once

#include "engine/core/Ref.h"

namespace Zolvan {

class SceneObject;

/// The rig that stands in for the player at the wheel; empty while the player is not driving.
Ref<SceneObject> DriverFigureOf(const SceneObject& player);

} // namespace Zolvan
