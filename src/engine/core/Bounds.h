/*
 * A box kept as its lowest and highest corner, which can be grown from Empty by Include and tested
 * against points and other boxes.
 */
#pragma once

#include "engine/core/Vec3.h"

namespace Zolvan {

struct Mat4;

/// A box along the axes.
struct Bounds {
    Vec3 min;
    Vec3 max;

    static constexpr Bounds Around(Vec3 center, Vec3 size)
    {
        return {center - size / 2, center + size / 2};
    }

    /// Holds nothing until something is included.
    static constexpr Bounds Empty()
    {
        // The corners are inside out, so the first Include replaces both.
        return {Vec3::One * Math::Infinity, Vec3::One * -Math::Infinity};
    }

    // One axis is enough, since Empty inverts all three. A box of a single point is not empty.
    constexpr bool IsEmpty() const { return min.x > max.x; }
    // NaN for an empty box.
    constexpr Vec3 Center() const { return (min + max) / 2; }
    constexpr Vec3 Size() const { return max - min; }
    constexpr Vec3 HalfSize() const { return Size() / 2; }

    // A point inside is its own closest point, which gives Contains its test and DistanceSquaredTo
    // its 0.
    constexpr Vec3 ClosestPoint(Vec3 p) const { return Min(Max(p, min), max); }
    constexpr bool Contains(Vec3 p) const { return ClosestPoint(p) == p; }
    constexpr float DistanceSquaredTo(Vec3 p) const { return DistanceSquared(ClosestPoint(p), p); }

    constexpr bool Overlaps(const Bounds& o) const
    {
        // Boxes that only touch count as overlapping.
        return min.x <= o.max.x && max.x >= o.min.x && min.y <= o.max.y && max.y >= o.min.y &&
               min.z <= o.max.z && max.z >= o.min.z;
    }

    constexpr void Include(Vec3 p) { *this = {Min(min, p), Max(max, p)}; }
    constexpr void Include(const Bounds& o) { *this = {Min(min, o.min), Max(max, o.max)}; }
    constexpr Bounds Grown(float margin) const
    {
        // The margin goes on both sides, so a margin of 1 adds 2 to each size.
        return {min - Vec3::One * margin, max + Vec3::One * margin};
    }

    /// The smallest such box around this one after the transform.
    Bounds Transformed(const Mat4& matrix) const;

    constexpr bool operator==(const Bounds&) const = default;
};

} // namespace Zolvan
