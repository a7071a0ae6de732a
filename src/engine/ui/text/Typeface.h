#pragma once

#include "engine/render/Bitmap.h"

#include <optional>

/// The installed font files: Inter in two weights, with DejaVu Sans for what Inter lacks, or the
/// nearest to them. Main thread only, apart from `Load`.
namespace Zolvan::Typeface {

constexpr int PixelsPerEm = 40;
/// How far a distance field reaches to either side of the outline, in pixels.
constexpr int Spread = 6;

/// A glyph's distance field, with its bottom left corner's offset from the pen in pixels.
struct GlyphField {
    Bitmap bitmap;
    int left = 0;
    int bottom = 0;
};

/// Finds and opens the files, as the first use of one would. Throws, with one line that a player
/// can read, when none has Russian letters.
void Load();

/// In ems; nothing for a character that no file has.
std::optional<float> Advance(char32_t character, bool bold);
/// Empty for a blank or a missing character.
GlyphField Render(char32_t character, bool bold);

} // namespace Zolvan::Typeface
