#pragma once

#include "engine/physics/LayerMask.h"
#include "engine/scene/Component.h"
#include "game/shared/LateStage.h"

namespace Zolvan {

class RigidBody;

/// Follows a target from above, rises with its speed and pulls in front of obstacles.
class TopDownFollowCamera final : public Component {
public:
    Ref<SceneObject> Target;
    float SmoothTime = 0.2f;
    Vec3 Offset{0, 15, -5};        ///< Of the camera, from the focus.
    Vec3 TargetOffset{0, 0.8f, 0}; ///< Of the focus, from the target.
    /// Negative: the speed is that of `SpeedRigidbody`.
    float SpeedOverrideMetresPerSecond = -1;
    LayerMask ObstacleMask = 0;
    Ref<RigidBody> SpeedRigidbody;
    float SpeedForMaxZoom = 30;
    float MaxExtraHeight = 10;
    float ZoomSmoothTime = 0.6f;

    void SetTarget(Ref<SceneObject> target, Ref<RigidBody> vehicleBody, bool snap);
    void SnapToTarget();

private:
    struct Placement {
        Vec3 position;
        bool obstructed;
    };

    void OnCreated() override;
    void OnEnabled() override { StopSmoothing(); }
    void OnStarted() override { SnapToTarget(); }
    void OnLate() override;
    int LateOrder() const override { return LateStage::Camera; }

    Vec3 Focus() const { return Target->Position() + TargetOffset; }
    float WantedExtraHeight() const;
    Placement WantedPlacement() const;
    void LookFrom(Vec3 position);
    void StopSmoothing();

    Vec3 followVelocity;
    float zoomVelocity = 0;
    float extraHeight = 0;
};

} // namespace Zolvan
