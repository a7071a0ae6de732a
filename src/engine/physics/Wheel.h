#pragma once

#include "engine/core/Pose.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Component.h"

#include <optional>

namespace Zolvan {

class RigidBody;

/// A sprung wheel of the rigid body above it. Its object marks the top of the suspension: the hub
/// hangs up to `travel` below. It is a ray, not a collider: no query or walker meets it.
class Wheel final : public Component {
public:
    float radius = 0.33f;
    float travel = 0.2f;
    float spring = 35'000; ///< N/m.
    float damper = 4'000;  ///< N·s/m.
    float grip = 1.2f;     ///< The most that the tyre passes on, as a share of its load.
    /// How far below the centre of mass the tyre's forces act: 1 at the ground, 0 level with it,
    /// where they cannot tip the body.
    float leverage = 1;

    float motorTorque = 0; ///< N·m; positive drives forward. It wakes the body.
    float brakeTorque = 0; ///< N·m.
    float steerAngle = 0;  ///< Degrees; positive turns right.

    /// Where the tyre stood in the last step.
    const std::optional<CastHit>& Ground() const { return ground; }
    bool Grounded() const { return ground.has_value(); }
    /// 0 with the suspension pressed in fully, 1 hanging free.
    float Extension() const { return extension; }
    float Rpm() const { return rpm; }

    /// Where to show the wheel: at the hub, steered and rolled.
    Pose WorldPose() const;

private:
    friend class WheelSolver;

    void OnEnabled() override;
    void OnDisabled() override;

    Ref<RigidBody> body;
    std::optional<CastHit> ground;
    float extension = 1;
    float rpm = 0;
    float rolledDegrees = 0;
};

} // namespace Zolvan
