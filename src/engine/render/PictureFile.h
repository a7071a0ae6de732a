#pragma once

#include "engine/render/Bitmap.h"

#include <optional>
#include <string>

/// A file's bytes for an RGBA bitmap, whose alpha is left out.
namespace Zolvan::PictureFile {

std::string Png(const Bitmap& bitmap);
std::string Jpeg(const Bitmap& bitmap);

/// The way back. Empty when the bytes are no picture.
std::optional<Bitmap> Decode(std::string_view file);

} // namespace Zolvan::PictureFile
