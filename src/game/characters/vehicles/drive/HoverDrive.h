#pragma once

#include "engine/core/Vec3.h"
#include <optional>

namespace Zolvan {

class VehiclePhysics;

/// How a hover car flies: a set height above the ground, which it never leaves.
class HoverDrive {
public:
    explicit HoverDrive(VehiclePhysics& vehicle) : vehicle(vehicle) {}

    /// Returns the steering angle to show.
    float Step();
    float Clearance() const { return clearance; }
    void ForgetSupport() { lastSupported.reset(); }

private:
    Vec3 Cruise(Vec3 forward, float speed) const;
    float Climb(float groundHeight);

    VehiclePhysics& vehicle;
    float targetHeight = 0;
    float clearance = 0;
    std::optional<Vec3> lastSupported;
};

} // namespace Zolvan
