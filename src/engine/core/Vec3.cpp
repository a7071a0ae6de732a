/*
 * Holds the longer vector operations, which handle zero-length input before they divide by a
 * length.
 */
#include "engine/core/Vec3.h"

namespace Zolvan {

Vec3 ClampLength(Vec3 v, float limit)
{
    return v.LengthSquared() > limit * limit ? v * (limit / v.Length()) : v;
}

Vec3 MoveTowards(Vec3 current, Vec3 target, float maxStep)
{
    const float distance = Distance(current, target);
    // The zero test matters for a negative maxStep, which would otherwise divide by zero when both
    // points coincide.
    if (distance <= maxStep || distance == 0)
        return target;
    return current + (target - current) * (maxStep / distance);
}

Vec3 SmoothDamp(Vec3 current, Vec3 target, Vec3& velocity, float smoothSeconds, float seconds)
{
    for (int axis = 0; axis < 3; ++axis)
        current[axis] =
            Math::SmoothDamp(current[axis], target[axis], velocity[axis], smoothSeconds, seconds);
    return current;
}

Vec3 Project(Vec3 v, Vec3 onto)
{
    const float lengthSquared = onto.LengthSquared();
    return lengthSquared > 1e-12f ? onto * (Dot(v, onto) / lengthSquared) : Vec3{};
}

Vec3 ProjectOnPlane(Vec3 v, Vec3 normal)
{
    return v - Project(v, normal);
}

Vec3 ClosestOnSegment(Vec3 point, Vec3 from, Vec3 to)
{
    const float lengthSquared = DistanceSquared(from, to);
    // Lerp clamps the fraction, so a point beyond either end yields that end.
    return lengthSquared > 0 ? Lerp(from, to, Dot(point - from, to - from) / lengthSquared) : from;
}

float Angle(Vec3 a, Vec3 b)
{
    if (a.LengthSquared() * b.LengthSquared() < 1e-30f)
        return 0;
    // Both atan2 arguments carry the same factor |a||b|, so neither vector needs normalizing, and
    // angles near 0 and 180 keep their precision.
    return Math::Degrees(std::atan2(Cross(a, b).Length(), Dot(a, b)));
}

float SignedAngle(Vec3 from, Vec3 to, Vec3 axis)
{
    return Angle(from, to) * Math::Sign(Dot(axis, Cross(from, to)));
}

} // namespace Zolvan
