/*
 * Converts bitmaps to and from image files held in memory, using the stb libraries. Bitmap rows
 * run from the bottom up and file rows from the top down, so both directions flip: TopDown does it
 * for Png and Jpeg, and a loader setting does it for Decode.
 */
#include "engine/render/PictureFile.h"

#include <stb_image.h>
#include <stb_image_write.h>

namespace Zolvan::PictureFile {
namespace {

constexpr int Channels = 3;
constexpr int JpegQuality = 88;

std::vector<uint8_t> TopDown(const Bitmap& bitmap)
{
    std::vector<uint8_t> bytes;
    bytes.reserve(size_t(bitmap.width) * bitmap.height * Channels);
    for (int y = bitmap.height - 1; y >= 0; --y) {
        for (int x = 0; x < bitmap.width; ++x) {
            const Color32 pixel = bitmap.At(x, y);
            bytes.insert(bytes.end(), {pixel.r, pixel.g, pixel.b});
        }
    }
    return bytes;
}

// The writer may deliver a file in several pieces, so each is added to the end of the string.
void Append(void* file, void* bytes, int count)
{
    static_cast<std::string*>(file)->append(static_cast<const char*>(bytes), count);
}

} // namespace

std::string Png(const Bitmap& bitmap)
{
    std::string file;
    // The temporary from TopDown lives until this call returns. A stride of 0 means rows without
    // padding.
    stbi_write_png_to_func(Append, &file, bitmap.width, bitmap.height, Channels,
                           TopDown(bitmap).data(), 0);
    return file;
}

std::string Jpeg(const Bitmap& bitmap)
{
    std::string file;
    stbi_write_jpg_to_func(Append, &file, bitmap.width, bitmap.height, Channels,
                           TopDown(bitmap).data(), JpegQuality);
    return file;
}

std::optional<Bitmap> Decode(std::string_view file)
{
    Bitmap bitmap;
    // This setting is global to stb_image and stays on after the call.
    stbi_set_flip_vertically_on_load(true);
    const std::unique_ptr<uint8_t, void (*)(void*)> pixels(
        stbi_load_from_memory(reinterpret_cast<const uint8_t*>(file.data()), int(file.size()),
                              &bitmap.width, &bitmap.height, nullptr, bitmap.channels),
        stbi_image_free);
    if (!pixels)
        return std::nullopt;
    // The offset of the row just past the last is the size of the whole picture in bytes.
    bitmap.bytes.assign(pixels.get(), pixels.get() + bitmap.Offset(0, bitmap.height));
    return bitmap;
}

} // namespace Zolvan::PictureFile
