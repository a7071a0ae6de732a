/*
 * Turns marked-up UTF-8 text into positioned glyphs in three passes over one shared list. Shape
 * decodes characters, consumes tags and measures advances, BreakLines cuts the list into index
 * ranges, and Place gives the glyphs of the shown lines their pens and drops the rest. The passes
 * must run in that order, since lines refer to glyphs by index and Place shortens the list at the
 * end.
 */
#include "engine/ui/text/TextLayout.h"

#include "engine/core/Text.h"
#include "engine/ui/text/Font.h"

#include <algorithm>
#include <charconv>

namespace Zolvan {
namespace {

/// Rounding must not wrap a text whose box was sized to its preferred width.
constexpr float FitTolerance = 0.01f;

std::optional<Color> ParseColor(std::string_view hex)
{
    uint32_t value = 0;
    const auto [end, error] = std::from_chars(hex.begin(), hex.end(), value, 16);
    if (error != std::errc{} || end != hex.end() || (hex.size() != 6 && hex.size() != 8))
        return std::nullopt;
    // Six digits get an opaque alpha: ff8000 becomes ff8000ff, which splits into 1, about 0.5, 0
    // and 1.
    if (hex.size() == 6)
        value = value << 8 | 0xff;
    const auto channel = [value](int shift) { return float(value >> shift & 0xff) / 255; };
    return Color{channel(24), channel(16), channel(8), channel(0)};
}

/// Applies the tag (without its brackets) to `pen`; false when it is not one of ours.
bool ApplyTag(std::string_view tag, const TextStyle& style, PlacedGlyph& pen)
{
    constexpr std::string_view ColorTag = "color=#";
    constexpr std::string_view SizeTag = "size=";
    if (tag == "b" || tag == "/b") {
        pen.bold = tag == "b" || style.bold;
    } else if (tag == "i" || tag == "/i") {
        pen.italic = tag == "i";
    } else if (tag == "/color") {
        pen.color.reset();
    } else if (tag == "/size") {
        pen.size = style.fontSize;
    } else if (tag.starts_with(ColorTag)) {
        // A malformed colour still counts as a tag: it is swallowed and leaves the text without a
        // colour of its own.
        pen.color = ParseColor(tag.substr(ColorTag.size()));
    } else if (tag.starts_with(SizeTag)) {
        pen.size = float(Text::ParseNumber(tag.substr(SizeTag.size())).value_or(style.fontSize));
    } else {
        return false;
    }
    return true;
}

/// After a blank or a hyphen, but not within a number such as "1 500" or "-5".
bool AllowsBreakAfter(const std::vector<PlacedGlyph>& glyphs, size_t index)
{
    const auto digitAt = [&](size_t at) {
        return at < glyphs.size() && glyphs[at].character >= U'0' && glyphs[at].character <= U'9';
    };
    // The blank in "5 km" allows a break because only one neighbour is a digit. Past the end
    // digitAt is false.
    if (glyphs[index].character == U' ')
        return index == 0 || !digitAt(index - 1) || !digitAt(index + 1);
    return glyphs[index].character == U'-' && !digitAt(index + 1);
}

} // namespace

void TextLayout::Build(const Font& font, std::string_view text, const TextStyle& style,
                       const Rect& box)
{
    Shape(font, text, style);
    BreakLines(style, style.wrap ? box.width : 0);
    Place(style, box);
}

void TextLayout::Shape(const Font& font, std::string_view text, const TextStyle& style)
{
    glyphs.clear();
    PlacedGlyph pen{.size = style.fontSize, .bold = style.bold};
    for (size_t position = 0; position < text.size();) {
        pen.character = Text::Next(text, position);
        if (style.markup && pen.character == U'<') {
            // Next has already moved past the bracket. Without a closing bracket or a known tag
            // the character is drawn as text, as in "a < b".
            const size_t close = text.find('>', position);
            if (close != text.npos &&
                ApplyTag(text.substr(position, close - position), style, pen)) {
                position = close + 1;
                continue;
            }
        }
        const bool lineBreak = pen.character == U'\n';
        if (!lineBreak && Text::IsControl(pen.character))
            continue;
        pen.advance = lineBreak ? 0 : font.Advance(pen.character, pen.bold) * pen.size;
        glyphs.push_back(pen);
    }
}

/// A `width` of 0 or less never wraps. A word longer than the line is cut where it must be.
void TextLayout::BreakLines(const TextStyle& style, float width)
{
    lines.clear();
    size_t begin = 0;
    size_t breakAt = 0;
    float used = 0;
    for (size_t index = 0; index < glyphs.size(); ++index) {
        const PlacedGlyph& glyph = glyphs[index];
        // Blanks may hang over the edge. The first glyph of a line never overflows, so a line
        // takes at least one and the loop moves on even in a box narrower than a letter.
        const bool overflows = width > 0 && glyph.character != U' ' && index > begin &&
                               used + glyph.advance > width + FitTolerance;
        if (glyph.character == U'\n' || overflows) {
            // With advances of 10 and a width of 50, "ab cde" overflows at e; breakAt is 3, so c
            // starts the next line and is measured again. A breakAt not beyond begin belongs to an
            // earlier line, and the word is cut at index.
            const size_t end = glyph.character == U'\n' ? index + 1
                               : breakAt > begin        ? breakAt
                                                        : index;
            AddLine(begin, end, style.fontSize);
            begin = end;
            index = end - 1;
            used = 0;
            continue;
        }
        used += glyph.advance;
        if (AllowsBreakAfter(glyphs, index))
            breakAt = index + 1;
    }
    AddLine(begin, glyphs.size(), style.fontSize);
}

void TextLayout::AddLine(size_t begin, size_t end, float emptySize)
{
    Line line{begin, end, 0, begin == end ? emptySize : 0};
    float used = 0;
    for (size_t index = begin; index < end; ++index) {
        const PlacedGlyph& glyph = glyphs[index];
        used += glyph.advance;
        line.fontSize = std::max(line.fontSize, glyph.size);
        // Blanks count once something follows them, so trailing ones do not shift centred or
        // right-aligned text.
        if (glyph.character != U' ' && glyph.character != U'\n')
            line.width = used;
    }
    lines.push_back(line);
}

void TextLayout::Place(const TextStyle& style, const Rect& box)
{
    size = {0, 0};
    size_t shownLines = 0;
    float shownHeight = 0;
    for (const Line& line : lines) {
        const bool first = &line == &lines.front();
        size.x = std::max(size.x, line.width);
        size.y += line.fontSize * Font::LineHeight * (first ? 1 : style.lineSpacing);
        // The first line is kept even when it is too tall, so there is a last shown line to cut
        // after.
        if (first || !style.truncate || size.y <= box.height + FitTolerance) {
            ++shownLines;
            shownHeight = size.y;
        }
    }

    // The enum is a grid with rows of three: MiddleRight is 5, giving across 1 and down 0.5.
    const float across = float(int(style.alignment) % 3) / 2;
    const float down = float(int(style.alignment) / 3) / 2;
    // This is the top of the shown block. In a box of no height, a block of 20 with down 0.5
    // starts 10 above the point.
    float bottom = box.y + box.height - (box.height - shownHeight) * down;
    for (size_t row = 0; row < shownLines; ++row) {
        const Line& line = lines[row];
        bottom -= line.fontSize * Font::LineHeight * (row == 0 ? 1 : style.lineSpacing);
        Vec2 pen{box.x + (box.width - line.width) * across,
                 bottom + line.fontSize * (Font::LineHeight - Font::Ascent)};
        for (size_t index = line.begin; index < line.end; ++index) {
            glyphs[index].pen = pen;
            pen.x += glyphs[index].advance;
        }
    }
    // Line feeds go last, because removing them shifts the indices that the lines hold.
    glyphs.resize(lines[shownLines - 1].end);
    std::erase_if(glyphs, [](const PlacedGlyph& glyph) { return glyph.character == U'\n'; });
}

} // namespace Zolvan
