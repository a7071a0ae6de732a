/*
 * Builds and takes apart rotations, with glm doing the axis-angle, matrix and slerp work.
 * Directions are normalised on entry, and those of no length end in the identity.
 */
#include "engine/core/Quat.h"

#include <glm/gtc/quaternion.hpp>

namespace Zolvan {
namespace {

glm::vec3 ToGlm(Vec3 v)
{
    return {v.x, v.y, v.z};
}

glm::quat ToGlm(Quat q)
{
    // glm's constructor takes w first, while `Quat` stores it last.
    return {q.w, q.x, q.y, q.z};
}

Quat FromGlm(glm::quat q)
{
    return {q.x, q.y, q.z, q.w};
}

float WholeTurnDegrees(double radians)
{
    const float degrees = float(Math::Repeat(glm::degrees(radians), 360));
    // An angle just below zero, such as -0.000001, wraps to 359.999999, which a float rounds to
    // 360. It becomes 0 instead.
    return degrees > 359.9999f ? 0 : degrees;
}

Vec3 AnyPerpendicular(Vec3 direction)
{
    // Near the vertical the cross product with `Up` would almost vanish, so `Right` takes its
    // place.
    return Cross(std::abs(direction.y) < 0.9f ? Vec3::Up : Vec3::Right, direction).Normalized();
}

} // namespace

Quat Quat::Euler(float x, float y, float z)
{
    const auto half = [](float degrees) {
        // A quaternion holds the cosine and sine of half the angle: a yaw of 90 gives y and w of
        // about 0.707.
        const float angle = Math::Radians(degrees) / 2;
        return Vec2{std::cos(angle), std::sin(angle)};
    };
    const Vec2 pitch = half(x);
    const Vec2 yaw = half(y);
    const Vec2 roll = half(z);
    return Quat{0, yaw.y, 0, yaw.x} * Quat{pitch.y, 0, 0, pitch.x} * Quat{0, 0, roll.y, roll.x};
}

Quat Quat::AngleAxis(float degrees, Vec3 axis)
{
    const Vec3 unit = axis.Normalized();
    return unit == Vec3::Zero ? Identity
                              : FromGlm(glm::angleAxis(Math::Radians(degrees), ToGlm(unit)));
}

Quat Quat::LookRotation(Vec3 forward, Vec3 up)
{
    forward = forward.Normalized();
    if (forward == Vec3::Zero)
        return Identity;
    // Zero when `up` is parallel to `forward` or has no length; then the shortest turn from +z is
    // used.
    const Vec3 right = Cross(up.Normalized(), forward).Normalized();
    if (right == Vec3::Zero)
        return FromTo(Vec3::Forward, forward);
    // The columns are where x, y and z end up. The second is computed anew, because `up` need not
    // be perpendicular to `forward`.
    return FromGlm(
        glm::quat_cast(glm::mat3(ToGlm(right), ToGlm(Cross(forward, right)), ToGlm(forward))));
}

Quat Quat::FromTo(Vec3 from, Vec3 to)
{
    from = from.Normalized();
    to = to.Normalized();
    const float cosine = Dot(from, to);
    // For opposite directions the cross product below gives no usable axis, so this makes a half
    // turn about some perpendicular.
    if (cosine < -0.999999f)
        return AngleAxis(180, Cross(from, AnyPerpendicular(from)));
    const Vec3 axis = Cross(from, to);
    // This is the half-angle quaternion before scaling. At 90 degrees the axis has length 1 and w
    // is 1, which normalise to 0.707 each.
    return Quat{axis.x, axis.y, axis.z, 1 + cosine}.Normalized();
}

Vec3 Quat::EulerAngles() const
{
    const glm::dmat3 m = glm::mat3_cast(glm::normalize(glm::dquat(w, x, y, z)));
    // The level part of the forward direction; it nears zero when looking straight up or down.
    const double level = std::hypot(m[2].x, m[2].z);
    const double pitch = std::atan2(-m[2].y, level);

    // Looking straight up or down, yaw and roll turn about one axis: all of it counts as yaw.
    const bool vertical = level < 1e-5;
    const double yaw = vertical ? std::atan2(-m[0].z, m[0].x) : std::atan2(m[2].x, m[2].z);
    const double roll = vertical ? 0 : std::atan2(m[0].y, m[1].y);
    return {WholeTurnDegrees(pitch), WholeTurnDegrees(yaw), WholeTurnDegrees(roll)};
}

Quat Quat::Normalized() const
{
    const float length = std::sqrt(Dot(*this, *this));
    return length > 1e-9f ? Quat{x / length, y / length, z / length, w / length} : Identity;
}

float Angle(Quat a, Quat b)
{
    const Quat turn = a.Inverse() * b;
    // q and -q are the same rotation, so the sign of w is dropped, which keeps the result within
    // 180.
    return Math::Degrees(2 * std::atan2(Vec3{turn.x, turn.y, turn.z}.Length(), std::abs(turn.w)));
}

Quat Slerp(Quat from, Quat to, float t)
{
    return FromGlm(glm::slerp(ToGlm(from), ToGlm(to), Math::Clamp01(t))).Normalized();
}

Quat RotateTowards(Quat current, Quat target, float maxDegrees)
{
    const float angle = Angle(current, target);
    // With 90 degrees to go and a limit of 30, t is 1/3. The test for 0 prevents a division by
    // zero when the limit is negative.
    return angle <= maxDegrees || angle == 0 ? target : Slerp(current, target, maxDegrees / angle);
}

} // namespace Zolvan
