#pragma once

#include "engine/core/Rect.h"

namespace Zolvan {

/// A rectangle as it ends up on the screen.
struct UiPlacement {
    Rect local;        ///< In its own units, around its pivot.
    Vec2 origin{0, 0}; ///< The pivot in screen pixels.
    Vec2 right{1, 0};  ///< One local unit along x, in screen pixels.
    Vec2 up{0, 1};

    Vec2 ToScreen(Vec2 point) const { return origin + right * point.x + up * point.y; }
    Vec2 ToLocal(Vec2 screenPoint) const;
    float PixelsPerUnit() const;
    /// The upright screen rectangle around the corners.
    Rect ScreenBounds() const;
    bool Contains(Vec2 screenPoint) const;

    bool operator==(const UiPlacement&) const = default;
};

} // namespace Zolvan
