#include "engine/ui/text/Typeface.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H

#include <algorithm>
#include <array>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

namespace Zolvan::Typeface {
namespace {

/// In order of preference. Where these families are missing fontconfig finds others, and those
/// seldom have the game's arrows and signs, so they are asked for by number.
constexpr const char* FontNames[] = {
    "Inter,DejaVu Sans,Noto Sans,Arial:lang=ru",
    "DejaVu Sans:charset=2190-2193 2212 2260", // ←↑→↓ − ≠
    "DejaVu Sans:charset=25ba 25bc 25cb 2713", // ► ▼ ○ ✓
};
constexpr const char* Weights[] = {":medium", ":bold"};

/// Russian captions are long, so the letters are drawn a little narrower than designed.
constexpr float Condensing = 0.91f;
constexpr float FixedPointOne = 65536;

template <auto Function>
struct Free {
    void operator()(auto* object) const { Function(object); }
};
using Pattern = std::unique_ptr<FcPattern, Free<FcPatternDestroy>>;

class Faces {
public:
    Faces()
    {
        if (FT_Init_FreeType(&library) != 0)
            throw std::runtime_error("FreeType could not start");
        FT_Property_Set(library, "bsdf", "spread", &Spread);
        const std::unique_ptr<FcConfig, Free<FcConfigDestroy>> fonts(FcInitLoadConfigAndFonts());
        for (const std::string name : FontNames)
            for (const bool bold : {false, true})
                Open(fonts.get(), name + Weights[bold], bold);
        if (!Load(U'Я', false) || !Load(U'Я', true))
            throw std::runtime_error(
                "No installed font has Russian letters: install one, such as Inter");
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
    void Open(FcConfig* fonts, const std::string& name, bool bold)
    {
        const Pattern wanted(FcNameParse(reinterpret_cast<const FcChar8*>(name.c_str())));
        FcConfigSubstitute(fonts, wanted.get(), FcMatchPattern);
        FcDefaultSubstitute(wanted.get());
        FcResult result{};
        const Pattern found(FcFontMatch(fonts, wanted.get(), &result));

        FcChar8* path = nullptr;
        int index = 0;
        FT_Face face = nullptr;
        if (!found || FcPatternGetString(found.get(), FC_FILE, 0, &path) != FcResultMatch ||
            FcPatternGetInteger(found.get(), FC_INDEX, 0, &index) != FcResultMatch ||
            FT_New_Face(library, reinterpret_cast<const char*>(path), index, &face) != 0)
            return;
        FT_Set_Pixel_Sizes(face, 0, PixelsPerEm);
        FT_Matrix narrow{FT_Fixed(Condensing * FixedPointOne), 0, 0, FT_Fixed(FixedPointOne)};
        FT_Set_Transform(face, &narrow, nullptr);
        byWeight[bold].push_back(face);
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

void Load()
{
    Installed();
}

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
