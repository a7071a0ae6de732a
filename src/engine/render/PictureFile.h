#pragma once

#include "engine/render/Bitmap.h"

#include <string>

/// A file's bytes for an RGBA bitmap, whose alpha is left out.
namespace Zolvan::PictureFile {

std::string Png(const Bitmap& bitmap);
std::string Jpeg(const Bitmap& bitmap);

} // namespace Zolvan::PictureFile
