#pragma once

#include "engine/core/Vec2.h"

namespace Zolvan {

/// Left-handed: x right (east), y up, z forward (north).
struct Vec3 {
    float x = 0;
    float y = 0;
    float z = 0;

    constexpr Vec3() = default;
    /// Takes any mix of number types, so that `{side * 2, 0.5, 3}` is a vector.
    template <class X, class Y, class Z>
        requires(std::is_arithmetic_v<X> && std::is_arithmetic_v<Y> && std::is_arithmetic_v<Z>)
    constexpr Vec3(X x, Y y, Z z) : x(float(x)), y(float(y)), z(float(z))
    {
    }

    static const Vec3 Zero, One, Right, Left, Up, Down, Forward, Back;

    /// The point of a ground plan (x east, y north) at a height.
    static constexpr Vec3 FromXZ(Vec2 plan, float height = 0) { return {plan.x, height, plan.y}; }

    constexpr float LengthSquared() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(LengthSquared()); }
    bool IsFinite() const { return std::isfinite(x) && std::isfinite(y) && std::isfinite(z); }

    /// Zero for a vector too short to have a direction.
    Vec3 Normalized() const
    {
        const float length = Length();
        return length > 1e-5f ? *this / length : Vec3{};
    }

    constexpr Vec2 XY() const { return {x, y}; }
    constexpr Vec2 XZ() const { return {x, z}; }
    constexpr Vec3 Flat() const { return {x, 0, z}; }
    constexpr Vec3 WithY(float height) const { return {x, height, z}; }

    /// The heading in degrees, -180..180: 0 along +z, 90 along +x.
    float Yaw() const { return Math::Degrees(std::atan2(x, z)); }

    constexpr float operator[](int axis) const { return axis == 0 ? x : (axis == 1 ? y : z); }
    constexpr float& operator[](int axis) { return axis == 0 ? x : (axis == 1 ? y : z); }
    constexpr Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vec3 operator*(Vec3 o) const { return {x * o.x, y * o.y, z * o.z}; }
    constexpr Vec3 operator*(float s) const { return {x * s, y * s, z * s}; }
    constexpr Vec3 operator/(float s) const { return {x / s, y / s, z / s}; }
    constexpr Vec3 operator-() const { return {-x, -y, -z}; }
    constexpr Vec3& operator+=(Vec3 o) { return *this = *this + o; }
    constexpr Vec3& operator-=(Vec3 o) { return *this = *this - o; }
    constexpr Vec3& operator*=(float s) { return *this = *this * s; }
    constexpr Vec3& operator/=(float s) { return *this = *this / s; }
    constexpr bool operator==(const Vec3&) const = default;
};

inline constexpr Vec3 Vec3::Zero{0, 0, 0};
inline constexpr Vec3 Vec3::One{1, 1, 1};
inline constexpr Vec3 Vec3::Right{1, 0, 0};
inline constexpr Vec3 Vec3::Left{-1, 0, 0};
inline constexpr Vec3 Vec3::Up{0, 1, 0};
inline constexpr Vec3 Vec3::Down{0, -1, 0};
inline constexpr Vec3 Vec3::Forward{0, 0, 1};
inline constexpr Vec3 Vec3::Back{0, 0, -1};

constexpr Vec3 operator*(float s, Vec3 v)
{
    return v * s;
}
constexpr float Dot(Vec3 a, Vec3 b)
{
    return a.x * b.x + a.y * b.y + a.z * b.z;
}

/// Cross(Up, Forward) is Right.
constexpr Vec3 Cross(Vec3 a, Vec3 b)
{
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

inline float Distance(Vec3 a, Vec3 b)
{
    return (a - b).Length();
}
constexpr float DistanceSquared(Vec3 a, Vec3 b)
{
    return (a - b).LengthSquared();
}

/// The distance on the ground plan, heights aside.
inline float FlatDistance(Vec3 a, Vec3 b)
{
    return Distance(a.XZ(), b.XZ());
}

constexpr Vec3 LerpUnclamped(Vec3 from, Vec3 to, float t)
{
    return from + (to - from) * t;
}
constexpr Vec3 Lerp(Vec3 from, Vec3 to, float t)
{
    return LerpUnclamped(from, to, Math::Clamp01(t));
}

constexpr Vec3 Min(Vec3 a, Vec3 b)
{
    return {a.x < b.x ? a.x : b.x, a.y < b.y ? a.y : b.y, a.z < b.z ? a.z : b.z};
}

constexpr Vec3 Max(Vec3 a, Vec3 b)
{
    return {a.x > b.x ? a.x : b.x, a.y > b.y ? a.y : b.y, a.z > b.z ? a.z : b.z};
}

constexpr Vec3 Abs(Vec3 v)
{
    return Max(v, -v);
}

Vec3 ClampLength(Vec3 v, float limit);
Vec3 MoveTowards(Vec3 current, Vec3 target, float maxStep);
Vec3 SmoothDamp(Vec3 current, Vec3 target, Vec3& velocity, float smoothSeconds, float seconds);
Vec3 Project(Vec3 v, Vec3 onto);
Vec3 ProjectOnPlane(Vec3 v, Vec3 normal);
Vec3 ClosestOnSegment(Vec3 point, Vec3 from, Vec3 to);

/// Degrees in 0..180; 0 when either vector has no direction.
float Angle(Vec3 a, Vec3 b);

/// Degrees in -180..180. About Up, a turn to the right is positive.
float SignedAngle(Vec3 from, Vec3 to, Vec3 axis);

} // namespace Zolvan
