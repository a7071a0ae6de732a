/*
 * Folds each local pose from an object up to an ancestor into one placement; the ancestor must be
 * on that parent chain, as only reaching it ends the loop.
 */
#include "engine/physics/internal/BulletMath.h"

#include "engine/scene/SceneObject.h"

namespace Zolvan {

btTransform PlacementWithin(const SceneObject& ancestor, const SceneObject& object, Vec3 point)
{
    btTransform placement(btMatrix3x3::getIdentity(), ToBullet(point));
    for (const SceneObject* link = &object; link != &ancestor; link = link->Parent().Get()) {
        // Only the origin is scaled, so the basis stays a rotation.
        placement.getOrigin() *= ToBullet(link->LocalScale());
        placement = ToBullet(link->LocalPosition(), link->LocalRotation()) * placement;
    }
    placement.getOrigin() *= ToBullet(ancestor.WorldScale());
    return placement;
}

} // namespace Zolvan
