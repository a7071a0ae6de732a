/*
 * Turns a string into a mesh with one quad for each glyph that has an image. Shape lays the text
 * out again when the text, font or style differs from the last time; MeshFor rebuilds the quads
 * when the layout, colour or placement does. Layout happens at a fixed em, so a new size in the
 * world changes the scale alone. Size and WorldBounds need the layout but no mesh.
 */
#include "engine/render/WorldText.h"

#include "engine/render/QuadWriter.h"
#include "engine/ui/text/Font.h"
#include "engine/ui/text/TextLayout.h"

namespace Zolvan {

struct WorldText::Shaped {
    std::string text;
    std::shared_ptr<Font> font;
    TextStyle style;
    /// Hangs from the origin, aligned to it.
    TextLayout layout;

    std::shared_ptr<Mesh> mesh;
    // Shape sets this after a new layout and MeshFor clears it.
    bool meshStale = true;
    Color32 color;
    /// The shift that puts the pivot at the origin, and the scale into metres.
    Vec3 placement;
};

namespace {

/// Text is laid out in these units to the em, whatever its size in the world.
constexpr float LayoutEm = 100;

/// 0 for left, 1 for centred, 2 for right.
int AlignmentColumn(Vec2 pivot)
{
    // Rounds to the nearest column: 0.2 gives left, 0.3 centred and 0.9 right. Pivots outside the
    // box are clamped.
    return Math::Clamp(Math::RoundToInt(pivot.x * 2), 0, 2);
}

} // namespace

void WorldText::OnCreated()
{
    // One material serves all texts that bring none, so what differs between them has to go into
    // their property blocks.
    static const auto plain = Material::Create("World text", Shaders::WorldSign);
    if (materials.empty())
        materials = {plain};
}

WorldText::Shaped& WorldText::Shape() const
{
    if (!shaped)
        shaped = std::make_shared<Shaped>();

    const TextStyle style{.fontSize = LayoutEm,
                          .alignment = TextAlignment(AlignmentColumn(pivot)),
                          .bold = bold,
                          .wrap = false,
                          .markup = false};
    const std::shared_ptr<Font>& face = font ? font : Font::Default();
    // The fields are public and can change without notice, so they are compared on each call.
    if (shaped->font != face || shaped->style != style || shaped->text != text) {
        shaped->text = text;
        shaped->font = face;
        shaped->style = style;
        shaped->layout.Build(*face, text, style, {});
        shaped->meshStale = true;
    }
    return *shaped;
}

Font& WorldText::ActiveFont() const
{
    return font ? *font : *Font::Default();
}

Vec2 WorldText::Size() const
{
    // By default an em is 48 x 0.05 / 10 = 0.24 metres, so 300 layout units become 0.72 metres.
    return Shape().layout.Size() * (EmSize() / LayoutEm);
}

Bounds WorldText::WorldBounds() const
{
    if (text.empty())
        return Bounds::Empty();
    const Vec2 size = Size();
    // Places the pivot at the origin: a box of 2 x 1 with a centred pivot runs from (-1, -0.5) to
    // (1, 0.5).
    const Vec3 corner(-size.x * pivot.x, -size.y * pivot.y, 0);
    return Bounds{corner, corner + Vec3(size.x, size.y, 0)}.Transformed(Object().LocalToWorld());
}

const std::shared_ptr<Mesh>& WorldText::MeshFor(const CameraView&)
{
    Shaped& current = Shape();
    const Vec2 size = current.layout.Size();
    const float scale = EmSize() / LayoutEm;
    // The layout hangs below the origin, aligned to its column, and this moves it to the pivot.
    // For a width of 200 and a pivot.x of 0.3, centred lines start at -100 and shift by 40 to -60,
    // which is -200 x 0.3.
    const Vec2 shift(size.x * (AlignmentColumn(pivot) * 0.5f - pivot.x), size.y * (1 - pivot.y));
    const Vec3 placement(shift.x, shift.y, scale);
    if (!current.meshStale && current.color == color && current.placement == placement)
        return current.mesh;

    current.meshStale = false;
    current.color = color;
    current.placement = placement;
    // The atlas goes into this renderer's own block, as the material may be shared with texts in
    // other fonts.
    Properties().SetTexture("_MainTex", current.font->Atlas());

    QuadWriter quads(current.mesh);
    for (const PlacedGlyph& glyph : current.layout.Glyphs()) {
        const GlyphImage& image = current.font->Image(glyph.character, glyph.bold);
        // Spaces and the like have moved the pen in the layout already and need no quad.
        if (image.Blank())
            continue;
        // Pen and shift are in layout units and the image is in ems, so the glyph's size brings
        // them together before the scale into metres.
        const Vec2 low = (glyph.pen + shift + image.min * glyph.size) * scale;
        const Vec2 high = (glyph.pen + shift + image.max * glyph.size) * scale;
        quads.Corner({low.x, low.y, 0}, image.uvMin, color);
        quads.Corner({low.x, high.y, 0}, {image.uvMin.x, image.uvMax.y}, color);
        quads.Corner({high.x, high.y, 0}, image.uvMax, color);
        quads.Corner({high.x, low.y, 0}, {image.uvMax.x, image.uvMin.y}, color);
    }
    return current.mesh;
}

} // namespace Zolvan
