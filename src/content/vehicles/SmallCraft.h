#pragma once

#include "engine/scene/SceneObject.h"

namespace Zolvan {

/// The templates of the vehicles that are ridden, not sat in.
void BuildScooter(SceneObject& root);
void BuildMotorcycle(SceneObject& root);
void BuildJetSki(SceneObject& root);

} // namespace Zolvan
