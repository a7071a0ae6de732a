#pragma once

#include "game/population/Polyline.h"

namespace Zolvan {

struct AnimalSample {
    Vec3 position;
    Vec3 direction;
    double travelled = 0; ///< Metres since the clock began; it drives the legs.
    float velocity = 0;
};

/// How an animal moves along its points, as a pure function of the clock. `phase` sets animals on
/// like routes apart.
class AnimalRoute {
public:
    /// Needs at least one point.
    explicit AnimalRoute(const std::vector<Vec3>& points);

    /// Without this there is nowhere to go, and neither of the two ways to move may be asked.
    bool HasLength() const;
    Vec3 Start() const { return loop.front(); }

    /// To the last point and back, turning on the spot. One who `rests` stops for a while now and
    /// then.
    AnimalSample Walk(double time, float speed, float phase, bool rests) const;

    /// Round a smooth loop through the points, at their own height.
    AnimalSample Fly(double time, float speed, float phase) const;

private:
    AnimalSample Orbit(double travelled) const;
    AnimalSample Circuit(double travelled) const;

    Polyline line;
    std::vector<Vec3> loop; ///< The points without repeats.
    float loopLength = 0;
};

} // namespace Zolvan
