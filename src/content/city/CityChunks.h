#pragma once

#include "engine/core/Rect.h"
#include "engine/core/Vec3.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Zolvan {

class Site;
struct WorldChunkManifest;

/// Who keeps a chunk loaded.
enum class Residence : uint8_t {
    /// Every process, always.
    Required,
    /// A server always, a client when near.
    Permanent,
    /// Everyone only when a player is near.
    Streamed,
};

struct CityChunk {
    std::string id;
    Residence residence;
    Rect area;
    Vec3 safePoint;
    /// What is authored there; empty for a district tile.
    std::function<void(Site&)> place;
    /// It carries the ground of its area, and the streets and blocks generated on it.
    bool filled = false;
};

/// The named chunks, then the district tiles row by row.
const std::vector<CityChunk>& CityChunks();

std::shared_ptr<const WorldChunkManifest> CityManifest();

} // namespace Zolvan
