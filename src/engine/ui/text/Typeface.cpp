#include "engine/ui/text/Typeface.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H

#include <algorithm>
#include <array>
#include <stdexcept>
#include <vector>

namespace Zolvan::Typeface {
namespace {

struct FontFile {
    const char* path;
    bool bold;
};

/// In order of preference.
constexpr FontFile FontFiles[] = {
    {"/usr/share/fonts/opentype/inter/Inter-Medium.otf", false},
    {"/usr/share/fonts/opentype/inter/Inter-Bold.otf", true},
    {"/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", false},
    {"/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf", true},
};

/// Russian captions are long, so the letters are drawn a little narrower than designed.
constexpr float Condensing = 0.91f;
constexpr float FixedPointOne = 65536;

class Faces {
public:
    Faces()
    {
        if (FT_Init_FreeType(&library) != 0)
            throw std::runtime_error("FreeType could not start");
        FT_Property_Set(library, "bsdf", "spread", &Spread);
        for (const FontFile& file : FontFiles)
            Open(file);
        if (byWeight[0].empty() || byWeight[1].empty())
            throw std::runtime_error("No font is installed: the game needs fonts-inter");
    }

    ~Faces() { FT_Done_FreeType(library); }

    /// The slot holding the character's outline, or null. The next call overwrites it.
    FT_GlyphSlot Load(char32_t character, bool bold) const
    {
        for (FT_Face face : byWeight[bold]) {
            const FT_UInt index = FT_Get_Char_Index(face, character);
            if (index != 0 && FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING) == 0)
                return face->glyph;
        }
        return nullptr;
    }

private:
    void Open(const FontFile& file)
    {
        FT_Face face = nullptr;
        if (FT_New_Face(library, file.path, 0, &face) != 0)
            return;
        FT_Set_Pixel_Sizes(face, 0, PixelsPerEm);
        FT_Matrix narrow{FT_Fixed(Condensing * FixedPointOne), 0, 0, FT_Fixed(FixedPointOne)};
        FT_Set_Transform(face, &narrow, nullptr);
        byWeight[file.bold].push_back(face);
    }

    FT_Library library = nullptr;
    std::array<std::vector<FT_Face>, 2> byWeight;
};

const Faces& Installed()
{
    static const Faces faces;
    return faces;
}

} // namespace

std::optional<float> Advance(char32_t character, bool bold)
{
    const FT_GlyphSlot slot = Installed().Load(character, bold);
    if (!slot)
        return std::nullopt;
    return float(slot->linearHoriAdvance) / FixedPointOne * Condensing / PixelsPerEm;
}

GlyphField Render(char32_t character, bool bold)
{
    // A field made from the rendered bitmap is quicker than one made from the outline, and is not
    // upset by the overlapping contours of letters such as җ and ң.
    const FT_GlyphSlot slot = Installed().Load(character, bold);
    if (!slot || FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0 || slot->bitmap.width == 0 ||
        FT_Render_Glyph(slot, FT_RENDER_MODE_SDF) != 0)
        return {};

    const int width = int(slot->bitmap.width);
    const int height = int(slot->bitmap.rows);
    GlyphField field{Bitmap::Mask(width, height), slot->bitmap_left, slot->bitmap_top - height};
    for (int row = 0; row < height; ++row)
        std::copy_n(slot->bitmap.buffer + row * slot->bitmap.pitch, width,
                    &field.bitmap.bytes[field.bitmap.Offset(0, height - 1 - row)]);
    return field;
}

} // namespace Zolvan::Typeface
