#pragma once

#include "engine/physics/RigidBody.h"

#include <BulletCollision/CollisionShapes/btCompoundShape.h>
#include <BulletDynamics/Dynamics/btRigidBody.h>

#include <memory>
#include <optional>
#include <vector>

namespace Zolvan {

class ColliderProxy;
class Wheel;

/// A rigid body's state. Bullet knows it only while it is simulated; the colliders of a kinematic
/// body are plain obstacles. Bullet's transform is that of the centre of mass.
class BodyProxy final : public btRigidBody {
public:
    explicit BodyProxy(RigidBody& owner);
    ~BodyProxy() override;

    /// Null for the objects of colliders.
    static BodyProxy* Of(const btCollisionObject* object);

    bool Simulated() const { return enabled && !kinematic; }
    void SetState(bool isEnabled, bool isKinematic);
    void Attach(ColliderProxy& part);
    void Detach(ColliderProxy& part);
    void NoteReshaped() { reshaped = true; }

    /// The simulated placement of the object. Reading it takes in a move of the object.
    btTransform Placement();
    void Teleport(const btTransform& placement);
    void TurnTo(const btQuaternion& rotation);

    void BeforeStep(double seconds);
    void AfterStep();
    /// Shows the object at this share of the way through the last step.
    void Interpolate(double share);

    /// Notes a contact of this step; true when the last step did not have it.
    bool Touch(const btCollisionObject& other);
    LayerMask CollisionMask() const;

    RigidBody& owner;
    double mass = 1;
    std::optional<btVector3> chosenCenter;
    btVector3 center{0, 0, 0};
    bool enabled = false;
    bool kinematic = false;
    std::vector<ColliderProxy*> parts;
    std::vector<Wheel*> wheels;
    btVector3 velocityBeforeStep{0, 0, 0};

private:
    void FollowObject();
    void Reshape();
    void SetPlacement(const btTransform& placement);
    void StopAtThinWalls();
    void Show(const btTransform& placement);

    btCompoundShape compound{false};
    std::vector<std::shared_ptr<btCollisionShape>> partShapes;
    btTransform previous = btTransform::getIdentity(); ///< The placement before the last step.
    btTransform reached = btTransform::getIdentity();  ///< And after it.
    std::optional<Pose> shown;                         ///< Where this last left the object.
    std::vector<const btCollisionObject*> touching;    ///< Compared, never followed.
    std::vector<const btCollisionObject*> touched;
    bool reshaped = true;
    bool moving = false; ///< `previous` differs from the placement.
};

} // namespace Zolvan
