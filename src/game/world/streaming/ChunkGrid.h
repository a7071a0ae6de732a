#pragma once

#include "game/world/streaming/WorldChunkManifest.h"

#include <map>
#include <span>

namespace Zolvan {

/// Narrows a manifest's hundreds of chunks down to the few around a point.
class ChunkGrid {
public:
    ChunkGrid() = default;
    explicit ChunkGrid(const WorldChunkManifest& manifest);

    /// Indices into the manifest: every chunk within its safety distance of the point, and some
    /// more.
    std::span<const int> Around(Vec3 point) const;

private:
    using Cell = std::pair<int, int>;

    static Cell CellOf(Vec3 point);

    std::map<Cell, std::vector<int>> cells;
};

} // namespace Zolvan
