#pragma once

#include "engine/core/Bounds.h"

#include <string>
#include <vector>

namespace Zolvan {

/// One scene of the city. Distances are metres on the ground plan, from its bounds.
struct WorldChunkDefinition {
    std::string id;
    /// The name that its scene is registered under.
    std::string scenePath;
    Bounds bounds;
    /// Always loaded and shown, wherever the player is.
    bool required = false;
    /// A server keeps it loaded.
    bool serverRequired = true;
    /// A server loads it only around players.
    bool serverStreamed = false;
    float loadDistance = 140;
    float unloadDistance = 180;
    /// Ids of the chunks that must be loaded first.
    std::vector<std::string> dependencies;
    /// Somewhere to stand inside it.
    Vec3 safePoint;

    float DistanceSquaredTo(Vec3 point) const
    {
        return bounds.DistanceSquaredTo(point.WithY(bounds.Center().y));
    }
};

} // namespace Zolvan
