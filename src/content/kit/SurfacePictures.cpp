/*
 * Paints the shared materials' pictures from uv coordinates and procedural noise, without loading
 * an image. Each public function gives Bitmap::Painted a size and a function from uv to colour.
 * Everything laid in blocks, from ashlar to paving, goes through Courses with its own Bond, while
 * ground, foliage and plaster are noise alone. The window pictures build on Pane for glass and
 * Opaque for the rest, which keeps their alpha consistent.
 */
#include "content/kit/SurfacePictures.h"

#include "content/kit/Noise.h"
#include "engine/core/Color.h"
#include "engine/core/Rect.h"

#include <algorithm>
#include <cmath>

namespace Zolvan::SurfacePictures {
namespace {

/// Blocks laid in rows.
struct Bond {
    int columns;
    int rows;
    /// How far every other row is shifted, in blocks.
    float stagger;
    /// Half a joint's width, in uv.
    float joint;
    // Tone in the middle of a joint as a share of the face's: 0.72 makes it 28% darker.
    float jointShade;
    /// How much the blocks' tones differ.
    float variety;
};

// Scales uv so that a block measures one unit each way, which puts the joints on whole numbers of
// x and y. A staggered bond needs an even number of rows, or the last row and the first of the
// next repeat would be shifted alike.
Bitmap Courses(int pixels, Bond bond)
{
    return Bitmap::Painted(pixels, pixels, [bond](float u, float v) {
        const float y = v * bond.rows;
        const int row = static_cast<int>(y);
        const float x = u * bond.columns + (row % 2) * bond.stagger;
        // The wrap gives both halves of a block cut by the picture's edge one tone. With 4 columns
        // and a stagger of 0.5, x = 4.2 falls in column 0, as x = 0.7 does.
        const int column = static_cast<int>(x) % bond.columns;
        // Dividing by the counts turns block units back into uv, so joints are equally wide on
        // both axes whatever the blocks' proportions.
        const float toJoint = std::min(std::abs(x - std::round(x)) / bond.columns,
                                       std::abs(y - std::round(y)) / bond.rows);
        // 0 up to 0.4 of `joint` from the line and 1 from 1.4 on, a soft edge between. For a joint
        // of 0.004 that is 0.0016 and 0.0056.
        const float face = Math::Clamp01(toJoint / bond.joint - 0.4f);
        const float tone = (1 - bond.variety * Noise::White(column, row)) *
                           (1 - 0.09f * Noise::Fractal({u, v}, 4, 3)) *
                           (1 - 0.04f * Noise::Smooth({u, v}, 170));
        // Takes more from blue than from green, so blocks drift towards yellow. The third argument
        // keeps this noise apart from the one that sets the tone.
        const float warmth = 0.25f * bond.variety * Noise::White(column, row, 1);
        return Color{1, 1 - warmth * 0.45f, 1 - warmth, 1}.Shaded(
            tone * std::lerp(bond.jointShade, 1.0f, face));
    });
}

/// A pane, darker below, crossed by a faint streak of reflection.
Color Pane(float u, float v)
{
    const float streak = std::abs(u + v * 0.6f - 0.75f) < 0.1f ? 0.12f : 0;
    // The share peaks at 0.7 + 0.12 = 0.82, so the lighter colour is never fully reached.
    return Lerp(Color::Hex(0x2c3d4f), Color::Hex(0x7397b3), 0.7f * v + streak);
}

constexpr Color Opaque(float level)
{
    // Zero alpha marks a point as not glass; it does not mean see-through.
    return {level, level, level, 0};
}

/// A white casement with a transom, over the unit square.
Color Casement(float u, float v)
{
    // The factor 1.4 makes the horizontal members thinner in uv: a limit of 0.1 is reached at v =
    // 0.071.
    const float toEdge = std::min({u, 1 - u, v * 1.4f, (1 - v) * 1.4f});
    if (toEdge < 0.035f || v > 0.95f)
        return Opaque(0.5f);
    // Must follow the test for the dark rim, since these wider limits include it.
    if (toEdge < 0.1f || v > 0.91f || std::abs(v - 0.68f) < 0.02f || std::abs(u - 0.5f) < 0.03f)
        return Opaque(0.97f);
    return Pane(u, v);
}

} // namespace

Bitmap Plaster()
{
    return Bitmap::Painted(256, 256, [](float u, float v) {
        return Color::Grey(1.02f - 0.09f * Noise::Fractal({u, v}, 4, 5));
    });
}

Bitmap Ashlar()
{
    return Courses(256, {4, 8, 0.5f, 0.004f, 0.72f, 0.1f});
}

Bitmap Limestone()
{
    Bitmap bitmap = Courses(512, {5, 10, 0.5f, 0.002f, 0.88f, 0.03f});
    // Brightens after painting. The sum is an int, so 250 + 12 is capped at 255 instead of
    // wrapping round to 6.
    for (uint8_t& channel : bitmap.bytes)
        channel = static_cast<uint8_t>(std::min(255, channel + 12));
    return bitmap;
}

Bitmap Planks()
{
    // A single row still has joints at v = 0 and v = 1, so the planks end at the picture's edge.
    return Courses(256, {10, 1, 0, 0.005f, 0.6f, 0.2f});
}

Bitmap Tiles()
{
    return Courses(256, {5, 5, 0, 0.003f, 0.75f, 0.05f});
}

Bitmap Seams()
{
    return Courses(256, {6, 2, 0, 0.007f, 0.76f, 0.07f});
}

Bitmap Paving()
{
    return Courses(512, {8, 16, 0.5f, 0.002f, 0.7f, 0.13f});
}

Bitmap Asphalt()
{
    return Bitmap::Painted(512, 512, [](float u, float v) {
        return Color::Grey(1.03f - 0.17f * Noise::Fractal({u, v}, 3, 5) -
                           0.09f * Noise::Smooth({u, v}, 400));
    });
}

Bitmap Grass()
{
    return Bitmap::Painted(512, 512, [](float u, float v) {
        // Stretches the middle of the noise: fully green below about 0.29, fully dry above about
        // 0.71.
        const float dryness = Math::Clamp01(Noise::Fractal({u, v}, 4, 4) * 2.4f - 0.7f);
        const float tufts = Noise::Fractal({u, v}, 110, 3, 7);
        return Lerp(Color::Hex(0xc9e6cb), Color::Hex(0xfffbe2), dryness)
            .Shaded(1.1f - 0.24f * tufts);
    });
}

Bitmap Leaves()
{
    return Bitmap::Painted(256, 256, [](float u, float v) {
        const float dapple = Math::Clamp01(Noise::Fractal({u, v}, 20, 2) * 4 - 1.5f);
        return Lerp(Color::Hex(0xc4d2c8), Color::Hex(0xfffff0), dapple);
    });
}

Bitmap Grain()
{
    return Bitmap::Painted(128, 128, [](float u, float v) {
        return Color::Grey(0.8f + 0.2f * Noise::Fractal({u, v}, 16, 3));
    });
}

Bitmap Window()
{
    return Bitmap::Painted(128, 128, Casement);
}

Bitmap Glazing()
{
    return Bitmap::Painted(128, 128, [](float u, float v) {
        return std::min({u, 1 - u, v, 1 - v}) < 0.025f ? Opaque(0.24f) : Pane(u, v);
    });
}

Bitmap PanelWall()
{
    return Bitmap::Painted(128, 128, [](float u, float v) {
        constexpr Rect Opening{0.24f, 0.3f, 0.52f, 0.52f};
        // Its top, 0.265 + 0.035, meets the opening's lower edge at 0.3.
        constexpr Rect Sill{0.21f, 0.265f, 0.58f, 0.035f};
        if (Opening.Contains({u, v}))
            return Casement((u - Opening.x) / Opening.width, (v - Opening.y) / Opening.height);
        if (Sill.Contains({u, v}))
            return Opaque(0.7f);
        // The groove is drawn along two sides only, because the neighbouring repeat supplies the
        // other two.
        return Opaque(std::min(u, v) < 0.012f ? 0.82f : 0.98f);
    });
}

} // namespace Zolvan::SurfacePictures
