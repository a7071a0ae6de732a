#pragma once

namespace Zolvan {

class SceneObject;

/// The health bar, the fighting buttons and the role panel, on the canvas of a player's interface.
void AddConflictViews(SceneObject& player, SceneObject& canvas);

} // namespace Zolvan
