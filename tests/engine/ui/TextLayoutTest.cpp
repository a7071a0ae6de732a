/*
 * Lays out short texts with a built-in font and checks line breaks, sizes, glyph positions and the
 * pictures behind the glyphs. The layout tests take box widths from measured text and not from
 * fixed numbers, so they hold for whichever font is installed. The font tests look at the atlas
 * itself, or at which picture a character is given.
 */
#include "engine/ui/text/TextLayout.h"

#include "engine/core/Text.h"
#include "engine/render/Texture.h"
#include "engine/ui/text/Font.h"

#include <gtest/gtest.h>

namespace Zolvan {
namespace {

class TextLayoutTest : public testing::Test {
protected:
    // Rebuilds the shared layout, so the glyphs of an earlier Build() are gone afterwards. The
    // empty box sets no limit to the line.
    float WidthOf(std::string_view text)
    {
        layout.Build(font, text, style, {});
        return layout.Size().x;
    }

    /// The laid-out text with "|" where a new line begins.
    std::string Lines(std::string_view text, Vec2 box)
    {
        layout.Build(font, text, style, Rect::Around({}, box));
        std::string lines;
        for (const PlacedGlyph& glyph : layout.Glyphs()) {
            // Y points up, so a pen lower than the one before means a new line. The first glyph
            // has none before it and is skipped.
            if (&glyph != layout.Glyphs().data() && glyph.pen.y < (&glyph - 1)->pen.y)
                lines += '|';
            Text::Append(lines, glyph.character);
        }
        return lines;
    }

    Font font{"Test"};
    TextStyle style{.fontSize = 20};
    TextLayout layout;
};

TEST_F(TextLayoutTest, WrapsAtBlanksAndCutsOnlyWordsThatCannotFit)
{
    // The box is just as wide as the two words; the blank after them may hang over its edge and
    // stays on the first line.
    EXPECT_EQ(Lines("один два три", {WidthOf("один два"), 100}), "один два |три");
    EXPECT_EQ(Lines("один два", {WidthOf("один два") - 1, 100}), "один |два");
    EXPECT_EQ(Lines("ооооо", {WidthOf("оо"), 100}), "оо|оо|о");
    // The box has room for "цена 1", yet the number goes down whole: its inner blank is no place
    // to break. The same holds for a minus and its digits.
    EXPECT_EQ(Lines("цена 1 500", {WidthOf("цена 1 50"), 100}), "цена |1 500");
    EXPECT_EQ(Lines("мороз -15", {WidthOf("мороз -1"), 100}), "мороз |-15");
    // A line takes at least one glyph, even in a box narrower than that, so the layout gets to the
    // end.
    EXPECT_EQ(Lines("ab", {1, 100}), "a|b");
    style.wrap = false;
    EXPECT_EQ(Lines("один два\nтри", {10, 100}), "один два|три");
}

TEST_F(TextLayoutTest, TruncationDropsLinesButStillMeasuresThem)
{
    style.truncate = true;
    // A height of 50 holds two lines of size 20, but the size reported covers all three.
    EXPECT_EQ(Lines("а\nб\nв", {100, 50}), "а|б");
    EXPECT_FLOAT_EQ(layout.Size().y, 3 * 20 * Font::LineHeight);
}

TEST_F(TextLayoutTest, AlignsToAllNinePointsOfTheBox)
{
    const Vec2 slack = Vec2{200, 100} - Vec2{WidthOf("Ж"), 20 * Font::LineHeight};
    for (int index = 0; index < 9; ++index) {
        style.alignment = TextAlignment(index);
        layout.Build(font, "Ж", style, {0, 0, 200, 100});
        const Vec2 pen = layout.Glyphs().at(0).pen;
        // The index runs by rows from the top left. Index 5 is column 2 and row 1: all of the
        // spare width to the left, half of the spare height above.
        EXPECT_NEAR(pen.x, slack.x * (index % 3) / 2, 1e-3) << index;
        EXPECT_NEAR(pen.y, 100 - 20 * Font::Ascent - slack.y * (index / 3) / 2, 1e-3) << index;
    }
}

TEST_F(TextLayoutTest, MarkupStylesGlyphsUnlessItIsOff)
{
    // An unknown tag and a lone "<" are no markup and stay in the text.
    const std::string text = "<b>a</b><color=#ff0000>b</color>c<x><";
    EXPECT_EQ(Lines(text, {}), "abc<x><");
    EXPECT_TRUE(layout.Glyphs()[0].bold);
    EXPECT_EQ(layout.Glyphs()[1].color, (Color{1, 0, 0}));
    EXPECT_FALSE(layout.Glyphs()[2].bold || layout.Glyphs()[2].color);
    style.markup = false;
    EXPECT_EQ(Lines(text, {}), text);
}

TEST_F(TextLayoutTest, EveryLetterOfTheGameHasAPictureWithAnInside)
{
    for (const char32_t character : Text::Decode("ЁёЖяӘәӨөҮүҖҗҢңҺһ₽·•…«»—–−×→←↑↓›►▼○✓≠°№%")) {
        ASSERT_TRUE(font.HasCharacter(character)) << uint32_t(character);
        const GlyphImage& image = font.Image(character, false);
        const Bitmap& atlas = font.Atlas()->Pixels();
        const Vec2 size{atlas.width, atlas.height};
        uint8_t deepest = 0;
        // The picture's corners are fractions of the atlas and are scaled to pixels here. A blank
        // picture, or one with nothing but faint edges, stays at or below 128.
        for (int y = int(image.uvMin.y * size.y); y < image.uvMax.y * size.y; ++y)
            for (int x = int(image.uvMin.x * size.x); x < image.uvMax.x * size.x; ++x)
                deepest = std::max(deepest, atlas.bytes[atlas.Offset(x, y)]);
        EXPECT_GT(deepest, 128) << uint32_t(character);
    }
}

TEST_F(TextLayoutTest, AFloodOfRareSymbolsLeavesRoomForTheAlphabet)
{
    // Asks for 1472 pictures, from U+2200 up to but not including U+27C0, before any letter.
    for (char32_t symbol = U'∀'; symbol < U'⟀'; ++symbol)
        font.Image(symbol, false);

    for (const bool bold : {false, true}) {
        for (const auto& [first, last] : {std::pair(U'!', U'~'), std::pair(U'А', U'я')})
            for (char32_t letter = first; letter <= last; ++letter)
                ASSERT_FALSE(font.Image(letter, bold).Blank()) << uint32_t(letter);
        // These lie outside the ranges above. Sharing the address of the "?" picture would mean
        // that the letter was replaced by it.
        for (const char32_t letter : Text::Decode("ЁёӘәӨөҮүҖҗҢңҺһ₽"))
            EXPECT_NE(&font.Image(letter, bold), &font.Image(U'?', bold));
        EXPECT_FALSE(font.Image(U'₽', bold).Blank());
    }
}

TEST_F(TextLayoutTest, AFixedFontSubstitutesWhatItDoesNotHold)
{
    const Font fixed("Fixed", "аб?");
    EXPECT_FALSE(fixed.IsDynamic());
    EXPECT_TRUE(fixed.HasCharacter(U'б'));
    EXPECT_FALSE(fixed.HasCharacter(U'Ж'));
    EXPECT_EQ(fixed.Advance(U'Ж', false), fixed.Advance(U'?', false));
}

} // namespace
} // namespace Zolvan
