#pragma once

#include "engine/core/Quat.h"
#include "engine/core/Vec4.h"

namespace Zolvan {

/// A column-major matrix, laid out as OpenGL takes it. The identity by default.
struct Mat4 {
    Vec4 columns[4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};

    /// Scales, then rotates, then moves.
    static Mat4 Compose(Vec3 position, Quat rotation = {}, Vec3 scale = Vec3::One);

    /// Projections from a view space that looks along +z into OpenGL's clip space.
    static Mat4 Perspective(float verticalDegrees, float aspect, float nearClip, float farClip);
    static Mat4 Orthographic(Vec2 min, Vec2 max, float nearClip, float farClip);

    Mat4 Inverse() const;
    Mat4 Transposed() const;

    constexpr Vec3 Translation() const { return columns[3].XYZ(); }

    constexpr Vec3 TransformVector(Vec3 v) const
    {
        return columns[0].XYZ() * v.x + columns[1].XYZ() * v.y + columns[2].XYZ() * v.z;
    }

    /// Without the perspective divide.
    constexpr Vec3 TransformPoint(Vec3 p) const { return TransformVector(p) + Translation(); }

    const float* Data() const { return &columns[0].x; }

    constexpr Vec4 operator*(Vec4 v) const
    {
        return columns[0] * v.x + columns[1] * v.y + columns[2] * v.z + columns[3] * v.w;
    }

    constexpr Mat4 operator*(const Mat4& o) const
    {
        return {{*this * o.columns[0], *this * o.columns[1], *this * o.columns[2],
                 *this * o.columns[3]}};
    }

    constexpr bool operator==(const Mat4&) const = default;
};

} // namespace Zolvan
