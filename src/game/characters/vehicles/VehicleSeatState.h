#pragma once

#include "engine/core/Quat.h"
#include "engine/net/NetworkRef.h"
#include <boost/describe/class.hpp>

namespace Zolvan {

/// Who drives, or else where the last driver was put down.
struct VehicleSeatState {
    NetworkRef Driver;
    /// Zero while someone drives, and when the last driver vanished instead of getting out.
    Vec3 Exit;
    Quat ExitRotation;
};
BOOST_DESCRIBE_STRUCT(VehicleSeatState, (), (Driver, Exit, ExitRotation))

} // namespace Zolvan
