/*
 * Turns hue, saturation and value into a colour.
 */
#include "engine/core/Color.h"

namespace Zolvan {

Color Color::FromHsv(float hue, float saturation, float value)
{
    const auto channel = [&](float shift) {
        // At hue 0 red gives |0 - 3| - 1 = 2, clamped to 1, and green |4 - 3| - 1 = 0.
        const float pure = Math::Clamp01(std::abs(Math::Repeat(hue + shift, 1) * 6 - 3) - 1);
        return value * Math::Lerp(1, pure, saturation);
    };
    return {channel(0), channel(2.0f / 3), channel(1.0f / 3)};
}

} // namespace Zolvan
