/*
 * Enlists a wheel with the body above it while enabled, and works out where to show it.
 */
#include "engine/physics/Wheel.h"

#include "engine/physics/RigidBody.h"
#include "engine/physics/internal/BodyProxy.h"
#include "engine/scene/SceneObject.h"

namespace Zolvan {

Pose Wheel::WorldPose() const
{
    const Pose anchor = Object().WorldPose();
    // With `travel` 0.2 and `extension` 0.5 the hub hangs 0.1 below the anchor.
    return {anchor.position + anchor.rotation * Vec3{0, -extension * travel, 0},
            anchor.rotation * Quat::Euler(rolledDegrees, steerAngle, 0)};
}

void Wheel::OnEnabled()
{
    body = Object().GetInParents<RigidBody>();
    if (body)
        body->Proxy().wheels.push_back(this);
}

void Wheel::OnDisabled()
{
    if (body)
        std::erase(body->Proxy().wheels, this);
    ground.reset();
    rpm = 0;
}

} // namespace Zolvan
