#pragma once

#include <boost/describe/class.hpp>

namespace Zolvan {

constexpr float KphPerMetreASecond = 3.6f;

/// What observers are told of a vehicle's motion.
struct VehicleMotion {
    float Speed = 0;    ///< km/h along its forward axis; negative in reverse.
    float Steering = 0; ///< Degrees.
    bool Braking = false;
};
BOOST_DESCRIBE_STRUCT(VehicleMotion, (), (Speed, Steering, Braking))

} // namespace Zolvan
