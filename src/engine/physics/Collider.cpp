/*
 * Keeps a collider's settings and passes changes on to its proxy, which stands for it in the
 * physics world. Enabling, moving and reshaping each end in one call there.
 */
#include "engine/physics/Collider.h"

#include "engine/physics/RigidBody.h"
#include "engine/physics/internal/ColliderProxy.h"
#include "engine/scene/SceneObject.h"

namespace Zolvan {

Collider::Collider() : proxy(std::make_unique<ColliderProxy>(*this)) {}

Collider::~Collider() = default;

void Collider::SetTrigger(bool value)
{
    trigger = value;
    // The proxy hears of a new trigger flag as a change of shape.
    ShapeChanged();
}

void Collider::SetCenter(Vec3 value)
{
    center = value;
    proxy->NoteMoved();
}

Bounds Collider::WorldBounds() const
{
    return proxy->WorldBounds();
}

Ref<RigidBody> Collider::AttachedBody() const
{
    return Object().GetInParents<RigidBody>();
}

void Collider::ShapeChanged()
{
    proxy->NoteReshaped();
}

void Collider::OnEnabled()
{
    WatchPose();
    proxy->Enable();
}

void Collider::OnDisabled()
{
    proxy->Disable();
}

void Collider::OnMoved()
{
    proxy->NoteMoved();
}

} // namespace Zolvan
