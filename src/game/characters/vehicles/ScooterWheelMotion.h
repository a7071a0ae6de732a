#pragma once

#include "engine/core/Vec3.h"
#include <optional>

namespace Zolvan {

/// Turns the wheels of a scooter that is moved, not simulated, by the distance it has come.
class ScooterWheelMotion {
public:
    static constexpr float WheelRadius = 0.145f;

    /// Returns `Angle`.
    float Step(Vec3 position, Vec3 forward, bool moving);
    /// The next step only notes the position.
    void Reset() { previous.reset(); }

    /// Degrees, 0 to 360.
    float Angle() const { return angle; }

private:
    std::optional<Vec3> previous;
    float angle = 0;
};

} // namespace Zolvan
