#pragma once

#include <cstddef>

namespace Zolvan {

class VehiclePhysics;

/// How a car or a two-wheeler turns input into wheel torques, stays upright and parks.
class WheeledDrive {
public:
    explicit WheeledDrive(VehiclePhysics& vehicle) : vehicle(vehicle) {}

    /// Returns the steering angle.
    float Step();
    bool AllWheelsGrounded() const;

private:
    void Stabilize(size_t left, size_t right);
    void Balance(float speed, float steeringAngle);
    void Park(bool driven);

    VehiclePhysics& vehicle;
    float idleSeconds = 0;
};

} // namespace Zolvan
