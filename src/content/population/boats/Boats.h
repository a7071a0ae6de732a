#pragma once

namespace Zolvan {

class SceneObject;

/// The four pleasure boats, in the map scene.
void AddPleasureBoats(SceneObject& map);

/// Rowboats, motorboats and steamers off the slipway, in the embankment's chunk.
void AddVessels(SceneObject& chunk);

} // namespace Zolvan
