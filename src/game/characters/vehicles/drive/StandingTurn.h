#pragma once

namespace Zolvan {

class VehiclePhysics;

/// A two-wheeler or a boat cannot reverse. Once something has held its rider up for a while,
/// steering turns it where it stands, as one would push it round.
class StandingTurn {
public:
    explicit StandingTurn(VehiclePhysics& vehicle) : vehicle(vehicle) {}

    void Step();

private:
    VehiclePhysics& vehicle;
    bool heldUp = false;
    float changedSeconds = 0; ///< Since the speed last agreed with `heldUp`.
    float restedSeconds = 0;  ///< Since the rider last pressed on.
};

} // namespace Zolvan
