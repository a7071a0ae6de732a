#pragma once

#include "engine/core/Pose.h"

#include <LinearMath/btTransform.h>

namespace Zolvan {

class SceneObject;

// Handedness is a matter of how numbers are pictured: both sides use the same algebra, so the
// conversions only change precision.

inline btVector3 ToBullet(Vec3 value)
{
    return {value.x, value.y, value.z};
}

inline btQuaternion ToBullet(Quat value)
{
    return btQuaternion(value.x, value.y, value.z, value.w).normalized();
}

inline btTransform ToBullet(Vec3 position, Quat rotation)
{
    return btTransform(ToBullet(rotation), ToBullet(position));
}

inline Vec3 FromBullet(const btVector3& value)
{
    return {float(value.x()), float(value.y()), float(value.z())};
}

inline Quat FromBullet(const btQuaternion& value)
{
    return {float(value.x()), float(value.y()), float(value.z()), float(value.w())};
}

/// Where a point of `object` lies in the unscaled frame of its `ancestor` (or of itself). Built
/// from local poses, so it is as exact far from the origin as near it.
btTransform PlacementWithin(const SceneObject& ancestor, const SceneObject& object, Vec3 point);

} // namespace Zolvan
