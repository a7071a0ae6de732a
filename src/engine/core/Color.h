#pragma once

#include "engine/core/Math.h"

namespace Zolvan {

/// sRGB channels in 0..1 (above 1 for light that glows) and straight alpha.
struct Color {
    float r = 0;
    float g = 0;
    float b = 0;
    float a = 1;

    static const Color White, Black, Clear;

    /// From 0xRRGGBB.
    static constexpr Color Hex(uint32_t rgb, float alpha = 1)
    {
        return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255,
                alpha};
    }

    static constexpr Color Grey(float level) { return {level, level, level}; }

    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }

    /// Lighter or darker, with alpha kept.
    constexpr Color Shaded(float factor) const { return {r * factor, g * factor, b * factor, a}; }

    /// Four bytes with red lowest, as textures and vertices store a colour.
    constexpr uint32_t Packed() const
    {
        const auto byte = [](float channel) {
            return uint32_t(Math::Clamp01(channel) * 255 + 0.5f);
        };
        return byte(r) | byte(g) << 8 | byte(b) << 16 | byte(a) << 24;
    }

    constexpr Color operator+(Color o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
    constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr Color operator*(float s) const { return {r * s, g * s, b * s, a * s}; }
    constexpr bool operator==(const Color&) const = default;
};

inline constexpr Color Color::White{1, 1, 1, 1};
inline constexpr Color Color::Black{0, 0, 0, 1};
inline constexpr Color Color::Clear{0, 0, 0, 0};

constexpr Color Lerp(Color from, Color to, float t)
{
    return {Math::Lerp(from.r, to.r, t), Math::Lerp(from.g, to.g, t), Math::Lerp(from.b, to.b, t),
            Math::Lerp(from.a, to.a, t)};
}

} // namespace Zolvan
