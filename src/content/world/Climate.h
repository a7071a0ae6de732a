#pragma once

#include "engine/scene/SceneObject.h"

namespace Zolvan {

class Light;

/// The sun of a clear afternoon, under `parent`.
Light& AddSun(SceneObject& parent);

/// What the city's map needs of the world: its sun, the climate with its caption, rain and snow,
/// the street lights, the font of its signs and the live weather. Call it under an
/// `ActivationHold`.
void AddWorldEnvironment(SceneObject& root);

} // namespace Zolvan
