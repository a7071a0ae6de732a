/*
 * Turns the pedals into drive and brake: throttle at -3 m/s only brakes, while brake at 0.5 m/s or
 * less reverses where allowed.
 */
#include "game/characters/vehicles/drive/Pedals.h"

namespace Zolvan {

Pedals Pedals::From(const VehicleInputState& input, float speed, bool canReverse)
{
    if (input.Handbrake)
        return {.brake = 1};
    if (input.Throttle > 0 && speed < -CreepSpeed)
        return {.brake = input.Throttle};
    if (input.Brake > 0 && canReverse && speed <= CreepSpeed)
        return {.drive = -input.Brake};
    return {input.Throttle, input.Brake};
}

} // namespace Zolvan
