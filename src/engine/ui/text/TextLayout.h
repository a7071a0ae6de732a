#pragma once

#include "engine/core/Color.h"
#include "engine/core/Rect.h"

#include <optional>
#include <string_view>
#include <vector>

namespace Zolvan {

class Font;

// clang-format off
enum class TextAlignment : uint8_t {
    UpperLeft, UpperCenter, UpperRight,
    MiddleLeft, MiddleCenter, MiddleRight,
    LowerLeft, LowerCenter, LowerRight
};
// clang-format on

struct TextStyle {
    float fontSize = 14; ///< The em, in the units of the box.
    TextAlignment alignment = TextAlignment::UpperLeft;
    bool bold = false;
    bool wrap = true;
    bool truncate = false; ///< Drops the lines that do not fit the box's height.
    bool markup = true;    ///< Reads <b>, <i>, <size=N> and <color=#rrggbb[aa]>.
    float lineSpacing = 1;

    bool operator==(const TextStyle&) const = default;
};

/// A character at its place. Its picture spans `pen + Font::Image(...).min * size` to the same
/// with `max`.
struct PlacedGlyph {
    char32_t character = 0;
    Vec2 pen{0, 0};    ///< On the baseline.
    float advance = 0; ///< In the units of the box, like `pen` and `size`.
    float size = 0;
    bool bold = false;
    bool italic = false;
    std::optional<Color> color; ///< Set inside a colour tag.
};

/// Breaks UTF-8 text into lines and places its glyphs in a box, y up. An empty box makes a point
/// that the text is aligned to. Keep one around to lay text out again without allocating.
class TextLayout {
public:
    void Build(const Font& font, std::string_view text, const TextStyle& style, const Rect& box);

    const std::vector<PlacedGlyph>& Glyphs() const { return glyphs; }
    /// The widest line by the height of all lines, truncated ones included.
    Vec2 Size() const { return size; }

private:
    struct Line {
        size_t begin = 0;
        size_t end = 0;
        float width = 0;
        float fontSize = 0;
    };

    void Shape(const Font& font, std::string_view text, const TextStyle& style);
    void BreakLines(const TextStyle& style, float width);
    void AddLine(size_t begin, size_t end, float emptySize);
    void Place(const TextStyle& style, const Rect& box);

    std::vector<PlacedGlyph> glyphs;
    std::vector<Line> lines;
    Vec2 size{0, 0};
};

} // namespace Zolvan
