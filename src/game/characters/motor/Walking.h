#pragma once

#include "engine/physics/WalkerContacts.h"
#include "engine/scene/SceneObject.h"

namespace Zolvan {

/// What every walking character shares.
namespace Walking {

/// Turns towards a level direction by at most so many degrees. No direction, no turn.
inline void TurnTowards(SceneObject& body, Vec3 direction, float degrees)
{
    if (direction.LengthSquared() > 0.0001f)
        body.SetRotation(RotateTowards(body.Rotation(), Quat::LookRotation(direction), degrees));
}

/// The vertical speed after a move: the floor ends a fall and the ceiling a rise.
inline float SpeedAfter(WalkerContacts contacts, float verticalSpeed, float groundStickSpeed)
{
    if (contacts.below && verticalSpeed < 0)
        return -groundStickSpeed;
    return contacts.above && verticalSpeed > 0 ? 0 : verticalSpeed;
}

} // namespace Walking

} // namespace Zolvan
