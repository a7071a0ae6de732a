#pragma once

#include "game/characters/body/HumanJoints.h"

namespace Zolvan {

/// Blends a posed figure into treading water, or into a crawl when it moves.
class HumanSwimMotion {
public:
    /// Sets the visual's rotation, in water or not. `speed` is in metres a second.
    void Apply(SceneObject& visual, const HumanJoints& joints, bool swimming, float speed,
               float seconds);
    void Reset() { blend = 0; }

    /// The weight of the swimming pose, 0..1.
    float Blend() const { return blend; }

private:
    void PoseLimbs(const HumanJoints& joints, float crawl) const;

    float blend = 0;
    float phase = 0; ///< Of the stroke, in radians.
};

} // namespace Zolvan
