#pragma once

#include "game/characters/vehicles/VehicleInputState.h"
#include <cstdint>
#include <optional>

namespace Zolvan {

/// The server's end of a driver's unreliable stream of inputs. Times are unscaled seconds.
class DriverInputGate {
public:
    /// An input that is not renewed within this time stops the vehicle.
    static constexpr double LifetimeSeconds = 0.2;

    /// Takes one input a tick, and only one newer than the last.
    [[nodiscard]] bool Accept(const VehicleInputState& input, uint32_t sequence, uint32_t tick,
                              double now);

    VehicleInputState Latest() const { return last ? last->input : VehicleInputState::Stop; }
    /// `Latest`, unless that has expired.
    VehicleInputState InForce(double now) const;

    void Clear() { last.reset(); }

private:
    struct Accepted {
        VehicleInputState input;
        uint32_t sequence;
        uint32_t tick;
        double time;
    };

    std::optional<Accepted> last;
};

} // namespace Zolvan
