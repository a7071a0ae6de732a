/*
 * Hands the settings and state of a rigid body to its proxy, which is the Bullet body itself.
 * Poses go through the proxy's placement, which is the object's frame and not Bullet's centre of
 * mass. Mass and centre of mass are stored at once and reach Bullet when the proxy next reshapes.
 */
#include "engine/physics/RigidBody.h"

#include "engine/physics/internal/BodyProxy.h"
#include "engine/physics/internal/BulletMath.h"

namespace Zolvan {

RigidBody::RigidBody() : proxy(std::make_unique<BodyProxy>(*this)) {}

RigidBody::~RigidBody() = default;

float RigidBody::Mass() const
{
    return float(proxy->mass);
}

void RigidBody::SetMass(float kilograms)
{
    proxy->mass = kilograms;
    proxy->NoteReshaped();
}

void RigidBody::SetCenterOfMass(Vec3 local)
{
    proxy->chosenCenter = ToBullet(local);
    proxy->NoteReshaped();
}

bool RigidBody::IsKinematic() const
{
    return proxy->kinematic;
}

void RigidBody::SetKinematic(bool value)
{
    proxy->SetState(proxy->enabled, value);
}

Vec3 RigidBody::Position() const
{
    return FromBullet(proxy->Placement().getOrigin());
}

void RigidBody::SetPosition(Vec3 value)
{
    proxy->Teleport(btTransform(proxy->Placement().getBasis(), ToBullet(value)));
}

Quat RigidBody::Rotation() const
{
    return FromBullet(proxy->Placement().getRotation());
}

void RigidBody::SetRotation(Quat value)
{
    proxy->Teleport(btTransform(ToBullet(value), proxy->Placement().getOrigin()));
}

void RigidBody::TurnTo(Quat value)
{
    proxy->TurnTo(ToBullet(value));
}

Vec3 RigidBody::Velocity() const
{
    return FromBullet(proxy->getLinearVelocity());
}

void RigidBody::SetVelocity(Vec3 value)
{
    if (IsKinematic())
        return;
    proxy->setLinearVelocity(ToBullet(value));
    // Zero must not wake the body: `Sleep` comes through here by way of `Stop`.
    if (value != Vec3{})
        Wake();
}

Vec3 RigidBody::AngularVelocity() const
{
    return FromBullet(proxy->getAngularVelocity());
}

void RigidBody::SetAngularVelocity(Vec3 value)
{
    if (IsKinematic())
        return;
    proxy->setAngularVelocity(ToBullet(value));
    if (value != Vec3{})
        Wake();
}

void RigidBody::Stop()
{
    SetVelocity({});
    SetAngularVelocity({});
}

void RigidBody::AddForceAt(Vec3 force, Vec3 point)
{
    // Bullet wants the arm from the centre of mass, not a world point. With that centre at (0, 1,
    // 0), a point at (2, 1, 0) gives (2, 0, 0). The force waits in Bullet until the next
    // `BeforeStep` uses or clears it.
    if (proxy->Simulated())
        proxy->applyForce(ToBullet(force), ToBullet(point) - proxy->Placement() * proxy->center);
}

bool RigidBody::IsSleeping() const
{
    return !proxy->isActive();
}

void RigidBody::Sleep()
{
    Stop();
    // Forced, because Bullet's plain setter can refuse to change the state.
    proxy->forceActivationState(ISLAND_SLEEPING);
}

void RigidBody::Wake()
{
    proxy->activate(true);
}

void RigidBody::OnEnabled()
{
    proxy->SetState(true, proxy->kinematic);
}

void RigidBody::OnDisabled()
{
    proxy->SetState(false, proxy->kinematic);
}

} // namespace Zolvan
