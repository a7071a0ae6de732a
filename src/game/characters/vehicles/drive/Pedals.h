#pragma once

#include "game/characters/vehicles/VehicleInputState.h"

namespace Zolvan {

/// What two pedals mean for a vehicle that has no gear lever: each brakes until the vehicle
/// stands, and then drives it the other way.
struct Pedals {
    /// Slower than this, in m/s, a vehicle counts as standing.
    static constexpr float CreepSpeed = 0.5f;

    float drive = 0; ///< -1 in reverse to 1.
    float brake = 0;

    /// `speed` is in m/s, forward.
    static Pedals From(const VehicleInputState& input, float speed, bool canReverse);
};

} // namespace Zolvan
