/*
 * Ties a rigid body to Bullet and keeps it in step with its scene object. Before a step it takes
 * in changed parts and a moved object, then applies forces, gravity, damping and tyres; afterwards
 * it stops jumps through walls and shows the new pose. `shown` is the pose last exchanged with the
 * object: a difference from it means that something else moved the object, and the body follows.
 */
#include "engine/physics/internal/BodyProxy.h"

#include "engine/physics/internal/BulletMath.h"
#include "engine/physics/internal/ColliderProxy.h"
#include "engine/physics/internal/PhysicsWorld.h"
#include "engine/physics/internal/WheelSolver.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>

namespace Zolvan {

namespace {

constexpr double SleepSpeed = 0.05; ///< m/s and rad/s.
constexpr double BodyFriction = 0.4;
/// How far in front of a wall the centre of a body is stopped that would have jumped it.
constexpr double WallStandOff = 0.03;

const btVector3 Zero(0, 0, 0);

} // namespace

BodyProxy::BodyProxy(RigidBody& owner) : btRigidBody(1, nullptr, nullptr), owner(owner)
{
    setCollisionShape(&compound);
    setSleepingThresholds(SleepSpeed, SleepSpeed);
    setFriction(BodyFriction);
}

BodyProxy::~BodyProxy()
{
    // The body must leave the world before its compound shape is destroyed.
    SetState(false, kinematic);
}

BodyProxy* BodyProxy::Of(const btCollisionObject* object)
{
    return static_cast<BodyProxy*>(const_cast<btRigidBody*>(upcast(object)));
}

void BodyProxy::SetState(bool isEnabled, bool isKinematic)
{
    const bool wasSimulated = Simulated();
    enabled = isEnabled;
    kinematic = isKinematic;
    if (Simulated() == wasSimulated)
        return;

    PhysicsWorld& world = PhysicsWorld::Get();
    if (Simulated()) {
        for (const auto& collider : owner.Object().GetAllInChildren<Collider>())
            collider->Proxy().NoteMoved();
        world.bodies.push_back(this);
        reshaped = true;
        activate(true);
        return;
    }

    // The list is emptied first, so nothing that the loop calls can change what it walks over.
    for (ColliderProxy* part : std::exchange(parts, {})) {
        part->body = nullptr;
        part->NoteMoved();
    }
    // A body that was enabled and disabled between two steps never got a handle.
    if (getBroadphaseHandle())
        world.bullet.removeRigidBody(this);
    std::erase(world.bodies, this);
    setLinearVelocity(Zero);
    setAngularVelocity(Zero);
    clearForces();
    touching.clear();
}

void BodyProxy::Attach(ColliderProxy& part)
{
    parts.push_back(&part);
    reshaped = true;
}

void BodyProxy::Detach(ColliderProxy& part)
{
    std::erase(parts, &part);
    reshaped = true;
}

void BodyProxy::FollowObject()
{
    const Pose pose = owner.Object().WorldPose();
    if (shown && shown->position == pose.position && shown->rotation == pose.rotation)
        return;
    shown = pose;
    previous = reached = ToBullet(pose.position, pose.rotation);
    SetPlacement(reached);
    activate(true);
}

btTransform BodyProxy::Placement()
{
    FollowObject();
    btTransform placement = getWorldTransform();
    // From the centre of mass back to the object: with `center` (0, 1, 0) and Bullet at y = 5,
    // unrotated, the object is at y = 4.
    placement.setOrigin(placement * -center);
    return placement;
}

void BodyProxy::Teleport(const btTransform& placement)
{
    SetPlacement(placement);
    previous = reached = placement;
    Show(placement);
    activate(true);
}

void BodyProxy::TurnTo(const btQuaternion& rotation)
{
    btTransform placement = Placement();
    placement.setRotation(rotation);
    if (!Simulated())
        return Teleport(placement);
    // Leaves `previous` alone, unlike `Teleport`, so interpolation still turns from the old
    // rotation to this one.
    SetPlacement(placement);
    activate(true);
}

void BodyProxy::SetPlacement(const btTransform& placement)
{
    setCenterOfMassTransform(btTransform(placement.getBasis(), placement * center));
}

void BodyProxy::Reshape()
{
    btDiscreteDynamicsWorld& world = PhysicsWorld::Get().bullet;
    // Mass and shape must not change while the body is in Bullet's world.
    if (getBroadphaseHandle())
        world.removeRigidBody(this);

    // Read with the old centre and set again with the new one below, so that the object does not
    // shift.
    const btTransform placement = Placement();
    btVector3 middle = Zero;
    for (const ColliderProxy* part : parts)
        middle += part->placementInBody->getOrigin() / double(parts.size());
    center = chosenCenter.value_or(middle);

    while (compound.getNumChildShapes() > 0)
        compound.removeChildShapeByIndex(0);
    // Removing children does not shrink the compound's bounds, and adding some only widens them.
    compound.recalculateLocalAabb();
    partShapes.clear();
    for (const ColliderProxy* part : parts) {
        btTransform child = *part->placementInBody;
        child.getOrigin() -= center;
        compound.addChildShape(child, partShapes.emplace_back(part->shape).get());
    }

    btVector3 inertia(mass, mass, mass);
    if (!parts.empty())
        compound.calculateLocalInertia(mass, inertia);
    setMassProps(mass, inertia);
    SetPlacement(placement);
    world.addRigidBody(this, PhysicsWorld::Moving, PhysicsWorld::Moving | PhysicsWorld::Obstacle);
}

// Gravity and forces are applied here and not by Bullet, so that the tyres can answer them within
// the same step: that is why a braked car does not creep.
void BodyProxy::BeforeStep(double seconds)
{
    if (std::exchange(reshaped, false))
        Reshape();
    FollowObject();
    previous = reached;
    if (WheelSolver::AnyDriven(*this))
        activate(true);

    if (isActive()) {
        // Uses up the forces added since the last step. They are cleared below so that Bullet does
        // not apply them again, and so that a sleeping body does not save them up.
        integrateVelocities(seconds);
        if (owner.useGravity)
            setLinearVelocity(getLinearVelocity() + btVector3(0, Physics::Gravity * seconds, 0));
        // Dividing cannot reverse the spin, however strong the damping: 0.05 over 0.02 s divides
        // by 1.001.
        setAngularVelocity(getAngularVelocity() / (1 + owner.angularDamping * seconds));
        WheelSolver(*this, seconds).Solve();
        // `touched` now holds the contacts of the last active step, against which `Touch` tells a
        // new one.
        std::swap(touched, touching);
        touching.clear();
    }
    clearForces();
    velocityBeforeStep = getLinearVelocity();
}

void BodyProxy::AfterStep()
{
    if (owner.continuousCollision && isActive())
        StopAtThinWalls();
    // `moving` still holds the last step's state, so a body that has just fallen asleep is shown
    // once more in its final pose; `Interpolate` then leaves it alone.
    if (isActive() || moving) {
        reached = Placement();
        Show(reached);
    }
    moving = isActive();
}

void BodyProxy::StopAtThinWalls()
{
    const btVector3 start = previous * center;
    const btVector3 move = getCenterOfMassPosition() - start;
    if (move.length() < WallStandOff)
        return;
    const auto hit = PhysicsWorld::Get().CastRayFor(*this, start, move.normalized(), move.length());
    if (!hit)
        return;

    const Separation& wall = hit->hit.contact;
    setCenterOfMassTransform(
        btTransform(getWorldTransform().getBasis(), wall.point + wall.normal * WallStandOff));
    // Takes away only the speed into the wall: (-10, 2, 0) against normal (1, 0, 0) becomes (0, 2,
    // 0), while a speed away from it stays.
    setLinearVelocity(getLinearVelocity() -
                      wall.normal * std::min(getLinearVelocity().dot(wall.normal), 0.0));
}

void BodyProxy::Interpolate(double share)
{
    if (!owner.interpolate || !moving)
        return;
    const btTransform placement = Placement();
    Show(btTransform(previous.getRotation().slerp(placement.getRotation(), share),
                     previous.getOrigin().lerp(placement.getOrigin(), share)));
}

void BodyProxy::Show(const btTransform& placement)
{
    SceneObject& object = owner.Object();
    object.SetPose({FromBullet(placement.getOrigin()), FromBullet(placement.getRotation())});
    // Read back after any rounding, so that the exact comparison in `FollowObject` does not take
    // this write for a teleport.
    shown = object.WorldPose();
}

bool BodyProxy::Touch(const btCollisionObject& other)
{
    // Several contacts with one object in a step count once.
    if (std::ranges::find(touching, &other) != touching.end())
        return false;
    touching.push_back(&other);
    return std::ranges::find(touched, &other) == touched.end();
}

LayerMask BodyProxy::CollisionMask() const
{
    return PhysicsWorld::Get().layerMatrix[owner.Object().Layer()] & ~owner.excludedLayers;
}

} // namespace Zolvan
