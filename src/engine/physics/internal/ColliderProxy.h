#pragma once

#include "engine/physics/Collider.h"
#include "engine/physics/internal/ColliderIndex.h"
#include "engine/physics/internal/ConvexPiece.h"

#include <BulletCollision/CollisionDispatch/btCollisionObject.h>

#include <memory>
#include <vector>

namespace Zolvan {

class BodyProxy;

/// A collider's presence in the physics world. Changes are only noted as they happen, and taken in
/// by `Refresh` before the next query, or the next step in which a body is awake.
class ColliderProxy {
public:
    explicit ColliderProxy(Collider& collider);
    ~ColliderProxy();

    /// Null for the objects of rigid bodies.
    static ColliderProxy* Of(const btCollisionObject* object);

    void Enable();
    void Disable();
    void NoteMoved();
    void NoteReshaped();
    void Refresh();

    /// A body can run into it: it is no trigger, and no body's compound stands in for it.
    bool Solid() const { return !body && !collider.IsTrigger(); }

    /// What stands for it in the simulation, brought up to date. Most colliders never need one.
    btCollisionObject& Obstacle();
    bool IsInSimulation() const { return obstacle && obstacle->getBroadphaseHandle(); }

    void AppendPieces(const SweptBox& region, std::vector<ConvexPiece>& pieces) const;
    Bounds WorldBounds();
    bool Ignores(const Collider& other) const;
    void SetIgnored(Collider& other, bool ignore);

    /// Raises the trigger's events for the difference to the previous call.
    void ReportOverlaps();

    Collider& collider;
    int layer = 0;
    btTransform placement = btTransform::getIdentity();
    BodyProxy* body = nullptr;                    ///< The simulated body that it is part of.
    std::unique_ptr<btTransform> placementInBody; ///< Set along with `body`.
    /// Shared with the body's compound, which may be rebuilt later than this.
    std::shared_ptr<btCollisionShape> shape;
    ColliderIndex::Slot slot;
    int64_t lastNearBody = 0; ///< The number of a step.

private:
    void Place();
    void JoinBody();
    void LeaveBody();
    void LeaveWorld();
    void ListIfTrigger();

    std::unique_ptr<btCollisionObject> obstacle;
    std::shared_ptr<const CollisionMesh> mesh; ///< Keeps the triangles of `shape` alive.
    Vec3 scale;
    std::vector<Ref<Collider>> ignored;
    std::vector<Ref<Collider>> overlapping;
    bool enabled = false;
    bool reshaped = true;
    bool queued = false;
    bool listedAsTrigger = false;
};

} // namespace Zolvan
