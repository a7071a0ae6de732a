#pragma once

#include "engine/core/Pose.h"
#include "engine/physics/Collider.h"

namespace Zolvan {

/// The first touch between a rigid body and something else.
struct Collision {
    Ref<Collider> other;
    Vec3 point;
    Vec3 normal;           ///< From the other towards this body.
    Vec3 relativeVelocity; ///< Of the other as seen from this body, just before the touch.
    float impulse = 0;     ///< N·s.
};

} // namespace Zolvan
