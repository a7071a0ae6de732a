#pragma once

#include "engine/scene/SceneObject.h"

namespace Zolvan {

/// Seconds. Within a longer frame, which only a busy machine has, a quick motion can come and go.
constexpr float LongestTellingFrame = 0.05f;

/// How far a joint is bent about its own x axis, in -180..180 degrees.
inline float SignedPitch(const SceneObject& joint)
{
    return Math::DeltaAngle(0, joint.LocalRotation().EulerAngles().x);
}

/// The lowest and the highest of the values seen.
struct Extremes {
    float low = Math::Infinity;
    float high = -Math::Infinity;

    void Note(float value)
    {
        low = std::min(low, value);
        high = std::max(high, value);
    }
    float Span() const { return high - low; }
};

} // namespace Zolvan
