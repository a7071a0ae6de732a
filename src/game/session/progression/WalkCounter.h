#pragma once

#include "engine/core/Vec3.h"

namespace Zolvan {

/// Turns positions, sampled about once a second, into endurance: a point for every ten metres.
class WalkCounter {
public:
    WalkCounter() = default;
    WalkCounter(Vec3 position, double now) : lastPosition(position), lastSample(now) {}

    bool Due(double now) const { return now >= lastSample + 1; }

    /// The points earned since the last sample. Nothing counts unless `onFoot`, nor does a stretch
    /// that is too fast, too steep or too long ago to have been walked.
    int Sample(Vec3 position, double now, bool onFoot);

private:
    Vec3 lastPosition;
    double lastSample = 0;
    float walked = 0; ///< Metres not yet turned into points.
};

} // namespace Zolvan
