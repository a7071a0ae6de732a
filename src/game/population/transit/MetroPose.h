#pragma once

#include "engine/core/Quat.h"

#include <cstdint>

namespace Zolvan {

struct MetroPose {
    Vec3 position;
    Quat rotation;       ///< Towards the last station, whichever way the train runs.
    int32_t station = 0; ///< The one it stands at or has last left.
    int32_t next = 0;
    float doors = 0;    ///< 0 closed, 1 open.
    float speed = 0;    ///< Metres a second, never negative.
    float distance = 0; ///< Of the middle car along the track, in metres.

    constexpr bool Open() const { return doors > 0.95f && speed < 0.01f; }
    constexpr Vec3 ToWorld(Vec3 local) const { return position + rotation * local; }
};

struct MetroArrival {
    float seconds = 0;       ///< Until the doors are open; 0 while they are.
    int32_t nextStation = 0; ///< Where the train goes from there.
};

} // namespace Zolvan
