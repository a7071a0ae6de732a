#pragma once

#include "engine/scene/Component.h"

#include <vector>

namespace Zolvan {

/// The root of a map scene.
class WorldMap final : public Component {
public:
    /// The first is also where streaming starts and where a failed teleport returns to.
    std::vector<Ref<SceneObject>> spawnPoints;
    /// Marks the city, where the owner's camera gets the city view.
    bool kulSharif = false;
};

} // namespace Zolvan
