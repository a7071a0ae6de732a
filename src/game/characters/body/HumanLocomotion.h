#pragma once

#include "engine/core/Quat.h"

namespace Zolvan {

/// Turns a figure's movement into a gait. It works from positions alone, so it serves figures that
/// the network or a timetable moves as well as the local player.
class HumanLocomotion {
public:
    /// `moving` false lets the figure only turn in place. `strideScale` is the figure's size.
    void Step(Vec3 displacement, Quat facing, float yawDelta, float elapsed, bool moving,
              float strideScale);
    void Reset() { *this = {}; }

    /// The left foot's phase, 0..1.
    float Cycle() const { return cycle; }
    float Speed() const { return speed; }
    /// 0 standing, 1 in full stride.
    float Amount() const { return amount; }
    /// The turning rate, where 1 is half a turn a second to the right.
    float Turn() const { return turn; }
    /// The direction of travel against the facing, in degrees.
    float MoveYaw() const { return moveYaw; }

private:
    float cycle = 0;
    float speed = 0;
    float amount = 0;
    float turn = 0;
    float moveYaw = 0;
};

} // namespace Zolvan
