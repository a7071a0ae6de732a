/*
 * Files each chunk's index under all grid cells that its bounds, grown by the safety distance,
 * touch. A lookup then reads one cell, whose list may hold chunks farther off; a search wider than
 * the safety distance could miss some.
 */
#include "game/world/streaming/ChunkGrid.h"

#include "engine/core/Math.h"

namespace Zolvan {

ChunkGrid::ChunkGrid(const WorldChunkManifest& manifest)
{
    const Vec3 margin = Vec3::One * manifest.safetyDistance;
    for (int index = 0; index < std::ssize(manifest.chunks); ++index) {
        const Bounds& bounds = manifest.chunks[index].bounds;
        const auto [west, south] = CellOf(bounds.min - margin);
        const auto [east, north] = CellOf(bounds.max + margin);
        for (int x = west; x <= east; ++x)
            for (int z = south; z <= north; ++z)
                cells[{x, z}].push_back(index);
    }
}

std::span<const int> ChunkGrid::Around(Vec3 point) const
{
    const auto found = cells.find(CellOf(point));
    return found == cells.end() ? std::span<const int>() : found->second;
}

ChunkGrid::Cell ChunkGrid::CellOf(Vec3 point)
{
    constexpr float CellMetres = 600;
    // Flooring puts x = -10 in cell -1, not in 0.
    return {Math::FloorToInt(point.x / CellMetres), Math::FloorToInt(point.z / CellMetres)};
}

} // namespace Zolvan
