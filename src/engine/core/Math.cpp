/*
 * Provides smoothing, angle, conversion and noise helpers. Noise blends the slopes that
 * CornerSlope gives for the four corners of a cell, and the integer conversions share Saturate.
 */
#include "engine/core/Math.h"

#include "engine/core/Random.h"

#include <algorithm>

namespace Zolvan::Math {
namespace {

template <class Integer>
Integer Saturate(double value)
{
    using Limits = std::numeric_limits<Integer>;
    if (std::isnan(value))
        return 0;
    // The largest int64_t rounds up to 2^63 as a double, so equality must saturate too, since
    // casting 2^63 would be undefined.
    if (value >= double(Limits::max()))
        return Limits::max();
    return value <= double(Limits::min()) ? Limits::min() : Integer(value);
}

/// The slope that a lattice corner contributes at an offset from it.
float CornerSlope(int x, int y, Vec2 offset)
{
    constexpr float Diagonal = 0.70710678f;
    constexpr Vec2 Gradients[] = {{1, 0},
                                  {-1, 0},
                                  {0, 1},
                                  {0, -1},
                                  {Diagonal, Diagonal},
                                  {-Diagonal, Diagonal},
                                  {Diagonal, -Diagonal},
                                  {-Diagonal, -Diagonal}};
    // The seed depends on the corner alone, so neighbouring cells agree on it. Casting to uint32_t
    // first keeps a negative y from spilling sign bits into x.
    return Dot(Random(uint64_t(uint32_t(x)) << 32 | uint32_t(y)).Pick(Gradients), offset);
}

} // namespace

float MoveTowards(float current, float target, float maxStep)
{
    return std::abs(target - current) <= maxStep ? target
                                                 : current + Sign(target - current) * maxStep;
}

float SmoothDamp(float current, float target, float& velocity, float smoothSeconds, float seconds)
{
    // The lower bound avoids dividing by zero. The step solves the spring's motion exactly: from 0
    // to 10 at rest, with smoothSeconds 1 and seconds 0.5, the drift is -10 and the result about
    // 2.64.
    const float stiffness = 2 / std::max(smoothSeconds, 1e-4f);
    const float offset = current - target;
    const float drift = (velocity + stiffness * offset) * seconds;
    const float fade = std::exp(-stiffness * seconds);
    velocity = (velocity - stiffness * drift) * fade;
    return target + (offset + drift) * fade;
}

float DeltaAngle(float from, float to)
{
    // From 350 to 10 the difference of -340 wraps to 20. The other way round, 340 becomes -20.
    const float turn = Repeat(to - from, 360);
    return turn > 180 ? turn - 360 : turn;
}

float LerpAngle(float from, float to, float t)
{
    // The result is not wrapped: going from 350 to 10 ends at 370.
    return from + DeltaAngle(from, to) * Clamp01(t);
}

int ToInt(double value)
{
    return Saturate<int>(value);
}

int64_t ToInt64(double value)
{
    return Saturate<int64_t>(value);
}

float Noise(float x, float y)
{
    const int left = FloorToInt(x);
    const int bottom = FloorToInt(y);
    const Vec2 inCell{x - float(left), y - float(bottom)};
    const auto row = [&](int up) {
        return SmoothStep(CornerSlope(left, bottom + up, inCell - Vec2{0, up}),
                          CornerSlope(left + 1, bottom + up, inCell - Vec2{1, up}), inCell.x);
    };
    // Slopes vanish at the lattice corners, giving 0.5 there. At a cell's centre they reach at
    // most about 0.707, which the factor 0.7 maps to about 0.995.
    return Clamp01(0.5f + 0.7f * SmoothStep(row(0), row(1), inCell.y));
}

} // namespace Zolvan::Math
