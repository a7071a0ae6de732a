#pragma once

#include "engine/core/Event.h"
#include "engine/core/Pose.h"
#include "engine/physics/Collision.h"
#include "engine/physics/LayerMask.h"
#include "engine/scene/Component.h"

#include <memory>

namespace Zolvan {

class BodyProxy;

/// Moves its object by simulation. Its shape is the solid box, sphere and capsule colliders at and
/// under the object, and it collides as its object's layer does. Whatever is set reads back at
/// once; placing the object by other means teleports the body.
class RigidBody final : public Component {
public:
    /// Raised after the step in which the body began to touch something.
    Event<const Collision&> Collided;

    bool useGravity = true;
    /// Shows the object between the last two steps, so that it glides at any frame rate.
    bool interpolate = false;
    /// Keeps a small, fast body from passing through thin things.
    bool continuousCollision = false;
    float angularDamping = 0.05f; ///< Per second.
    LayerMask excludedLayers = 0; ///< Passed through, whatever the layer matrix says.

    RigidBody();
    ~RigidBody() override;

    float Mass() const;
    void SetMass(float kilograms);

    /// In the object's frame, unscaled. Until it is set, the middle of the colliders.
    void SetCenterOfMass(Vec3 local);

    /// A kinematic body only follows its object, and has no velocity.
    bool IsKinematic() const;
    void SetKinematic(bool value);

    /// The simulated pose, which an interpolated object trails by up to a step. Setting teleports.
    Vec3 Position() const;
    void SetPosition(Vec3 value);
    Quat Rotation() const;
    void SetRotation(Quat value);
    /// Sets the rotation as part of the motion: the shown object still turns smoothly.
    void TurnTo(Quat value);

    /// Setting a velocity other than zero wakes the body.
    Vec3 Velocity() const;
    void SetVelocity(Vec3 value);
    Vec3 AngularVelocity() const; ///< Radians a second.
    void SetAngularVelocity(Vec3 value);

    /// Takes away both velocities.
    void Stop();

    /// Newtons at a world point, for the next step only. A sleeping body does not feel it.
    void AddForceAt(Vec3 force, Vec3 point);

    bool IsSleeping() const;
    void Sleep();
    void Wake();

    /// For the physics layer's own use.
    BodyProxy& Proxy() const { return *proxy; }

private:
    void OnEnabled() override;
    void OnDisabled() override;

    std::unique_ptr<BodyProxy> proxy;
};

} // namespace Zolvan
