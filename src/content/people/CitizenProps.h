#pragma once

#include "engine/scene/SceneObject.h"

#include <vector>

/// What citizens carry and ride, each added to a rig's root.
namespace Zolvan::CitizenProps {

void AddBackpack(SceneObject& visual, int number);
void AddPhone(SceneObject& visual);
/// With the music that plays whenever the rig is shown.
void AddGuitar(SceneObject& visual);
/// Returns the wheels.
std::vector<Ref<SceneObject>> AddScooter(SceneObject& visual);

} // namespace Zolvan::CitizenProps
