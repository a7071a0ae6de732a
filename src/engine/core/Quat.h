#pragma once

#include "engine/core/Vec3.h"

namespace Zolvan {

/// A rotation. `a * b` applies b first. Angles are in degrees.
struct Quat {
    float x = 0;
    float y = 0;
    float z = 0;
    float w = 1;

    static const Quat Identity;

    /// Applied about z, then x, then y. Positive x pitches down, positive y turns right.
    static Quat Euler(float x, float y, float z);
    static Quat Euler(Vec3 angles) { return Euler(angles.x, angles.y, angles.z); }
    static Quat FromYaw(float degrees) { return AngleAxis(degrees, Vec3::Up); }
    static Quat AngleAxis(float degrees, Vec3 axis);

    /// Turns +z to `forward`. The identity for a zero vector.
    static Quat LookRotation(Vec3 forward, Vec3 up = Vec3::Up);
    static Quat FromTo(Vec3 from, Vec3 to);

    /// Each angle in 0..360.
    Vec3 EulerAngles() const;
    float Yaw() const { return EulerAngles().y; }

    constexpr Quat Inverse() const { return {-x, -y, -z, w}; }

    /// The identity for a quaternion of no length.
    Quat Normalized() const;
    bool IsFinite() const { return std::isfinite(x + y + z + w); }

    constexpr Quat operator*(Quat o) const
    {
        return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y + y * o.w + z * o.x - x * o.z,
                w * o.z + z * o.w + x * o.y - y * o.x, w * o.w - x * o.x - y * o.y - z * o.z};
    }

    constexpr Vec3 operator*(Vec3 v) const
    {
        const Vec3 axis{x, y, z};
        const Vec3 twice = Cross(axis, v) * 2;
        return v + twice * w + Cross(axis, twice);
    }

    constexpr Quat& operator*=(Quat o) { return *this = *this * o; }
    constexpr bool operator==(const Quat&) const = default;
};

inline constexpr Quat Quat::Identity{};

constexpr float Dot(Quat a, Quat b)
{
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}

/// Degrees in 0..180.
float Angle(Quat a, Quat b);

/// Along the shorter arc; t is clamped to 0..1.
Quat Slerp(Quat from, Quat to, float t);
Quat RotateTowards(Quat current, Quat target, float maxDegrees);

} // namespace Zolvan
