#pragma once

#include "content/city/land/Convex.h"
#include "engine/core/Quat.h"

#include <span>
#include <vector>

namespace Zolvan {

/// Where something stands, and the heading in degrees that its front (+z) faces.
struct Spot {
    Vec3 position;
    float yaw = 0;

    Vec3 operator()(Vec3 local) const { return position + Quat::FromYaw(yaw) * local; }
    Spot Moved(Vec3 local, float turn = 0) const { return {(*this)(local), yaw + turn}; }

    /// The plan of the local rectangle x0..x1 by z0..z1.
    Outline Plan(float x0, float x1, float z0, float z1) const;
};

/// On the land at a point of the plan.
Spot OnGround(Vec2 point, float yaw = 0);

/// Spots on the land about `spacing` apart, `offset` to the right of a path and facing along it.
/// Each leg is divided evenly, and a spot stands in the middle of each share.
std::vector<Spot> SpotsAlong(std::span<const Vec2> path, float spacing, float offset = 0);

} // namespace Zolvan
