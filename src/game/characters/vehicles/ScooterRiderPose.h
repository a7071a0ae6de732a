#pragma once

#include "engine/scene/SceneObject.h"
#include <array>

namespace Zolvan {

/// Stands a humanoid rig on a scooter's deck with its hands on the grips.
class ScooterRiderPose {
public:
    explicit ScooterRiderPose(SceneObject& model);

    void Apply(const SceneObject& scooter, const SceneObject& bar);

    /// Bends two bones that hang along their local -y so that the end, `distal` metres past the
    /// lower joint, is at the target and the joint points to `pole`. With `shoulderReach` the upper
    /// joint itself moves a little towards a target that is too far.
    static void Limb(SceneObject& upper, SceneObject& lower, Vec3 target, float distal, Vec3 pole,
                     bool shoulderReach);

private:
    struct Side {
        Ref<SceneObject> arm;
        Ref<SceneObject> elbow;
        Ref<SceneObject> leg;
        Ref<SceneObject> knee;
        Vec3 restShoulder;
    };

    std::array<Side, 2> sides; ///< Left, right.
};

} // namespace Zolvan
