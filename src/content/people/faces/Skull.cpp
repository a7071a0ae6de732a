/*
 * Describes the head as horizontal slices read from one profile. Slice gives the outline at a
 * height, and Scalp pushes a point of that outline outward.
 */
#include "content/people/faces/Skull.h"

#include "content/people/sculpt/Curve.h"

namespace Zolvan::Skull {
namespace {

// Height, half width, front, back.
const Curve<3> Profile{{Chin, 0.001f, 0.056f, 0.054f},    {0.027f, 0.026f, 0.08f, 0.015f},
                       {0.045f, 0.051f, 0.091f, -0.022f}, {0.075f, 0.069f, 0.097f, -0.056f},
                       {0.11f, 0.079f, 0.098f, -0.084f},  {0.14f, 0.082f, 0.096f, -0.097f},
                       {Widest, 0.083f, 0.097f, -0.101f}};

} // namespace

Contour Slice(float y, float jaw)
{
    const auto [halfWidth, front, back] = Profile.At(y);
    // The jaw factor applies in full up to 0.04 and fades out by 0.125.
    const float width = halfWidth * Math::SmoothStep(jaw, 1, (y - 0.04f) / 0.085f);
    const float dome = Math::InverseLerp(Widest, Crown, y);
    // Above the widest height the slice shrinks along a dome: 0.91 of its size halfway up, 0 at
    // the crown.
    return Contour{y, width, front, back, 2.25f}.Scaled(
        std::pow(1 - std::pow(dome, 2.3f), 1 / 2.3f));
}

Vec3 Scalp(float degrees, float y, float lift, float jaw)
{
    const Vec3 point = Slice(y, jaw).Around(degrees);
    return point + (point - Vec3{0, Math::Clamp(y, 0.08f, Widest), 0}).Normalized() * lift;
}

} // namespace Zolvan::Skull
