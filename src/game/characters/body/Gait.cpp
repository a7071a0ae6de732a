/*
 * Works out where a foot should be at a given moment of a walk or run, and which hip and knee
 * angles put it there. FootTarget splits the cycle into a planted part and a swinging part that
 * share position and pitch where they meet. RunBlend feeds stride, stance and foot lift, so one
 * speed has to serve a whole pose. Nothing is kept between calls.
 */
#include "game/characters/body/Gait.h"

#include "game/characters/body/HumanMeasures.h"

#include <algorithm>

namespace Zolvan::Gait {
namespace {

Foot Planted(float progress, float amount, float halfContact)
{
    // The pitch goes from -8 to 0 in the first fifth of the contact, then from 0 to 16 in its last
    // 22 percent.
    const float heelStrike = 8 * Math::Ease(5 * progress) - 8;
    const float toeOff = 16 * Math::Ease((progress - 0.78f) / 0.22f);
    const float z = amount * Math::Lerp(halfContact, -halfContact, progress);
    return {{0, -HumanMeasures::FootDepth, z}, heelStrike + toeOff};
}

/// A Hermite curve, which leaves and meets the ground at the ground's own speed.
Foot Swinging(float progress, float amount, float halfContact, float speed)
{
    const float eased = Math::Ease(progress);
    // This is the ground covered during the swing. Its factor below is 0 at both ends, so it
    // shapes the speed there without moving the end points.
    const float tangent = -StrideLength(speed) * (1 - Stance(speed));
    const float z = Math::Lerp(-halfContact, halfContact, eased) + tangent * (progress - eased);
    const float lift =
        Math::Square(std::sin(Math::Pi * progress)) * (0.085f + 0.155f * RunBlend(speed));
    // The pitch runs from 16 to -8, which are the values at the end and the start of Planted.
    return {{0, amount * lift - HumanMeasures::FootDepth, amount * z}, 16 - 24 * eased};
}

float AngleBetweenSides(float first, float second, float opposite)
{
    // The law of cosines. Rounding can push the result just past 1, where acos would give NaN,
    // hence the clamp.
    const float cosine =
        (first * first + second * second - opposite * opposite) / (2 * first * second);
    return Math::Degrees(std::acos(Math::Clamp(cosine, -1, 1)));
}

} // namespace

float RunBlend(float speed)
{
    return Math::Ease((speed - 2) / 2);
}

float StrideLength(float speed)
{
    return 1.22f + 1.28f * RunBlend(speed);
}

float Stance(float speed)
{
    return 0.57f - 0.26f * RunBlend(speed);
}

Foot FootTarget(float phase, float amount, float speed)
{
    phase = Math::Repeat(phase, 1);
    const float stance = Stance(speed);
    // At a walk this is 0.57 * 1.22 / 2, so the foot lands about 0.35 m ahead of the hip and
    // leaves as far behind it.
    const float halfContact = stance * StrideLength(speed) / 2;
    if (phase < stance)
        return Planted(phase / stance, amount, halfContact);
    return Swinging((phase - stance) / (1 - stance), amount, halfContact, speed);
}

float RequiredDrop(Vec3 foot)
{
    const float depthSquared = Math::Square(HumanMeasures::LegReach) - Math::Square(foot.z);
    // The floor of 0.01 keeps the root real when the foot is farther ahead or behind than the leg
    // is long.
    return std::max(0.0f, -foot.y - std::sqrt(std::max(0.01f, depthSquared)));
}

LegAngles SolveLeg(float z, float y, float upper, float lower)
{
    constexpr float Slack = 0.001f;
    // A target out of reach is pulled to just inside what the two bones can span, so that they
    // still form a triangle.
    const float reach =
        Math::Clamp(Vec2{z, y}.Length(), std::abs(upper - lower) + Slack, upper + lower - Slack);
    return {-Math::Degrees(std::atan2(z, -y)) - AngleBetweenSides(upper, reach, lower),
            180 - AngleBetweenSides(upper, lower, reach)};
}

} // namespace Zolvan::Gait
