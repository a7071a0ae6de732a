#pragma once

#include "engine/scene/Component.h"
#include "game/shared/Cooldown.h"

namespace Zolvan {

class Renderer;

/// Lays a fallen body along the ground, with its lowest point just above it. `Place` adds it to a
/// visual's root.
class GroundedBodyPose final : public Component {
public:
    /// Tilts the visual on top of its present rotation, so set that anew before every call.
    /// `blend` weighs the change of height; `resample` measures the meshes even if little has
    /// moved.
    static void Place(SceneObject& visual, float blend, bool resample = false);

    /// Gives head and limbs a limp lying pose, scaled by `blend`.
    static void Relax(SceneObject& visual, float blend);

    /// The height of the lowest vertex above the ground after the last fit, in metres.
    float LastClearance() const { return lastClearance; }

private:
    void Fit(float blend, bool resample);
    bool SampleIsStale(Vec3 normal, float blend) const;
    void Sample(Vec3 normal, float blend);
    std::vector<Ref<Renderer>> Surfaces() const;

    Quat sampledRotation;
    Vec3 sampledNormal;
    float sampledBlend = -1;
    Cooldown nextSample;
    /// The lowest vertex along the ground's normal, from the visual's origin.
    float lowerExtent = Math::Infinity;
    float lastClearance = 0;
};

} // namespace Zolvan
