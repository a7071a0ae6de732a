#pragma once

#include "engine/core/Color.h"

#include <algorithm>
#include <cstdint>

namespace Zolvan {

/// An sRGB colour in four bytes, as vertices and pixels store it.
struct Color32 {
    uint8_t r = 255;
    uint8_t g = 255;
    uint8_t b = 255;
    uint8_t a = 255;

    constexpr Color32() = default;
    constexpr Color32(uint8_t red, uint8_t green, uint8_t blue, uint8_t alpha = 255)
        : r(red), g(green), b(blue), a(alpha)
    {
    }
    /// Clamps each channel to 0..1.
    constexpr Color32(const Color& color)
        : r(ToByte(color.r)), g(ToByte(color.g)), b(ToByte(color.b)), a(ToByte(color.a))
    {
    }

    Color ToColor() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }
    bool operator==(const Color32&) const = default;

private:
    static constexpr uint8_t ToByte(float channel)
    {
        return static_cast<uint8_t>(std::min(1.0f, std::max(0.0f, channel)) * 255.0f + 0.5f);
    }
};

} // namespace Zolvan
