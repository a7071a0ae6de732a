#pragma once

#include "game/characters/body/HumanJoints.h"

namespace Zolvan {

/// An exercise: squatting with the arms swung forward. Angles are degrees at the lowest point,
/// but for the spread of the arms, which is constant.
struct KneeBends {
    float hip = 0;
    float knee = 0;
    float arm = 0;
    float armSpread = 0;

    /// Replaces the pose of legs and upper arms, and lowers `visual` so that the feet stay on the
    /// floor. The body's motion must have placed it earlier in the frame.
    void Apply(SceneObject& visual, const HumanJoints& joints, double time) const;
};

} // namespace Zolvan
