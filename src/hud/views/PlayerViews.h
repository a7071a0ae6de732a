#pragma once

namespace Zolvan {

class SceneObject;

/// Adds the backpack, the courier's HUD and the journal under the canvas of the owner's interface.
/// The root must be complete, with its `NetworkPlayer::localCamera` set.
void AddEconomyViews(SceneObject& root, SceneObject& canvas);

} // namespace Zolvan
