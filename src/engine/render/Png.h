#pragma once

#include "engine/render/Bitmap.h"

#include <string>

namespace Zolvan::Png {

/// The file's bytes for an RGBA bitmap, whose alpha is left out.
std::string Encode(const Bitmap& bitmap);

} // namespace Zolvan::Png
