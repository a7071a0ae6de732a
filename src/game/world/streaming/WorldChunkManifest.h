#pragma once

#include "game/world/streaming/WorldChunkDefinition.h"

#include <string_view>

namespace Zolvan {

/// The chunks of a map, and how they are streamed.
struct WorldChunkManifest {
    static constexpr std::string_view ScenePrefix = "Chunk_";

    std::vector<WorldChunkDefinition> chunks;
    float pollSeconds = 0.25f;
    int maxAttempts = 3;
    /// A player may move once every chunk this near is loaded.
    float safetyDistance = 24;

    /// -1 when absent.
    int IndexOf(std::string_view id) const
    {
        for (size_t i = 0; i < chunks.size(); ++i) {
            if (chunks[i].id == id)
                return int(i);
        }
        return -1;
    }
};

} // namespace Zolvan
