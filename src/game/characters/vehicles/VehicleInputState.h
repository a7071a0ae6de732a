#pragma once

#include <boost/describe/class.hpp>

namespace Zolvan {

/// What a driver asks of a vehicle.
struct VehicleInputState {
    float Throttle = 0;
    float Brake = 0;    ///< A standing car reverses with it.
    float Steering = 0; ///< -1 left to 1 right.
    float Lift = 0;     ///< -1 sink to 1 climb; hover cars only.
    bool Handbrake = false;

    /// What a vehicle gets when nobody is in control of it.
    static const VehicleInputState Stop;

    /// Every value in its range; one that is not finite becomes 0.
    VehicleInputState Clamped() const;
    /// Some control is in use.
    bool Active() const;

    bool operator==(const VehicleInputState&) const = default;
};
BOOST_DESCRIBE_STRUCT(VehicleInputState, (), (Throttle, Brake, Steering, Lift, Handbrake))

inline constexpr VehicleInputState VehicleInputState::Stop{.Brake = 1, .Handbrake = true};

} // namespace Zolvan
