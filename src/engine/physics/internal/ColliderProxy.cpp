/*
 * Turns a collider into what physics works with: a Bullet shape, a placement, an entry in the
 * index and, for some, a part in a body's compound. Noted changes queue the proxy once with the
 * world. Refresh then places it, settles which body it belongs to, files it and updates or
 * dismisses its obstacle, in that order, because each step reads what the earlier ones left.
 * Queries get its geometry as convex pieces or single triangles, and triggers compare their
 * overlaps from call to call to raise events.
 */
#include "engine/physics/internal/ColliderProxy.h"

#include "engine/physics/RigidBody.h"
#include "engine/physics/internal/BodyProxy.h"
#include "engine/physics/internal/BulletMath.h"
#include "engine/physics/internal/CollisionMeshTree.h"
#include "engine/physics/internal/PhysicsWorld.h"
#include "engine/scene/SceneObject.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btCapsuleShape.h>
#include <BulletCollision/CollisionShapes/btScaledBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btSphereShape.h>

#include <algorithm>

namespace Zolvan {

namespace {

constexpr double SmallestScale = 1e-4;
/// A turning object's world scale wavers in its last digits.
constexpr double ScaleTolerance = 1e-4;

struct ShapeBuilder {
    btVector3 scale;

    std::shared_ptr<btCollisionShape> operator()(const BoxShape& box) const
    {
        btVector3 half = (ToBullet(box.size) * scale).absolute() / 2;
        // Bullet counts the margin as part of the half extents, so a flatter box would be left
        // with a negative core.
        half.setMax(btVector3(1, 1, 1) * BoxEdgeRadius);
        auto shape = std::make_shared<btBoxShape>(half);
        shape->setMargin(BoxEdgeRadius);
        return shape;
    }

    std::shared_ptr<btCollisionShape> operator()(const SphereShape& sphere) const
    {
        const btVector3 size = scale.absolute();
        return std::make_shared<btSphereShape>(sphere.radius * size[size.maxAxis()]);
    }

    std::shared_ptr<btCollisionShape> operator()(const CapsuleShape& capsule) const
    {
        const btVector3 size = scale.absolute();
        const double radius = capsule.radius * std::max(size.x(), size.z());
        // The height includes both caps, while Bullet wants the distance between their centres.
        // Height 2 with radius 0.5 gives 1; height 0.8 gives 0, which is a sphere.
        return std::make_shared<btCapsuleShape>(
            radius, std::max(capsule.height * size.y() - 2 * radius, 0.0));
    }

    std::shared_ptr<btCollisionShape> operator()(const MeshShape& surface) const
    {
        const btVector3 size = scale.absolute();
        // AppendPieces divides by this scale, so a mesh that is flattened to almost nothing gets
        // no shape at all.
        if (!surface.mesh || !surface.mesh->SearchTree() || size[size.minAxis()] < SmallestScale)
            return nullptr;
        return std::make_shared<btScaledBvhTriangleMeshShape>(
            surface.mesh->SearchTree()->shape.get(), scale);
    }
};

class TriangleCollector final : public btTriangleCallback {
public:
    TriangleCollector(const ColliderProxy& proxy, std::vector<ConvexPiece>& pieces)
        : proxy(proxy), pieces(pieces)
    {
    }

