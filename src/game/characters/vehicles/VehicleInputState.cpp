/*
 * Brings a driver's input into range and tells whether any of it is in use, without changing the
 * state it is called on.
 */
#include "game/characters/vehicles/VehicleInputState.h"

#include "engine/core/Math.h"

namespace Zolvan {

namespace {

/// A control moved less than this is at rest.
constexpr float Slack = 0.001f;

float Limited(float value, float lowest)
{
    // Tested before the clamp, since comparisons with NaN are false and could let it through.
    return std::isfinite(value) ? Math::Clamp(value, lowest, 1) : 0;
}

} // namespace

VehicleInputState VehicleInputState::Clamped() const
{
    return {Limited(Throttle, 0), Limited(Brake, 0), Limited(Steering, -1), Limited(Lift, -1),
            Handbrake};
}

bool VehicleInputState::Active() const
{
    return Throttle > Slack || Brake > Slack || std::abs(Steering) > Slack ||
           std::abs(Lift) > Slack || Handbrake;
}

} // namespace Zolvan
