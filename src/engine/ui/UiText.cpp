/*
 * Lays out a string and turns it into a mesh of textured quads, one for each glyph that has a
 * picture. Every layout goes through the shared `scratch`, which must be read before any other
 * text is laid out. The preferred sizes measure the written text in its own font, while
 * `BuildMesh` and `MainTexture` use `DrawnFont`, so that the glyph coordinates and the atlas
 * belong together.
 */
#include "engine/ui/UiText.h"

#include "engine/core/Text.h"
#include "engine/ui/text/Font.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr float GlyphEdge = 0.5f;
constexpr float OutlineEms = 0.085f;
constexpr Vec2 PlateMarginEms{0.4f, 0.16f};
constexpr float ItalicSlant = 0.2f;
constexpr float SpelledOutShrink = 0.75f;

/// Shared by all texts, so that laying one out allocates nothing.
TextLayout scratch;

/// Lays the text out into `scratch`, shrunk as far as `minimumSize` (0 for not at all) to fit the
/// rectangle, and returns the style that it settled on.
TextStyle LayOut(const Font& font, std::string_view text, TextStyle style, float minimumSize,
                 const Rect& rect)
{
    scratch.Build(font, text, style, rect);
    // Goes down one unit at a time and lands exactly on the minimum: 20.5 with a minimum of 18
    // tries 19.5, 18.5 and 18. At the minimum the layout is kept even if it still overflows.
    while (minimumSize > 0 && style.fontSize > minimumSize &&
           (scratch.Size().x > rect.width || scratch.Size().y > rect.height)) {
        style.fontSize = std::max(style.fontSize - 1, minimumSize);
        scratch.Build(font, text, style, rect);
    }
    return style;
}

/// Nothing when the text stays as it is.
std::optional<std::string> Respelled(const std::string& text, const UiTextDisplay& display)
{
    std::optional<std::string> spelled;
    for (const auto& [written, drawn] : display.spellings)
        if (Text::Contains(text, written))
            spelled = Text::Replace(spelled ? *spelled : text, written, drawn);
    return spelled;
}

void AddGlyph(UiMesh& mesh, const PlacedGlyph& glyph, const GlyphImage& image, Color color,
              float edge)
{
    if (image.Blank())
        return;
    const auto corner = [&](bool right, bool top) {
        Vec2 offset{right ? image.max.x : image.min.x, top ? image.max.y : image.min.y};
        // The shift grows with the height above the baseline, so the glyph leans without moving
        // its foot: a corner 0.7 em up goes 0.14 em to the right.
        offset.x += glyph.italic ? offset.y * ItalicSlant : 0;
        const Vec2 uv{right ? image.uvMax.x : image.uvMin.x, top ? image.uvMax.y : image.uvMin.y};
        return UiVertex{glyph.pen + offset * glyph.size, color, uv, edge};
    };
    mesh.AddQuad(corner(false, false), corner(false, true), corner(true, true),
                 corner(true, false));
}

// Needs at least one glyph, as it starts from the first pen position and takes the margin from the
// first glyph's size.
void AddPlate(UiMesh& mesh, const std::vector<PlacedGlyph>& glyphs, Color color)
{
    Vec2 min = glyphs.front().pen;
    Vec2 max = min;
    for (const PlacedGlyph& glyph : glyphs) {
        min = Min(min, glyph.pen - Vec2{0, (Font::LineHeight - Font::Ascent) * glyph.size});
        max = Max(max, glyph.pen + Vec2{glyph.advance, Font::Ascent * glyph.size});
    }
    const Vec2 margin = PlateMarginEms * glyphs.front().size;
    mesh.AddRoundedRect(Rect::Between(min - margin, max + margin), margin.x, color);
}

} // namespace

float UiText::PreferredWidth() const
{
    const TextStyle fitted = LayOut(ActiveFont(), text, style, bestFitMinimum, Frame().LocalRect());
    // The first layout only settles the font size; this one measures at that size without the
    // rectangle's width.
    scratch.Build(ActiveFont(), text, fitted, Rect{});
    return scratch.Size().x;
}

float UiText::PreferredHeight() const
{
    LayOut(ActiveFont(), text, style, bestFitMinimum, Frame().LocalRect());
    return scratch.Size().y;
}

Font& UiText::ActiveFont() const
{
    return font ? *font : *Font::Default();
}

std::shared_ptr<Texture> UiText::MainTexture() const
{
    return DrawnFont().Atlas();
}

void UiText::BuildMesh(UiMesh& mesh, const Rect& rect)
{
    Font& glyphs = DrawnFont();
    if (const auto spelled = display ? Respelled(text, *display) : std::nullopt)
        LayOut(glyphs, *spelled, style,
               bestFitMinimum > 0 ? bestFitMinimum : style.fontSize * SpelledOutShrink, rect);
    else
        LayOut(glyphs, text, style, bestFitMinimum, rect);

    // Later triangles cover earlier ones, so the plate comes first, then all outlines, then all
    // letters. Drawing each outline with its own letter would let it cover the letter before.
    // Plate and outline alpha are multiplied by that of `color`, so they fade along with it.
    if (plateColor.a > 0 && !scratch.Glyphs().empty())
        AddPlate(mesh, scratch.Glyphs(), plateColor.WithAlpha(plateColor.a * color.a));
    if (outlineColor.a > 0) {
        const Color outline{outlineColor.r, outlineColor.g, outlineColor.b,
                            outlineColor.a * color.a};
        for (const PlacedGlyph& glyph : scratch.Glyphs())
            AddGlyph(mesh, glyph, glyphs.Image(glyph.character, glyph.bold), outline,
                     GlyphEdge - OutlineEms / Font::FieldRange);
    }
    for (const PlacedGlyph& glyph : scratch.Glyphs())
        AddGlyph(mesh, glyph, glyphs.Image(glyph.character, glyph.bold),
                 glyph.color.value_or(color), GlyphEdge);
}

bool UiText::NoteChanges()
{
    // The font and the display are compared by address, so a changed display has to be a new
    // object to be noticed.
    const Look look{&ActiveFont(), style, bestFitMinimum, outlineColor, plateColor, display.get()};
    if (look == noted && text == notedText)
        return false;
    noted = look;
    notedText = text;
    return true;
}

Font& UiText::DrawnFont() const
{
    // A display must come with a font, as there is no fallback to the text's own here.
    return display ? *display->font : ActiveFont();
}

} // namespace Zolvan
