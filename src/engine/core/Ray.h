#pragma once

#include "engine/core/Vec3.h"

namespace Zolvan {

struct Ray {
    Vec3 origin;
    Vec3 direction = Vec3::Forward; ///< Of unit length.

    constexpr Vec3 At(float distance) const { return origin + direction * distance; }
};

} // namespace Zolvan
