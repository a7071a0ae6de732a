/*
 * Makes bitmaps whose buffer matches their size and channels.
 */
#include "engine/render/Bitmap.h"

namespace Zolvan {

Bitmap Bitmap::Filled(int width, int height, Color32 color)
{
    // Widening before the multiplication keeps a large picture's byte count from overflowing int.
    Bitmap bitmap{width, height, 4, std::vector<uint8_t>(size_t(width) * height * 4)};
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x)
            bitmap.Set(x, y, color);
    }
    return bitmap;
}

Bitmap Bitmap::Mask(int width, int height)
{
    return {width, height, 1, std::vector<uint8_t>(size_t(width) * height)};
}

} // namespace Zolvan
