#pragma once

#include "engine/physics/Collision.h"
#include "engine/physics/Physics.h"
#include "engine/physics/internal/ColliderProxy.h"
#include "engine/physics/internal/ConvexPiece.h"

#include <btBulletDynamicsCommon.h>

#include <array>
#include <optional>
#include <vector>

namespace Zolvan {

class BodyProxy;
class RigidBody;

/// A hit in full precision.
struct PieceHit {
    Collider* collider = nullptr;
    SweepHit hit;

    CastHit ToCastHit() const;
};

/// The one Bullet world, and the bookkeeping around it.
///
/// Bullet walks all its objects several times a step, so it is given only the simulated bodies and
/// the colliders near those that are awake. Queries use the index, which has every collider.
class PhysicsWorld final : public Tracked {
    /// Keeps apart what the layer matrix, exclusions and ignored pairs keep apart.
    struct Dispatcher final : btCollisionDispatcher {
        using btCollisionDispatcher::btCollisionDispatcher;
        bool needsCollision(const btCollisionObject* first,
                            const btCollisionObject* second) override;
    };

    btDefaultCollisionConfiguration configuration;
    Dispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;

public:
    /// What an object is to the simulation.
    enum Role { Obstacle = 1, Moving = 2 };

    static PhysicsWorld& Get();

    void Sync();
    void Step(double seconds);

    /// Takes the collider out of the simulation, if it is in it.
    void DismissObstacle(ColliderProxy& proxy);

    /// The pieces that may touch the region, grouped by collider. Valid until the next search.
    std::vector<ConvexPiece>& Search(const SweptBox& region, LayerMask mask, Triggers triggers);
    void Overlap(const ConvexProbe& probe, LayerMask mask, Triggers triggers,
                 std::vector<Ref<Collider>>& found);
    /// The first thing along a ray that the body collides with.
    std::optional<PieceHit> CastRayFor(const BodyProxy& body, const btVector3& origin,
                                       const btVector3& direction, double length);

    btDiscreteDynamicsWorld bullet{&dispatcher, &broadphase, &solver, &configuration};
    ColliderIndex index;
    std::array<LayerMask, LayerCount> layerMatrix{};
    std::vector<ColliderProxy*> changed;
    std::vector<Collider*> triggers;
    std::vector<BodyProxy*> bodies; ///< The simulated ones.

private:
    PhysicsWorld();

    void AdmitObstaclesNear(const BodyProxy& body, double seconds);
    void DismissIdleObstacles();
    void FindCollisions();
    void NoteContact(const btCollisionObject& object, const btCollisionObject& other,
                     const btPersistentManifold& manifold, double side);
    void RaiseEvents();

    int64_t steps = 0;
    std::vector<ColliderProxy*> obstacles;
    std::vector<ConvexPiece> pieces;
    std::vector<std::pair<Ref<RigidBody>, Collision>> collisions;
    std::vector<Ref<Collider>> watchedTriggers;
};

/// The box around a probe that moves by `move`.
SweptBox RegionOf(const ConvexProbe& probe, const btVector3& move);

} // namespace Zolvan
