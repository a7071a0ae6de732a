#pragma once

#include "engine/core/Vec3.h"

#include <algorithm>

namespace Zolvan {

/// A level slice through a head or a trunk: between an ellipse and a rounded box.
struct Contour {
    float y = 0;
    float halfWidth = 0;
    float front = 0; ///< Values of z.
    float back = 0;
    float squareness = 2; ///< 2 is an ellipse.

    /// 0 degrees is the front, 90 the right side.
    Vec3 Around(float degrees) const
    {
        const auto squared = [this](float value) {
            return std::copysign(std::pow(std::abs(value), 2 / squareness), value);
        };
        const float angle = Math::Radians(degrees);
        return {halfWidth * squared(std::sin(angle)), y, Depth(squared(std::cos(angle)))};
    }

    Vec3 OnFront(float x) const
    {
        const float share = Math::Clamp(x / halfWidth, -1, 1);
        return {share * halfWidth, y,
                Depth(std::pow(1 - std::pow(std::abs(share), squareness), 1 / squareness))};
    }

    Contour Grown(float margin) const
    {
        return {y, halfWidth + margin, front + margin, back - margin, squareness};
    }

    Contour Scaled(float factor) const
    {
        return {y, halfWidth * factor, Depth(factor), Depth(-factor), squareness};
    }

    /// The z at -1, the back, to 1, the front.
    float Depth(float share) const { return (front + back + share * (front - back)) / 2; }
};

} // namespace Zolvan
