#pragma once

#include "engine/core/Vec3.h"
#include "engine/physics/LayerMask.h"

namespace Zolvan {

/// The arm between a pivot and its camera, which obstacles shorten.
struct CameraBoom {
    float radius = 0.25f;
    float padding = 0.05f; ///< Kept in front of an obstacle.
    LayerMask obstacles = 0;

    /// How much of the length is free; nothing when the pivot itself is blocked.
    float FreeLength(Vec3 pivot, Vec3 direction, float length) const;
};

} // namespace Zolvan
