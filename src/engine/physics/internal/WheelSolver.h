#pragma once

#include <LinearMath/btTransform.h>

#include <optional>

namespace Zolvan {

class BodyProxy;
class Wheel;

/// One step of the suspension and tyres of one body.
class WheelSolver {
public:
    WheelSolver(BodyProxy& body, double seconds);

    static bool AnyDriven(const BodyProxy& body);

    void Solve();

private:
    /// A wheel on the ground. Impulses are in N·s, summed over the step.
    struct Tyre {
        Wheel* wheel;
        btVector3 lever; ///< From the centre of mass to the contact.
        btVector3 normal;
        btVector3 forward;
        btVector3 side;
        double load = 0;
        double drive = 0;
        double brake = 0;
        double cornering = 0;
    };

    std::optional<Tyre> FindGround(Wheel& wheel) const;
    void Push(Tyre& tyre);
    void Grip(Tyre& tyre);
    void Roll(Wheel& wheel, double metresPerSecond) const;
    /// The change of speed at the lever along the axis that a unit impulse there makes.
    double Response(const btVector3& lever, const btVector3& axis) const;

    BodyProxy& body;
    double seconds;
    btTransform placement;
};

} // namespace Zolvan
