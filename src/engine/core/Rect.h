#pragma once

#include "engine/core/Vec2.h"

namespace Zolvan {

/// An upright rectangle: its lowest corner and its size.
struct Rect {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    static constexpr Rect Between(Vec2 min, Vec2 max)
    {
        return {min.x, min.y, max.x - min.x, max.y - min.y};
    }
    static constexpr Rect Around(Vec2 center, Vec2 size)
    {
        return Between(center - size / 2, center + size / 2);
    }

    constexpr Vec2 Min() const { return {x, y}; }
    constexpr Vec2 Max() const { return {x + width, y + height}; }
    constexpr Vec2 Size() const { return {width, height}; }
    constexpr Vec2 Center() const { return Min() + Size() / 2; }

    /// The lower edges belong to the rectangle, the upper ones do not.
    constexpr bool Contains(Vec2 p) const
    {
        return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height;
    }

    constexpr bool Overlaps(const Rect& o) const
    {
        return o.Max().x > x && o.x < Max().x && o.Max().y > y && o.y < Max().y;
    }

    constexpr Rect Grown(float margin) const
    {
        return Around(Center(), Size() + Vec2::One * (2 * margin));
    }
    constexpr Vec2 ClosestPoint(Vec2 p) const { return Zolvan::Min(Zolvan::Max(p, Min()), Max()); }

    /// Of no size where the two do not meet.
    constexpr Rect Intersection(const Rect& o) const
    {
        return Between(ClosestPoint(o.Min()), ClosestPoint(o.Max()));
    }

    constexpr bool operator==(const Rect&) const = default;
};

} // namespace Zolvan
