#pragma once

#include "engine/core/Quat.h"
#include "engine/core/Vec3.h"

#include <boost/describe.hpp>

#include <cstdint>

namespace Zolvan {

/// A player's seat on a bus. Once the ride is over it says where the player got off.
struct BusRideState {
    int32_t bus = 0; ///< From 1; 0 when not riding.
    int32_t seat = 0;
    bool exitRequested = false;
    Vec3 exit{};
    Quat rotation{};
};
BOOST_DESCRIBE_STRUCT(BusRideState, (), (bus, seat, exitRequested, exit, rotation))

} // namespace Zolvan
