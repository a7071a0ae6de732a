#pragma once

#include "engine/core/Quat.h"

#include <cstdint>

namespace Zolvan {

struct BusPose {
    Vec3 position;
    Quat rotation;
    float doors = 0;    ///< 0 closed, 1 open.
    float speed = 0;    ///< Metres a second.
    float distance = 0; ///< Metres along the route; past its length on the last leg.
    int32_t stop = 0;   ///< The stop it stands at or has last left.

    constexpr Vec3 ToWorld(Vec3 local) const { return position + rotation * local; }
};

} // namespace Zolvan
