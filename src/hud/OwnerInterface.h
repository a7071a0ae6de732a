#pragma once

namespace Zolvan {

class SceneObject;

/// Adds the debug flight and "LocalUI" to a player: the canvas with the touch controls, the
/// interaction button, the map and the HUD. Returns the canvas, for the other views to go under.
SceneObject& AddOwnerInterface(SceneObject& player);

} // namespace Zolvan
