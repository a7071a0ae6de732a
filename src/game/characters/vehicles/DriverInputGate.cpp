#include "game/characters/vehicles/DriverInputGate.h"

namespace Zolvan {

bool DriverInputGate::Accept(const VehicleInputState& input, uint32_t sequence, uint32_t tick,
                             double now)
{
    // The signed difference keeps "newer" true when the sequence wraps round.
    if (last && (last->tick == tick || int32_t(sequence - last->sequence) <= 0))
        return false;
    last = Accepted{input.Clamped(), sequence, tick, now};
    return true;
}

VehicleInputState DriverInputGate::InForce(double now) const
{
    return last && now - last->time <= LifetimeSeconds ? last->input : VehicleInputState::Stop;
}

} // namespace Zolvan
