#pragma once

namespace Zolvan {

class SceneObject;

/// The starter room's glowing floor grate, which hurts whoever stands on it.
void AddDamageZone(SceneObject& room);

} // namespace Zolvan
