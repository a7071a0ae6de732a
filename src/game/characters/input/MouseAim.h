#pragma once

#include "engine/core/Vec3.h"
#include <optional>

namespace Zolvan {

class Camera;

/// The level direction from `position` to where the cursor points on a horizontal plane. None
/// without a mouse, or when the cursor is off the picture or points past the plane.
std::optional<Vec3> MouseAim(const Camera& camera, Vec3 position, float planeHeight);

} // namespace Zolvan
