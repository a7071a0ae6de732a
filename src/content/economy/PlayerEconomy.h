#pragma once

namespace Zolvan {

class SceneObject;

/// Adds the backpack, the jobs, the business, the home and the lifestyle to a player's root, which
/// must have its health and interactor already.
void AddEconomyToPlayer(SceneObject& root);

} // namespace Zolvan
