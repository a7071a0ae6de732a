#pragma once

#include "engine/core/Color.h"

#include <cstdint>

namespace Zolvan {

/// An opaque colour from its web spelling: `Rgb(0xffcc00)`.
constexpr Color Rgb(uint32_t hex)
{
    return {static_cast<float>(hex >> 16 & 0xff) / 255, static_cast<float>(hex >> 8 & 0xff) / 255,
            static_cast<float>(hex & 0xff) / 255, 1};
}

constexpr Color Grey(float level)
{
    return {level, level, level, 1};
}

/// Darker below 1, lighter above. Alpha is kept.
constexpr Color Shade(Color color, float factor)
{
    return {color.r * factor, color.g * factor, color.b * factor, color.a};
}

constexpr Color Mix(Color from, Color to, float share)
{
    return {from.r + (to.r - from.r) * share, from.g + (to.g - from.g) * share,
            from.b + (to.b - from.b) * share, from.a + (to.a - from.a) * share};
}

} // namespace Zolvan
