#pragma once

#include <cmath>
#include <cstdint>
#include <limits>
#include <type_traits>

/// Scalar helpers. Angles are in degrees unless a name says otherwise.
namespace Zolvan::Math {

constexpr float Pi = 3.14159265358979323846f;
constexpr float Tau = 2 * Pi;
constexpr float Infinity = std::numeric_limits<float>::infinity();

constexpr float Radians(float degrees)
{
    return degrees * (Pi / 180);
}
constexpr float Degrees(float radians)
{
    return radians * (180 / Pi);
}

/// The bounds take the type of the value, so `Clamp(speed, 0, 4)` needs no suffixes.
template <class T>
constexpr T Clamp(T value, std::type_identity_t<T> low, std::type_identity_t<T> high)
{
    return value < low ? low : (value > high ? high : value);
}

constexpr float Clamp01(float value)
{
    return Clamp(value, 0, 1);
}
constexpr float Square(float value)
{
    return value * value;
}

/// 1 for zero and above, else -1.
constexpr float Sign(float value)
{
    return value >= 0 ? 1.0f : -1.0f;
}

constexpr float LerpUnclamped(float from, float to, float t)
{
    return from + (to - from) * t;
}
constexpr float Lerp(float from, float to, float t)
{
    return LerpUnclamped(from, to, Clamp01(t));
}

/// Where the value lies between the ends, in 0..1; 0 when the ends are equal.
constexpr float InverseLerp(float from, float to, float value)
{
    return from == to ? 0 : Clamp01((value - from) / (to - from));
}

/// Eases from one end to the other as t goes from 0 to 1.
constexpr float SmoothStep(float from, float to, float t)
{
    t = Clamp01(t);
    return LerpUnclamped(from, to, t * t * (3 - 2 * t));
}

/// Eases from 0 to 1 as t does.
constexpr float Ease(float t)
{
    return SmoothStep(0, 1, t);
}

/// The share of the remaining way that exponential smoothing at `rate` per second covers.
inline float Decay(float rate, float seconds)
{
    return 1 - std::exp(-rate * seconds);
}

float MoveTowards(float current, float target, float maxStep);

/// Follows the target like a critically damped spring; `velocity` carries over between calls.
float SmoothDamp(float current, float target, float& velocity, float smoothSeconds, float seconds);

/// The value wrapped into 0..length, for negative values too.
template <class T>
    requires std::is_floating_point_v<T>
T Repeat(T value, std::type_identity_t<T> length)
{
    return Clamp(value - std::floor(value / length) * length, 0, length);
}

/// The remainder in 0..count-1, for negative values too.
constexpr int Wrap(int64_t value, int count)
{
    return int((value % count + count) % count);
}

/// The shortest turn from one angle to another, in -180..180.
float DeltaAngle(float from, float to);
float LerpAngle(float from, float to, float t);

/// Conversions saturate at the ends of the integer's range, and NaN becomes 0.
int ToInt(double value);
int64_t ToInt64(double value);
inline int FloorToInt(double value)
{
    return ToInt(std::floor(value));
}
inline int CeilToInt(double value)
{
    return ToInt(std::ceil(value));
}

/// Halves go to the even neighbour.
inline float Round(float value)
{
    return std::nearbyint(value);
}
inline int RoundToInt(double value)
{
    return ToInt(std::nearbyint(value));
}

/// Smooth gradient noise in 0..1, with features about one unit apart.
float Noise(float x, float y);

} // namespace Zolvan::Math
