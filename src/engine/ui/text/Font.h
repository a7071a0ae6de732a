#pragma once

#include "engine/core/Vec2.h"

#include <memory>
#include <string>
#include <string_view>

namespace Zolvan {

class Texture;

/// Where a glyph's picture lies around the pen (in ems, y up) and in its font's atlas.
struct GlyphImage {
    Vec2 min{0, 0};
    Vec2 max{0, 0};
    Vec2 uvMin{0, 0}; ///< At `min`.
    Vec2 uvMax{0, 0};

    bool Blank() const { return max.x <= min.x; }
};

/// The game's typeface in two weights, with an atlas of distance fields of its own.
///
/// Metrics need no display. A glyph's picture is made when it is first drawn, so a dedicated
/// server never makes one. Main thread only, apart from construction.
class Font {
public:
    /// In ems.
    static constexpr float LineHeight = 1.16f;
    static constexpr float Ascent = 0.94f;
    /// The atlas's red channel is 0.5 on a glyph's edge and changes by 1 over this many ems.
    static constexpr float FieldRange = 0.3f;

    /// The font of every text that names none.
    static const std::shared_ptr<Font>& Default();

    /// A dynamic font: it takes in any character of the typeface when first asked.
    explicit Font(std::string name);
    /// A fixed font: it holds `characters` (UTF-8) and no others.
    Font(std::string name, std::string_view characters);
    ~Font();

    const std::string& Name() const;
    bool IsDynamic() const;
    bool HasCharacter(char32_t character) const;

    /// In ems. A character the font lacks measures and draws as a question mark.
    float Advance(char32_t character, bool bold) const;
    const GlyphImage& Image(char32_t character, bool bold);

    /// Always the same texture; it fills up as glyphs are drawn.
    const std::shared_ptr<Texture>& Atlas();

private:
    struct State;
    std::unique_ptr<State> state;
};

} // namespace Zolvan
