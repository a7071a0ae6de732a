#pragma once

namespace Zolvan {

class SceneObject;

/// Gives a player, whose rig "Visual" is in place, health, combat and a role, with their props.
void AddConflictToPlayer(SceneObject& root);

} // namespace Zolvan
