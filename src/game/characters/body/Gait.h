#pragma once

#include "engine/core/Vec3.h"

/// The geometry of a walk and a run. Speeds are in metres a second, angles in degrees.
namespace Zolvan::Gait {

struct Foot {
    Vec3 position; ///< Relative to the hip.
    float pitch = 0;
};

struct LegAngles {
    float hip = 0;
    float knee = 0; ///< 0 when stretched.
};

/// 0 for a walk, 1 for a run.
float RunBlend(float speed);

/// Metres covered by one cycle of both feet.
float StrideLength(float speed);

/// The share of the cycle for which a foot is on the ground.
float Stance(float speed);

/// A foot lands at phase 0. While it is down it moves back at exactly the travelling speed.
Foot FootTarget(float phase, float amount, float speed);

/// How far the hips must come down for the leg to reach that foot.
float RequiredDrop(Vec3 foot);

/// Bends two bones, hanging from the origin, to the point (z forward, y up).
LegAngles SolveLeg(float z, float y, float upper, float lower);

} // namespace Zolvan::Gait
