#pragma once

#include "content/kit/Outlines.h"
#include "engine/core/Rect.h"

#include <cstdint>

namespace Zolvan {

/// What a place uses a piece of ground for, in the order in which the map is drawn.
enum class LandUse : uint8_t {
    /// Trees may grow on it; no streets and no houses.
    Park,
    /// Left as it is, for those who walk, work or park there; a street may cross it.
    Open,
    Paved,
    /// Beside a road, so that a street may cross it to join the road.
    Footway,
    Road,
    Building,
};

struct Footprint {
    LandUse use;
    Outline plan;
    Rect bounds;
};

} // namespace Zolvan
