/*
 * Does plain float arithmetic on pairs, passed and returned by value. The compound operators are
 * built on the binary ones, so the two forms cannot drift apart. Products and quotients of two
 * vectors work component by component; Dot and Cross give the scalar products.
 */
#pragma once

#include "engine/core/Math.h"

namespace Zolvan {

struct Vec2 {
    float x = 0;
    float y = 0;

    constexpr Vec2() = default;
    /// Takes any mix of number types, so that `{column * 40, -12.5}` is a vector.
    template <class X, class Y>
        requires(std::is_arithmetic_v<X> && std::is_arithmetic_v<Y>)
    constexpr Vec2(X x, Y y) : x(float(x)), y(float(y))
    {
    }

    // Only declared here, because Vec2 is still incomplete inside its own body; the constexpr
    // definitions follow the struct.
    static const Vec2 Zero, One;

    constexpr float LengthSquared() const { return x * x + y * y; }
    float Length() const { return std::sqrt(LengthSquared()); }
    bool IsFinite() const { return std::isfinite(x) && std::isfinite(y); }

    /// Zero for a vector too short to have a direction.
    Vec2 Normalized() const
    {
        const float length = Length();
        return length > 1e-5f ? *this / length : Vec2{};
    }

    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vec2 operator/(Vec2 o) const { return {x / o.x, y / o.y}; }
    constexpr Vec2 operator*(float s) const { return {x * s, y * s}; }
    constexpr Vec2 operator/(float s) const { return {x / s, y / s}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr Vec2& operator*=(float s) { return *this = *this * s; }
    constexpr Vec2& operator/=(float s) { return *this = *this / s; }
    constexpr bool operator==(const Vec2&) const = default;
};

inline constexpr Vec2 Vec2::Zero{0, 0};
inline constexpr Vec2 Vec2::One{1, 1};

constexpr Vec2 operator*(float s, Vec2 v)
{
    return v * s;
}
constexpr float Dot(Vec2 a, Vec2 b)
{
    return a.x * b.x + a.y * b.y;
}
// Positive when b lies counterclockwise from a with y up: Cross({1, 0}, {0, 1}) is 1.
constexpr float Cross(Vec2 a, Vec2 b)
{
    return a.x * b.y - a.y * b.x;
}
inline float Distance(Vec2 a, Vec2 b)
{
    return (a - b).Length();
}
constexpr Vec2 Lerp(Vec2 from, Vec2 to, float t)
{
    return from + (to - from) * Math::Clamp01(t);
}
constexpr Vec2 Min(Vec2 a, Vec2 b)
{
    return {a.x < b.x ? a.x : b.x, a.y < b.y ? a.y : b.y};
}
constexpr Vec2 Max(Vec2 a, Vec2 b)
{
    return {a.x > b.x ? a.x : b.x, a.y > b.y ? a.y : b.y};
}

// Comparing squares spares short vectors the root, and a zero vector never reaches the division.
// {3, 4} with limit 2.5 has 25 > 6.25 and is halved to {1.5, 2}.
inline Vec2 ClampLength(Vec2 v, float limit)
{
    return v.LengthSquared() > limit * limit ? v * (limit / v.Length()) : v;
}

// Returns target itself once it is within reach, so repeated steps land on it exactly: from 0 to
// 10 by 3 goes 3, 6, 9, 10.
inline Vec2 MoveTowards(Vec2 current, Vec2 target, float maxStep)
{
    return Distance(current, target) <= maxStep ? target
                                                : current + ClampLength(target - current, maxStep);
}

} // namespace Zolvan