    // The corners come from the unscaled tree that the meshes share, so scale and placement are
    // applied here.
    void processTriangle(btVector3* corners, int, int) override
    {
        ConvexPiece piece;
        piece.collider = &proxy.collider;
        for (int index = 0; index < 3; ++index) {
            piece.triangle[index] =
                proxy.placement * (corners[index] * proxy.shape->getLocalScaling());
        }
        piece.low = piece.high = piece.triangle[0];
        for (const btVector3& corner : piece.triangle) {
            piece.low.setMin(corner);
            piece.high.setMax(corner);
        }
        pieces.push_back(piece);
    }

private:
    const ColliderProxy& proxy;
    std::vector<ConvexPiece>& pieces;
};

bool Holds(const std::vector<Ref<Collider>>& list, const Collider* collider)
{
    return std::find(list.begin(), list.end(), collider) != list.end();
}

} // namespace

ColliderProxy::ColliderProxy(Collider& collider) : collider(collider) {}

ColliderProxy::~ColliderProxy()
{
    Disable();
}

ColliderProxy* ColliderProxy::Of(const btCollisionObject* object)
{
    return static_cast<ColliderProxy*>(object->getUserPointer());
}

btCollisionObject& ColliderProxy::Obstacle()
{
    if (!obstacle) {
        obstacle = std::make_unique<btCollisionObject>();
        obstacle->setUserPointer(this);
        obstacle->setCollisionFlags(btCollisionObject::CF_STATIC_OBJECT);
        obstacle->forceActivationState(ISLAND_SLEEPING);
        obstacle->setFriction(1);
    }
    // Set on every call, since the shape may have been rebuilt and the collider moved since the
    // last one.
    obstacle->setCollisionShape(shape.get());
    obstacle->setWorldTransform(placement);
    return *obstacle;
}

void ColliderProxy::Enable()
{
    enabled = true;
    ListIfTrigger();
    NoteMoved();
}

void ColliderProxy::Disable()
{
    // Cleared first, so that ListIfTrigger takes the collider off the list of triggers and
    // NoteMoved no longer queues it.
    enabled = false;
    ListIfTrigger();
    // The queue holds plain pointers, and the destructor comes through here too, so none may stay
    // behind.
    if (std::exchange(queued, false))
        std::erase(PhysicsWorld::Get().changed, this);
    overlapping.clear();
    LeaveBody();
    LeaveWorld();
}

void ColliderProxy::NoteMoved()
{
    if (enabled && !std::exchange(queued, true))
        PhysicsWorld::Get().changed.push_back(this);
}

void ColliderProxy::NoteReshaped()
{
    reshaped = true;
    ListIfTrigger();
    NoteMoved();
}

void ColliderProxy::Refresh()
{
    queued = false;
    Place();
    // Without a shape there is nothing to file. Place has already left the body and the world when
    // it dropped the old one.
    if (!shape)
        return;

    // Has to come before the check of Solid, which depends on the body chosen here.
    JoinBody();
    PhysicsWorld& world = PhysicsWorld::Get();
    world.index.Place(*this);

    if (!Solid())
        world.DismissObstacle(*this);
    else if (IsInSimulation())
        world.bullet.updateSingleAabb(&Obstacle());
}

void ColliderProxy::Place()
{
    const SceneObject& object = collider.Object();
    const Vec3 worldScale = object.WorldScale();
    // Compared with the scale that the shape was built for, not with the last one seen, so slow
    // drift still adds up to a rebuild.
    if (std::exchange(reshaped, false) ||
        ToBullet(worldScale).distance(ToBullet(scale)) > ScaleTolerance) {
        // Both go before the shape is replaced. With the slot emptied, the next filing counts as a
        // first one and uses the still tree.
        LeaveBody();
        LeaveWorld();
        scale = worldScale;
        const ColliderShape description = collider.Shape();
        shape = std::visit(ShapeBuilder{ToBullet(scale)}, description);
        const auto* surface = std::get_if<MeshShape>(&description);
        mesh = surface ? surface->mesh : nullptr;
    }

    placement = ToBullet(object.Position(), object.Rotation());
    placement.setOrigin(placement * (ToBullet(collider.Center()) * ToBullet(scale)));
    layer = object.Layer();
}

void ColliderProxy::JoinBody()
{
    // Meshes and triggers never become part of a body, and a kinematic or disabled body takes no
    // parts either.
    const Ref<RigidBody> owner = mesh || collider.IsTrigger() ? nullptr : collider.AttachedBody();
    BodyProxy* wanted = owner && owner->Proxy().Simulated() ? &owner->Proxy() : nullptr;
    if (!wanted)
        return LeaveBody();

    const btTransform within =
        PlacementWithin(owner->Object(), collider.Object(), collider.Center());
    // Here `wanted` is not null, so being equal to `body` also means that `placementInBody` is
    // set. Small shifts of the origin are ignored, but any difference in rotation attaches the
    // part again.
    if (wanted == body && within.getBasis() == placementInBody->getBasis() &&
        within.getOrigin().distance(placementInBody->getOrigin()) < ScaleTolerance)
        return;

    LeaveBody();
    placementInBody = std::make_unique<btTransform>(within);
    body = wanted;
    body->Attach(*this);
}

void ColliderProxy::LeaveBody()
{
    if (body)
        std::exchange(body, nullptr)->Detach(*this);
}

void ColliderProxy::LeaveWorld()
{
    if (!slot.tree)
        return;
    PhysicsWorld& world = PhysicsWorld::Get();
    world.DismissObstacle(*this);
    world.index.Remove(*this);
}

void ColliderProxy::ListIfTrigger()
{
    const bool listed = enabled && collider.IsTrigger();
    // Acts only on a change, so the collider is in the list at most once however often this is
    // called.
    if (std::exchange(listedAsTrigger, listed) == listed)
        return;
    if (listed)
        PhysicsWorld::Get().triggers.push_back(&collider);
    else
        std::erase(PhysicsWorld::Get().triggers, &collider);
}

void ColliderProxy::AppendPieces(const SweptBox& region, std::vector<ConvexPiece>& pieces) const
{
    // Everything but a mesh is one convex piece, with the exact bounds from its slot. This needs a
    // shape and an up-to-date slot.
    if (!mesh) {
        ConvexPiece& piece = pieces.emplace_back();
        piece.collider = &collider;
        piece.shape = static_cast<const btConvexShape*>(shape.get());
        piece.placement = placement;
        piece.low = slot.bounds.Mins();
        piece.high = slot.bounds.Maxs();
        return;
    }

    const btVector3& meshScale = shape->getLocalScaling();
    const btVector3 from = placement.invXform(region.from) / meshScale;
    const btVector3 to = placement.invXform(region.to) / meshScale;
    // The region's box is turned into the mesh's axes and enlarged to enclose it there. A half
    // size of 1 on each axis, seen at 45 degrees about y, becomes about 1.41 in x and z, so
    // triangles just outside the region may be collected as well.
    const btVector3 half = region.halfSize * placement.getBasis().absolute() / meshScale.absolute();
    TriangleCollector collector(*this, pieces);
    btBvhTriangleMeshShape& tree = *mesh->SearchTree()->shape;
    // A cast needs a direction, which a region that stays in place does not have.
    if (from == to)
        tree.processAllTriangles(&collector, from - half, from + half);
    else
        tree.performConvexcast(&collector, from, to, -half, half);
}

Bounds ColliderProxy::WorldBounds()
{
    Place();
    // Place has used up the reshaped mark and may have left the body and the world. Queuing lets
    // Refresh put an enabled collider back.
    NoteMoved();
    btVector3 low = placement.getOrigin();
    btVector3 high = low;
    // Without a shape the bounds shrink to the point of the collider's centre.
    if (shape)
        shape->getAabb(placement, low, high);
    return {FromBullet(low), FromBullet(high)};
}

bool ColliderProxy::Ignores(const Collider& other) const
{
    return Holds(ignored, &other);
}

void ColliderProxy::SetIgnored(Collider& other, bool ignore)
{
    // Also drops entries whose collider is gone. Removing the other one first keeps it from being
    // listed twice.
    std::erase_if(ignored, [&](const auto& entry) { return !entry || entry.Get() == &other; });
    if (ignore)
        ignored.emplace_back(&other);
}

void ColliderProxy::ReportOverlaps()
{
    if (!listedAsTrigger || !shape || mesh)
        return;

    static std::vector<Ref<Collider>> present;
    PhysicsWorld& world = PhysicsWorld::Get();
    world.Overlap({static_cast<const btConvexShape&>(*shape), placement}, world.layerMatrix[layer],
                  Triggers::Include, present);
    std::erase_if(present, [&](const Ref<Collider>& other) {
        return other.Get() == &collider || other->Proxy().mesh || Ignores(*other);
    });
    // Only a shortcut: the same colliders in another order would get past it, but raise nothing
    // below.
    if (present == overlapping)
        return;

    // Listeners may disable or destroy anything, this trigger included.
    const std::vector<Ref<Collider>> before = std::exchange(overlapping, present);
    // Checked before each event, as is the other collider, because an earlier listener may have
    // destroyed either. If the list goes from A, B to B, C, A exits first and then C enters.
    const Ref<Collider> self(&collider);
    for (const Ref<Collider>& other : before) {
        if (self && other && !Holds(present, other.Get()))
            self->Exited.Raise(*other);
    }
    for (const Ref<Collider>& other : present) {
        if (self && other && !Holds(before, other.Get()))
            self->Entered.Raise(*other);
    }
}

} // namespace Zolvan
