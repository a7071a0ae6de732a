#pragma once

namespace Zolvan {

class SceneObject;

/// The coffee point, which grows from a kiosk to a pavilion and a café with its owner's business.
void AddCoffeeSite(SceneObject& chunk);
/// Mira, whom the guide sends a newcomer to.
void AddWarehouseKeeper(SceneObject& chunk);

} // namespace Zolvan
