#pragma once

namespace Zolvan {

class SceneObject;

/// The line with its stations, tunnels and trains, in the map scene.
void AddMetro(SceneObject& map);

} // namespace Zolvan
