#pragma once

#include "engine/core/Quat.h"
#include "engine/core/Vec3.h"

#include <boost/describe.hpp>

#include <cstdint>

namespace Zolvan {

/// A player's seat on a metro train. Once the ride is over it says where the player got off.
struct MetroRideState {
    int32_t train = 0; ///< From 1; 0 when not riding.
    int32_t seat = 0;
    bool requested = false; ///< The rider asked to get off.
    Vec3 exit{};
    Quat rotation{};
};
BOOST_DESCRIBE_STRUCT(MetroRideState, (), (train, seat, requested, exit, rotation))

} // namespace Zolvan
