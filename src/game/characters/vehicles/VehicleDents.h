#pragma once

#include "engine/core/Vec3.h"
#include <boost/describe/class.hpp>

namespace Zolvan {

/// A body's damage in six zones, each 0 to 1, numbered in the order of the fields.
struct VehicleDents {
    static constexpr int ZoneCount = 6;

    float frontLeft = 0;
    float frontRight = 0;
    float rearLeft = 0;
    float rearRight = 0;
    float left = 0;
    float right = 0;

    /// The zone of a point in the vehicle's frame.
    static int ZoneAt(Vec3 local);

    /// A number that names no zone means the right side.
    float Get(int zone) const;
    void Add(int zone, float amount);
    float Total() const { return frontLeft + frontRight + rearLeft + rearRight + left + right; }

    /// How far these dents move a point of the body, in the vehicle's frame.
    Vec3 DisplacementAt(Vec3 local) const;
};
BOOST_DESCRIBE_STRUCT(VehicleDents, (), (frontLeft, frontRight, rearLeft, rearRight, left, right))

} // namespace Zolvan
