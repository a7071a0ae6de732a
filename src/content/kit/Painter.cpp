/*
 * Rasterises polygons into a bitmap with soft edges. Rectangle, Disc and Line only build an
 * outline and hand it to Fill, which converts it to pixels, sums up how much of each pixel is
 * covered and lets Blend mix the colour in. Later shapes go over earlier ones, so the order of
 * calls matters. Finish moves the bitmap out, so it comes last.
 */
#include "content/kit/Painter.h"

#include <algorithm>
#include <cmath>

namespace Zolvan {
namespace {

/// Scan lines through each row of pixels; along a line coverage is exact.
constexpr int LinesPerRow = 4;

} // namespace

Painter::Painter(int width, int height, Color background, Vec2 min, Vec2 max)
    : bitmap(Bitmap::Filled(width, height, background)), origin(min),
      pixelsPerUnit{static_cast<float>(width) / (max.x - min.x),
                    static_cast<float>(height) / (max.y - min.y)}
{
}

Painter& Painter::Rectangle(Vec2 from, Vec2 to, Color color)
{
    return Fill({from, {to.x, from.y}, to, {from.x, to.y}}, color);
}

Painter& Painter::Disc(Vec2 center, float radius, Color color)
{
    // The circle is round in the painter's units; where a unit spans more pixels across than up,
    // it comes out as an ellipse.
    Outline disc = Outlines::Ellipse({radius, radius}, 32);
    for (Vec2& point : disc)
        point += center;
    return Fill(disc, color);
}

Painter& Painter::Line(Vec2 from, Vec2 to, float width, Color color)
{
    // Already scaled to half the width, so its perpendicular leads straight to the edges. The ends
    // are cut square at the two points.
    const Vec2 along = (to - from).Normalized() * (width / 2);
    const Vec2 side{-along.y, along.x};
    return Fill({from - side, to - side, to + side, from + side}, color);
}

Painter& Painter::Fill(const Outline& figure, Color color)
{
    if (figure.size() < 3)
        return *this;

    const auto width = static_cast<float>(bitmap.width);
    Outline pixels;
    for (const Vec2 p : figure)
        pixels.push_back({(p.x - origin.x) * pixelsPerUnit.x, (p.y - origin.y) * pixelsPerUnit.y});
    const auto [lowest, highest] = std::ranges::minmax(pixels, {}, &Vec2::y);
    const auto [leftmost, rightmost] = std::ranges::minmax(pixels, {}, &Vec2::x);
    // Clamped before the conversion, so shapes may reach beyond the picture. Rounding left down
    // and right up includes partly covered columns.
    const int left = static_cast<int>(std::clamp(leftmost.x, 0.0f, width));
    const int right = static_cast<int>(std::ceil(std::clamp(rightmost.x, 0.0f, width)));
    const int top = std::min(bitmap.height - 1, static_cast<int>(highest.y));

    std::vector<float> coverage;
    std::vector<float> crossings;
    for (int y = std::max(0, static_cast<int>(lowest.y)); y <= top && left < right; ++y) {
        coverage.assign(right - left, 0);
        for (int line = 0; line < LinesPerRow; ++line) {
            // Lines lie mid-quarter, at 0.125, 0.375, 0.625 and 0.875 of the row.
            const float level = y + (line + 0.5f) / LinesPerRow;
            crossings.clear();
            for (size_t i = 0; i < pixels.size(); ++i) {
                const Vec2 a = pixels[i];
                const Vec2 b = pixels[(i + 1) % pixels.size()];
                // Counting an end on the line as below it makes a corner there count correctly and
                // skips level edges, which would divide by zero. A closed figure thus yields an
                // even number of crossings.
                if ((a.y <= level) != (b.y <= level))
                    crossings.push_back(std::lerp(a.x, b.x, (level - a.y) / (b.y - a.y)));
            }
            std::ranges::sort(crossings);
            // Sorted crossings pair up as entry and exit, so where a figure overlaps itself twice,
            // it leaves a hole.
            for (size_t i = 0; i + 1 < crossings.size(); i += 2) {
                const float from = std::max<float>(crossings[i], left);
                const float to = std::min<float>(crossings[i + 1], right);
                // Adds the width covered in each pixel: a span from 2.25 to 4.5 gives 0.75, 1 and
                // 0.5 to pixels 2, 3 and 4.
                for (int x = static_cast<int>(from); x < to; ++x)
                    coverage[x - left] += std::min(to, x + 1.0f) - std::max<float>(from, x);
            }
        }
        // Blending once per pixel, after all lines are summed, keeps a translucent colour from
        // being laid over itself.
        for (int x = left; x < right; ++x) {
            if (coverage[x - left] > 0)
                Blend(x, y, color, coverage[x - left] / LinesPerRow);
        }
    }
    return *this;
}

void Painter::Blend(int x, int y, Color color, float coverage)
{
    const Color under = bitmap.At(x, y).ToColor();
    const float over = color.a * coverage;
    const float alpha = over + under.a * (1 - over);
    if (alpha <= 0)
        return;
    // The weight is the new colour's share of the final alpha, so a fully clear pixel takes the
    // colour whole, with no tint from what was there. Alpha 0.5 on an opaque pixel gives weight
    // 0.5 and alpha 1.
    Color blended = Lerp(under, color, over / alpha);
    blended.a = alpha;
    bitmap.Set(x, y, blended);
}

} // namespace Zolvan
