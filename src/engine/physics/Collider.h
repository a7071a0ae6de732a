#pragma once

#include "engine/core/Bounds.h"
#include "engine/core/Event.h"
#include "engine/physics/ColliderShape.h"
#include "engine/scene/Component.h"

#include <memory>

namespace Zolvan {

class ColliderProxy;
class RigidBody;

/// A shape in the physics world, on its object's layer. It follows its object and is part of the
/// nearest `RigidBody` at or above it; without one it is immovable for everything else.
class Collider : public Component {
public:
    /// Raised by a trigger, in the physics step, as other colliders (triggers too, but no meshes)
    /// come and go, however they moved. One that was disabled has gone; one destroyed just ends.
    Event<Collider&> Entered;
    Event<Collider&> Exited;

    ~Collider() override;

    /// A trigger stops nothing, and queries see it only when asked to.
    bool IsTrigger() const { return trigger; }
    void SetTrigger(bool value);

    /// The middle of the shape in its object's space.
    Vec3 Center() const { return center; }
    void SetCenter(Vec3 value);

    Bounds WorldBounds() const;
    Ref<RigidBody> AttachedBody() const;

    virtual ColliderShape Shape() const = 0;

    /// For the physics layer's own use.
    ColliderProxy& Proxy() const { return *proxy; }

protected:
    Collider();

    void ShapeChanged();

    void OnEnabled() override;
    void OnDisabled() override;
    void OnMoved() override;
    void OnLayerChanged() override { OnMoved(); }
    void OnHierarchyChanged() override { OnMoved(); }

private:
    std::unique_ptr<ColliderProxy> proxy;
    Vec3 center;
    bool trigger = false;
};

} // namespace Zolvan
