/*
 * Encodes a bitmap as a PNG in memory, copying its rows from last to first because the file starts
 * with the top one.
 */
#include "engine/render/Png.h"

#include <stb_image_write.h>

namespace Zolvan::Png {

std::string Encode(const Bitmap& bitmap)
{
    constexpr int Channels = 3;
    std::vector<uint8_t> topDown;
    topDown.reserve(size_t(bitmap.width) * bitmap.height * Channels);
    for (int y = bitmap.height - 1; y >= 0; --y) {
        for (int x = 0; x < bitmap.width; ++x) {
            const Color32 pixel = bitmap.At(x, y);
            topDown.insert(topDown.end(), {pixel.r, pixel.g, pixel.b});
        }
    }

    std::string file;
    // It captures nothing, so it converts to the plain function pointer that stb takes; the string
    // comes in through `into`.
    const auto append = [](void* into, void* bytes, int count) {
        static_cast<std::string*>(into)->append(static_cast<const char*>(bytes), count);
    };
    stbi_write_png_to_func(append, &file, bitmap.width, bitmap.height, Channels, topDown.data(), 0);
    return file;
}

} // namespace Zolvan::Png
