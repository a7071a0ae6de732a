/*
 * Converts points between a pose's own space and the world.
 */
#pragma once

#include "engine/core/Quat.h"

namespace Zolvan {

/// A place and a facing.
struct Pose {
    Vec3 position;
    Quat rotation;

    constexpr Vec3 ToWorld(Vec3 local) const { return position + rotation * local; }
    // Undoes `ToWorld` in reverse order: first the offset, then the turn. `Inverse` only flips
    // signs, so the rotation must be of unit length.
    constexpr Vec3 ToLocal(Vec3 world) const { return rotation.Inverse() * (world - position); }
    constexpr Vec3 Forward() const { return rotation * Vec3::Forward; }
    constexpr Vec3 Right() const { return rotation * Vec3::Right; }
    bool IsFinite() const { return position.IsFinite() && rotation.IsFinite(); }

    constexpr bool operator==(const Pose&) const = default;
};

} // namespace Zolvan
