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
/// by `Refresh` before the next query or step.
class ColliderProxy final : public btCollisionObject {
public:
    explicit ColliderProxy(Collider& collider);
    ~ColliderProxy() override;

    /// Null for the objects of rigid bodies.
    static ColliderProxy* Of(const btCollisionObject* object);

    void Enable();
    void Disable();
    void NoteMoved();
    void NoteReshaped();
    void Refresh();

    /// A body can run into it: it is no trigger, and no body's compound stands in for it.
    bool Solid() const { return !body && !collider.IsTrigger(); }

    void AppendPieces(const SweptBox& region, std::vector<ConvexPiece>& pieces) const;
    Bounds WorldBounds();
    bool Ignores(const Collider& other) const;
    void SetIgnored(Collider& other, bool ignore);

    /// Raises the trigger's events for the difference to the previous call.
    void ReportOverlaps();

    Collider& collider;
    int layer = 0;
    BodyProxy* body = nullptr; ///< The simulated body that it is part of.
    btTransform placementInBody = btTransform::getIdentity();
    /// Shared with the body's compound, which may be rebuilt later than this.
    std::shared_ptr<btCollisionShape> shape;
    ColliderIndex::Slot slot;
    int64_t lastNearBody = 0; ///< The number of a step.

private:
    void Place();
    void JoinBody();
    void LeaveBody();
    void LeaveWorld();

    std::shared_ptr<const CollisionMesh> mesh; ///< Keeps the triangles of `shape` alive.
    Vec3 scale;
    std::vector<Ref<Collider>> ignored;
    std::vector<Ref<Collider>> overlapping;
    bool enabled = false;
    bool reshaped = true;
    bool queued = false;
};

} // namespace Zolvan
