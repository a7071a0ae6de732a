/*
 * Supplies the advance and the picture of each character, caching both in `Font::State`. `Find`
 * makes the cache entry and decides whether the character is drawn as itself or as `Substitute`;
 * `Image` renders the picture on first use and `Pack` copies it into the atlas. Entries and atlas
 * space are never released, so a picture stays where it was put. Even the const queries may add
 * entries.
 */
#include "engine/ui/text/Font.h"

#include "engine/core/Text.h"
#include "engine/render/Texture.h"
#include "engine/ui/text/Typeface.h"

#include <algorithm>
#include <optional>
#include <unordered_map>

namespace Zolvan {
namespace {

/// Room for some 1,200 glyphs.
constexpr int AtlasWidth = 2048;
constexpr int AtlasHeight = 1024;
// Keeps texture filtering at a glyph's border from picking up its neighbour.
constexpr int GlyphGap = 1;
constexpr char32_t Substitute = U'?';

// The field spans `Spread` pixels to either side of the outline, expressed in ems. Text outlines
// are scaled by this constant, so it has to change together with the typeface.
static_assert(Font::FieldRange == 2.0f * Typeface::Spread / Typeface::PixelsPerEm);

/// Chat can hold thousands of different symbols. They get pictures only while the atlas is below
/// this row, which keeps the rest of it for the game's own characters in both weights.
constexpr int LastRowForRareCharacters = AtlasHeight / 2;

// ASCII and the letters from А to я are never rare; Ё lies outside that range and is therefore
// listed. A character such as é counts as rare.
bool IsRare(char32_t character)
{
    constexpr std::u32string_view Others = U"ЁёӘәӨөҮүҖҗҢңҺһ₽·•…«»—–−×→←↑↓›►▼○✓≠°№";
    return character > U'~' && (character < U'А' || character > U'я') &&
           Others.find(character) == Others.npos;
}

struct Glyph {
    char32_t drawnAs = Substitute;
    float advance = 0;
    std::optional<GlyphImage> image;
};

} // namespace

struct Font::State {
    std::string name;
    // Empty for a dynamic font, which admits whatever the typeface has.
    std::optional<std::u32string> fixedCharacters;
    std::unordered_map<uint64_t, Glyph> glyphs;
    std::shared_ptr<Texture> atlas;
    // The atlas fills in shelves from the bottom.
    int shelfX = 0;
    int shelfY = 0;
    int shelfHeight = 0;

    bool Admits(char32_t character) const
    {
        return !fixedCharacters || fixedCharacters->find(character) != std::u32string::npos;
    }

    Glyph& Find(char32_t character, bool bold)
    {
        // Both weights share one map: A, code 65, has key 130 when regular and 131 when bold.
        // References into the map survive later insertions, which `Image` relies on.
        const auto [entry, added] = glyphs.try_emplace(uint64_t(character) * 2 + bold);
        Glyph& glyph = entry->second;
        if (added) {
            if (Admits(character) && Typeface::Advance(character, bold))
                glyph.drawnAs = character;
            glyph.advance = Typeface::Advance(glyph.drawnAs, bold).value_or(0);
        }
        return glyph;
    }

    /// Blank when the atlas is full.
    GlyphImage Pack(const Typeface::GlyphField& field, Bitmap& pixels)
    {
        const Bitmap& source = field.bitmap;
        // A glyph 30 wide at column 2030 would end at 2060, past 2048, so it opens a new shelf
        // above the tallest glyph of the current one.
        if (shelfX + source.width > AtlasWidth) {
            shelfX = 0;
            shelfY += shelfHeight + GlyphGap;
            shelfHeight = 0;
        }
        if (source.width == 0 || shelfY + source.height > AtlasHeight)
            return {};

        // Copied row by row, as a row of the atlas is longer than a row of the glyph.
        for (int row = 0; row < source.height; ++row)
            std::copy_n(&source.bytes[source.Offset(0, row)], source.width,
                        &pixels.bytes[pixels.Offset(shelfX, shelfY + row)]);

        // Position and size relative to the pen are stored in ems, so one picture serves every
        // font size.
        const auto inEms = [](int x, int y) {
            return Vec2{float(x), float(y)} / float(Typeface::PixelsPerEm);
        };
        const auto inAtlas = [](int x, int y) {
            return Vec2{float(x) / AtlasWidth, float(y) / AtlasHeight};
        };
        const GlyphImage image{inEms(field.left, field.bottom),
                               inEms(field.left + source.width, field.bottom + source.height),
                               inAtlas(shelfX, shelfY),
                               inAtlas(shelfX + source.width, shelfY + source.height)};
        shelfX += source.width + GlyphGap;
        shelfHeight = std::max(shelfHeight, source.height);
        return image;
    }
};

const std::shared_ptr<Font>& Font::Default()
{
    static const auto font = std::make_shared<Font>("Default");
    return font;
}

Font::Font(std::string name) : state(std::make_unique<State>())
{
    state->name = std::move(name);
    state->atlas = Texture::FromRecipe(state->name + " atlas",
                                       [] { return Bitmap::Mask(AtlasWidth, AtlasHeight); },
                                       {TextureFilter::Trilinear, TextureWrap::Clamp});
}

Font::Font(std::string name, std::string_view characters) : Font(std::move(name))
{
    // Has to be set before the first `Find`, because cached entries are not checked against it
    // again.
    state->fixedCharacters = Text::Decode(characters);
}

Font::~Font() = default;

const std::string& Font::Name() const
{
    return state->name;
}

bool Font::IsDynamic() const
{
    return !state->fixedCharacters;
}

bool Font::HasCharacter(char32_t character) const
{
    // True for `Substitute` in any font, since it is what `Find` falls back to.
    return state->Find(character, false).drawnAs == character;
}

float Font::Advance(char32_t character, bool bold) const
{
    return state->Find(character, bold).advance;
}

const GlyphImage& Font::Image(char32_t character, bool bold)
{
    const char32_t drawnAs = state->Find(character, bold).drawnAs;
    Glyph& glyph = state->Find(drawnAs, bold);
    // Past row 512 a rare character without a picture borrows that of `Substitute`, while one
    // drawn earlier keeps its own. The recursion ends after one step, as `Substitute` is not rare.
    if (!glyph.image && state->shelfY > LastRowForRareCharacters && IsRare(drawnAs))
        return Image(Substitute, bold);
    if (!glyph.image)
        glyph.image = state->Pack(Typeface::Render(drawnAs, bold), state->atlas->Edit());
    return *glyph.image;
}

const std::shared_ptr<Texture>& Font::Atlas()
{
    return state->atlas;
}

} // namespace Zolvan
