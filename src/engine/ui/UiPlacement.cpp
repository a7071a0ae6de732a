/*
 * Converts between screen pixels and the local units of a rectangle that may be scaled or rotated,
 * using its `right` and `up` axes.
 */
#include "engine/ui/UiPlacement.h"

#include <algorithm>
#include <cmath>

namespace Zolvan {

Vec2 UiPlacement::ToLocal(Vec2 screenPoint) const
{
    const float area = Cross(right, up);
    if (area == 0)
        return {0, 0};
    const Vec2 offset = screenPoint - origin;
    // Solves offset = right * x + up * y by Cramer's rule: axes {2, 0} and {0, 2} with offset {6,
    // 4} give {12, 8} / 4 = {3, 2}.
    return Vec2{Cross(offset, up), Cross(right, offset)} / area;
}

float UiPlacement::PixelsPerUnit() const
{
    return std::max(right.Length(), up.Length());
}

Rect UiPlacement::ScreenBounds() const
{
    // A 100 by 40 rectangle turned a quarter becomes 40 wide and 100 high.
    const float width = std::abs(right.x * local.width) + std::abs(up.x * local.height);
    const float height = std::abs(right.y * local.width) + std::abs(up.y * local.height);
    return Rect::Around(ToScreen(local.Center()), {width, height});
}

bool UiPlacement::Contains(Vec2 screenPoint) const
{
    return PixelsPerUnit() > 0 && local.Contains(ToLocal(screenPoint));
}

} // namespace Zolvan
