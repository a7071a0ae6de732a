/*
 * Four floats with just enough arithmetic to add, subtract, scale and compare them; as an
 * aggregate it is filled with braces in the order x, y, z, w.
 */
#pragma once

#include "engine/core/Vec3.h"

namespace Zolvan {

struct Vec4 {
    float x = 0;
    float y = 0;
    float z = 0;
    float w = 0;

    constexpr Vec3 XYZ() const { return {x, y, z}; }

    constexpr float operator[](int i) const { return i == 0 ? x : (i == 1 ? y : (i == 2 ? z : w)); }
    // Nothing checks the index: whatever is not 0, 1 or 2 reaches w.
    constexpr float& operator[](int i) { return i == 0 ? x : (i == 1 ? y : (i == 2 ? z : w)); }
    constexpr Vec4 operator+(Vec4 o) const { return {x + o.x, y + o.y, z + o.z, w + o.w}; }
    constexpr Vec4 operator-(Vec4 o) const { return {x - o.x, y - o.y, z - o.z, w - o.w}; }
    constexpr Vec4 operator*(float s) const { return {x * s, y * s, z * s, w * s}; }
    constexpr bool operator==(const Vec4&) const = default;
};

} // namespace Zolvan
