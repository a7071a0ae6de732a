/*
 * Runs the Bullet world step by step and answers searches from the index of colliders. A step
 * refreshes changed colliders, lets bodies prepare, brings obstacles near awake bodies into
 * Bullet, simulates, gathers contacts and lets bodies finish. Collision and trigger events come
 * last, when the list of bodies is no longer being walked. Queries go through Search, which first
 * brings changed colliders up to date and then fills one shared buffer.
 */
#include "engine/physics/internal/PhysicsWorld.h"

#include "engine/physics/internal/BodyProxy.h"
#include "engine/physics/internal/BulletMath.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"

#include <algorithm>

namespace Zolvan {

namespace {

constexpr double SearchMargin = 0.001;
/// Metres beyond its own move within which a body may reach a collider in one step.
constexpr double ObstacleMargin = 0.5;
/// Steps that an obstacle stays in the simulation after the last body has left it.
constexpr int ObstacleLinger = 25;

/// Bullet's own pools take 7 MiB. What does not fit into these comes from the heap.
btDefaultCollisionConstructionInfo SmallPools()
{
    btDefaultCollisionConstructionInfo pools;
    pools.m_defaultMaxPersistentManifoldPoolSize = 64;
    pools.m_defaultMaxCollisionAlgorithmPoolSize = 128;
    return pools;
}

/// The collider that speaks for an object of the simulation.
Collider* ColliderOf(const btCollisionObject& object)
{
    if (const ColliderProxy* proxy = ColliderProxy::Of(&object))
        return &proxy->collider;
    const BodyProxy& body = *BodyProxy::Of(&object);
    return body.parts.empty() ? nullptr : &body.parts.front()->collider;
}

// An obstacle has no say of its own and accepts everything. A body refuses if its mask lacks the
// other's layer or if one of its parts ignores the other.
bool Accepts(const btCollisionObject& object, const Collider& other)
{
    const BodyProxy* body = BodyProxy::Of(&object);
    return !body || ((body->CollisionMask() & LayerBit(other.Proxy().layer)) &&
                     std::ranges::none_of(body->parts, [&](const ColliderProxy* part) {
                         return part->Ignores(other);
                     }));
}

} // namespace

CastHit PieceHit::ToCastHit() const
{
    return {Ref<Collider>(collider), FromBullet(hit.contact.point), FromBullet(hit.contact.normal),
            float(hit.travel)};
}

SweptBox RegionOf(const ConvexProbe& probe, const btVector3& move)
{
    btVector3 low;
    btVector3 high;
    probe.shape.getAabb(probe.placement, low, high);
    const btVector3 middle = (low + high) / 2;
    return {middle, middle + move, (high - low) / 2};
}

// Both sides have to agree, so one refusal keeps the pair apart. A body without parts has no
// collider to speak for it and meets nothing.
bool PhysicsWorld::Dispatcher::needsCollision(const btCollisionObject* first,
                                              const btCollisionObject* second)
{
    if (!btCollisionDispatcher::needsCollision(first, second))
        return false;
    const Collider* firstCollider = ColliderOf(*first);
    const Collider* secondCollider = ColliderOf(*second);
    return firstCollider && secondCollider && Accepts(*first, *secondCollider) &&
           Accepts(*second, *firstCollider);
}

PhysicsWorld::PhysicsWorld() : configuration(SmallPools())
{
    bullet.setGravity(btVector3(0, 0, 0)); // Bodies apply it themselves.
    // Bullet then skips inactive objects when it refreshes bounds.
    bullet.setForceUpdateAllAabbs(false);
    layerMatrix.fill(AllLayers);
    Scenes::StepRan().Subscribe(*this, &PhysicsWorld::Sync);
    FrameLoop::On(FramePhase::Physics).Subscribe(*this, [this] { Step(Clock::PhysicsStep); });
    FrameLoop::On(FramePhase::Update).Subscribe(*this, [this] {
        for (BodyProxy* body : bodies)
            body->Interpolate(Clock::PhysicsFraction());
    });
}

PhysicsWorld& PhysicsWorld::Get()
{
    // Never destroyed: objects that live until the program ends still have to leave it.
    static PhysicsWorld& world = *new PhysicsWorld;
    return world;
}

void PhysicsWorld::Sync()
{
    for (ColliderProxy* proxy : changed)
        proxy->Refresh();
    changed.clear();
}

// With everything asleep the simulation is skipped, but BeforeStep, AfterStep and the events still
// run, so watched triggers go on reporting.
void PhysicsWorld::Step(double seconds)
{
    const auto anyAwake = [this] { return std::ranges::any_of(bodies, &BodyProxy::isActive); };
    if (anyAwake())
        Sync();
    for (BodyProxy* body : bodies)
        body->BeforeStep(seconds);
    if (anyAwake()) {
        Sync(); // The first may have woken just now.
        ++steps;
        for (const BodyProxy* body : bodies)
            if (body->isActive())
                AdmitObstaclesNear(*body, seconds);
        DismissIdleObstacles();
        // Zero substeps make Bullet advance once by exactly `seconds` instead of slicing the time
        // itself.
        bullet.stepSimulation(seconds, 0);
        FindCollisions();
    }
    for (BodyProxy* body : bodies)
        body->AfterStep();
    RaiseEvents();
}

void PhysicsWorld::AdmitObstaclesNear(const BodyProxy& body, double seconds)
{
    if (body.parts.empty())
        return;
    btVector3 low;
    btVector3 high;
    body.getAabb(low, high);
    const btVector3 middle = (low + high) / 2;
    const btVector3 reach = (high - low) / 2 + btVector3(1, 1, 1) * ObstacleMargin;
    // A 1 m cube at 10 m/s and a step of 0.02 s is searched for along 0.2 m, with a half size of 1
    // m.
    const SweptBox path{middle, middle + body.getLinearVelocity() * seconds, reach};
    for (ColliderProxy* proxy : index.Find(path, body.CollisionMask())) {
        if (!proxy->Solid())
            continue;
        // Stamped before the check below, so that an obstacle already admitted is kept from being
        // dismissed.
        proxy->lastNearBody = steps;
        if (proxy->IsInSimulation())
            continue;
        // In group Obstacle with mask Moving, obstacles are not paired with one another.
        bullet.addCollisionObject(&proxy->Obstacle(), Obstacle, Moving);
        obstacles.push_back(proxy);
    }
}

void PhysicsWorld::DismissIdleObstacles()
{
    // Backwards, because dismissing erases from this list. Last stamped at step 100, an obstacle
    // stays through step 125 and goes at 126.
    for (size_t i = obstacles.size(); i-- > 0;)
        if (steps - obstacles[i]->lastNearBody > ObstacleLinger)
            DismissObstacle(*obstacles[i]);
}

void PhysicsWorld::DismissObstacle(ColliderProxy& proxy)
{
    if (!proxy.IsInSimulation())
        return;
    // The qualified call bypasses the dynamics world's override, which first looks for a rigid
    // body.
    bullet.btCollisionWorld::removeCollisionObject(&proxy.Obstacle());
    std::erase(obstacles, &proxy);
}

void PhysicsWorld::FindCollisions()
{
    for (int index = 0; index < dispatcher.getNumManifolds(); ++index) {
        const btPersistentManifold& manifold = *dispatcher.getManifoldByIndexInternal(index);
        // Bullet's normal points from the second object to the first, so the sign turns it towards
        // whichever body is being told.
        NoteContact(*manifold.getBody0(), *manifold.getBody1(), manifold, 1);
        NoteContact(*manifold.getBody1(), *manifold.getBody0(), manifold, -1);
    }
}

void PhysicsWorld::NoteContact(const btCollisionObject& object, const btCollisionObject& other,
                               const btPersistentManifold& manifold, double side)
{
    BodyProxy* body = BodyProxy::Of(&object);
    if (!body || !body->isActive())
        return;

    // Point and normal are weighted by impulse: impulses of 3 at x = 0 and 1 at x = 1 give a point
    // at x = 0.25.
    double impulse = 0;
    btVector3 point(0, 0, 0);
    btVector3 normal(0, 0, 0);
    for (int index = 0; index < manifold.getNumContacts(); ++index) {
        const btManifoldPoint& contact = manifold.getContactPoint(index);
        impulse += contact.getAppliedImpulse();
        point += contact.getPositionWorldOnB() * contact.getAppliedImpulse();
        normal += contact.m_normalWorldOnB * (side * contact.getAppliedImpulse());
    }
    // Contacts that are close but do not push carry no impulse. Testing that first spares Touch
    // from being asked about them and rules out a division by zero below.
    if (impulse <= 0 || !body->Touch(other))
        return;

    const BodyProxy* otherBody = BodyProxy::Of(&other);
    // The solver has already changed the velocities, so those from before the step tell how the
    // two met. An obstacle counts as still.
    const btVector3 otherVelocity = otherBody ? otherBody->velocityBeforeStep : btVector3(0, 0, 0);
    collisions.emplace_back(Ref<RigidBody>(&body->owner),
                            Collision{Ref<Collider>(ColliderOf(other)), FromBullet(point / impulse),
                                      FromBullet(normal.safeNormalize()),
                                      FromBullet(otherVelocity - body->velocityBeforeStep),
                                      float(impulse)});
}

void PhysicsWorld::RaiseEvents()
{
    // An earlier handler may have destroyed either one, so both references are tested right before
    // use.
    for (const auto& [body, collision] : collisions) {
        if (body && collision.other)
            body->Collided.Raise(collision);
    }
    collisions.clear();

    watchedTriggers.clear();
    // Gathered as references first, since handlers may add or destroy triggers meanwhile. Those
    // without listeners are left out.
    for (Collider* trigger : triggers) {
        if (!trigger->Entered.Empty() || !trigger->Exited.Empty())
            watchedTriggers.emplace_back(trigger);
    }
    for (const Ref<Collider>& trigger : watchedTriggers) {
        // A handler may have changed colliders since the previous trigger reported.
        Sync();
        if (trigger)
            trigger->Proxy().ReportOverlaps();
    }
}

// One buffer serves every query, so a caller must be done with the pieces before anything searches
// again, Overlap and CastRayFor included.
std::vector<ConvexPiece>& PhysicsWorld::Search(const SweptBox& region, LayerMask mask,
                                               Triggers withTriggers)
{
    Sync();
    pieces.clear();
    const btVector3 half = region.halfSize + btVector3(1, 1, 1) * SearchMargin;
    const SweptBox widened{region.from, region.to, half};
    for (const ColliderProxy* proxy : index.Find(widened, mask)) {
        if (withTriggers == Triggers::Include || !proxy->collider.IsTrigger())
            proxy->AppendPieces(widened, pieces);
    }
    return pieces;
}

void PhysicsWorld::Overlap(const ConvexProbe& probe, LayerMask mask, Triggers withTriggers,
                           std::vector<Ref<Collider>>& found)
{
    found.clear();
    for (const ConvexPiece& piece : Search(RegionOf(probe, {0, 0, 0}), mask, withTriggers)) {
        // As pieces come grouped by collider, comparing with the last one found is enough to list
        // a collider once.
        const bool known = !found.empty() && found.back().Get() == piece.collider;
        if (!known && probe.Overlaps(piece))
            found.emplace_back(piece.collider);
    }
}

std::optional<PieceHit> PhysicsWorld::CastRayFor(const BodyProxy& body, const btVector3& origin,
                                                 const btVector3& direction, double length)
{
    std::optional<PieceHit> first;
    const SweptBox ray{origin, origin + direction * length, {0, 0, 0}};
    for (const ConvexPiece& piece : Search(ray, body.CollisionMask(), Triggers::Ignore)) {
        if (piece.collider->Proxy().body == &body)
            continue;
        // Each hit shortens the ray for the rest: after one at 3 m, a piece at 5 m is out of
        // reach.
        if (const auto hit = CastRay(piece, origin, direction, first ? first->hit.travel : length))
            first = PieceHit{piece.collider, *hit};
    }
    return first;
}

} // namespace Zolvan
