#pragma once

#include "content/kit/Outlines.h"
#include "engine/core/Color.h"
#include "engine/render/Bitmap.h"

namespace Zolvan {

/// Paints smooth-edged shapes over a picture, blending by each colour's alpha. For a texture that
/// is a formula of uv, use `Bitmap::Painted` with `Noise`.
class Painter {
public:
    /// Coordinates run from `min` at the bottom left to `max` at the top right.
    Painter(int width, int height, Color background, Vec2 min = {0, 0}, Vec2 max = {1, 1});

    Painter& Rectangle(Vec2 from, Vec2 to, Color color);
    Painter& Disc(Vec2 center, float radius, Color color);
    Painter& Line(Vec2 from, Vec2 to, float width, Color color);
    /// The figure may be concave.
    Painter& Fill(const Outline& figure, Color color);

    Bitmap Finish() { return std::move(bitmap); }

private:
    void Blend(int x, int y, Color color, float coverage);

    Bitmap bitmap;
    Vec2 origin;
    Vec2 pixelsPerUnit;
};

} // namespace Zolvan
