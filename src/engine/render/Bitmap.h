#pragma once

#include "engine/render/Color32.h"

#include <cstdint>
#include <vector>

namespace Zolvan {

/// Pixels in rows from the bottom, so that (0, 0) lies at uv (0, 0).
struct Bitmap {
    int width = 0;
    int height = 0;
    /// 4 for RGBA, or 1 for a mask or distance field.
    int channels = 4;
    std::vector<uint8_t> bytes;

    static Bitmap Filled(int width, int height, Color32 color);
    /// One channel, all zero.
    static Bitmap Mask(int width, int height);

    /// An RGBA bitmap of `paint(u, v)` at the middle of every pixel.
    template <typename Paint>
    static Bitmap Painted(int width, int height, Paint paint)
    {
        Bitmap bitmap = Filled(width, height, {});
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x)
                bitmap.Set(x, y, paint((x + 0.5f) / width, (y + 0.5f) / height));
        }
        return bitmap;
    }

    /// `At` and `Set` are for RGBA bitmaps.
    Color32 At(int x, int y) const
    {
        const uint8_t* pixel = &bytes[Offset(x, y)];
        return {pixel[0], pixel[1], pixel[2], pixel[3]};
    }

    void Set(int x, int y, Color32 color)
    {
        uint8_t* pixel = &bytes[Offset(x, y)];
        pixel[0] = color.r;
        pixel[1] = color.g;
        pixel[2] = color.b;
        pixel[3] = color.a;
    }

    size_t Offset(int x, int y) const { return (static_cast<size_t>(y) * width + x) * channels; }
};

} // namespace Zolvan
