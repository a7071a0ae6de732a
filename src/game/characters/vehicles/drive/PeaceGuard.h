#pragma once

#include "engine/core/Pose.h"
#include <optional>

namespace Zolvan {

class VehiclePhysics;

/// Keeps a vehicle out of the Kremlin's peace zone, however fast it comes.
class PeaceGuard {
public:
    explicit PeaceGuard(VehiclePhysics& vehicle) : vehicle(vehicle) {}

    /// True when the vehicle was stopped or put back.
    bool Enforce();
    void Forget() { lastClear.reset(); }

private:
    void Halt();

    VehiclePhysics& vehicle;
    std::optional<Pose> lastClear;
};

} // namespace Zolvan
