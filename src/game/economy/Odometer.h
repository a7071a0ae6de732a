#pragma once

#include "engine/core/Vec3.h"

namespace Zolvan {

/// Measures the way really travelled. A step too long for its time is a teleport and adds nothing.
class Odometer {
public:
    static constexpr float WalkingLimit = 8; ///< m/s.
    static constexpr float DrivingLimit = 65;

    float Metres() const { return metres; }

    /// Whether enough was travelled to have come from one point to the other.
    bool Covers(Vec3 from, Vec3 to) const { return metres >= RouteShare * Distance(from, to); }

    void Restart(Vec3 position, double time)
    {
        metres = 0;
        Skip(position, time);
    }

    /// Moves on without counting.
    void Skip(Vec3 position, double time)
    {
        lastPosition = position;
        lastTime = time;
    }

    void Advance(Vec3 position, double time, float speedLimit)
    {
        const double seconds = SecondsSinceSample(time);
        const float step = Distance(lastPosition, position);
        if (seconds > 0 && (step <= PlausibleStep || step <= seconds * speedLimit))
            metres += step;
        Skip(position, time);
    }

    double SecondsSinceSample(double time) const { return time - lastTime; }

private:
    static constexpr float RouteShare = 0.65f;
    /// Positions arrive in bursts, so a step this short counts however quick it was.
    static constexpr float PlausibleStep = 2;

    float metres = 0;
    Vec3 lastPosition;
    double lastTime = 0;
};

} // namespace Zolvan
