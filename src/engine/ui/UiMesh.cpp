/*
 * Turns simple shapes into the vertices and indices of one triangle list. Rounded shapes are made
 * of contours, closed rings of points that `AddContour` lays at a given inset; `FillContour`
 * covers the innermost and `JoinContours` bridges two neighbours. An edge looks smooth because it
 * ends in a ring of alpha 0 about a pixel away, so `pixel` has to be right before such shapes are
 * added. New shapes are appended, and their indices count from the start of `vertices`.
 */
#include "engine/ui/UiMesh.h"

#include <algorithm>
#include <cmath>

namespace Zolvan {
namespace {

constexpr float QuarterTurn = Math::Pi / 2;

float FitRadius(const Rect& rect, float radius)
{
    // `std::clamp` needs an upper bound of 0 or more, which the early returns for empty rectangles
    // guarantee. A 100 by 40 rectangle allows a radius of 20 at most.
    return std::clamp(radius, 0.0f, std::min(rect.width, rect.height) / 2);
}

/// Enough for the chords to stay within a fraction of a pixel of the arc.
int CornerSegments(float radiusInPixels)
{
    // A radius of 0 still gives 1 segment; 16 pixels give 6, from 4 * 1.4 = 5.6 rounded up.
    return std::clamp(int(std::ceil(std::sqrt(radiusInPixels) * 1.4f)), 1, 24);
}

} // namespace

void UiMesh::Clear()
{
    vertices.clear();
    indices.clear();
}

void UiMesh::AddTriangle(uint32_t a, uint32_t b, uint32_t c)
{
    indices.insert(indices.end(), {a, b, c});
}

void UiMesh::AddQuad(const UiVertex& a, const UiVertex& b, const UiVertex& c, const UiVertex& d)
{
    const auto first = uint32_t(vertices.size());
    vertices.insert(vertices.end(), {a, b, c, d});
    FillContour(first, 4);
}

void UiMesh::AddRect(const Rect& rect, Color color)
{
    const auto corner = [&](float x, float y) {
        return UiVertex{rect.Min() + rect.Size() * Vec2{x, y}, color};
    };
    AddQuad(corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0));
}

void UiMesh::AddRoundedRect(const Rect& rect, float radius, Color color, float softness)
{
    AddRoundedRect(rect, radius, color, color, softness);
}

void UiMesh::AddRoundedRect(const Rect& rect, float radius, Color bottom, Color top, float softness)
{
    if (rect.width <= 0 || rect.height <= 0)
        return;
    // The fade straddles the true edge: with `pixel` 1 and a softness of 6 it runs from 3 units
    // inside to 3 units outside.
    const float fade = std::max(pixel, softness) / 2;
    const uint32_t inner = AddContour(rect, radius, fade, bottom, top);
    const uint32_t outer = AddContour(rect, radius, -fade, bottom.WithAlpha(0), top.WithAlpha(0));
    // The second contour starts where the first ended, so the difference is the number of points
    // in either.
    FillContour(inner, outer - inner);
    JoinContours(inner, outer, outer - inner);
}

void UiMesh::AddRoundedBorder(const Rect& rect, float radius, float width, Color color)
{
    if (rect.width <= 0 || rect.height <= 0)
        return;
    const float half = pixel / 2;
    const Color clear = color.WithAlpha(0);
    const float inside = std::max(width, pixel);
    // A braced list is evaluated in order, so the rings follow each other in `vertices`. With
    // `pixel` 1 a width of 3 puts them at insets -0.5, 0.5, 2.5 and 3.5: fade, solid line, fade.
    const uint32_t rings[] = {AddContour(rect, radius, -half, clear, clear),
                              AddContour(rect, radius, half, color, color),
                              AddContour(rect, radius, inside - half, color, color),
                              AddContour(rect, radius, inside + half, clear, clear)};
    for (size_t ring = 1; ring < std::size(rings); ++ring)
        JoinContours(rings[ring], rings[ring - 1], rings[1] - rings[0]);
}

void UiMesh::AddDisc(Vec2 center, float radius, Color color)
{
    AddRoundedRect({center.x - radius, center.y - radius, radius * 2, radius * 2}, radius, color);
}

void UiMesh::AddLine(Vec2 from, Vec2 to, float width, Color color)
{
    const Vec2 along = to - from;
    const float length = along.Length();
    if (length == 0)
        return;
    const Vec2 side = Vec2{-along.y, along.x} / length;
    // With `pixel` 1 a width of 3 has a solid core reaching 1 to each side and a rim reaching 2,
    // so half the alpha falls at 1.5. Only the long sides fade, not the ends.
    const Vec2 core = side * (std::max(width - pixel, 0.0f) / 2);
    const Vec2 rim = core + side * pixel;
    const auto band = [&](Vec2 near, Color nearColor, Vec2 far, Color farColor) {
        AddQuad({from + near, nearColor}, {from + far, farColor}, {to + far, farColor},
                {to + near, nearColor});
    };
    band(-core, color, core, color);
    band(core, color, rim, color.WithAlpha(0));
    band(-core, color, -rim, color.WithAlpha(0));
}

void UiMesh::AddFan(std::span<const Vec2> corners, Color color)
{
    const auto first = uint32_t(vertices.size());
    for (const Vec2 corner : corners)
        vertices.push_back({corner, color});
    FillContour(first, uint32_t(corners.size()));
}

// Call it after the shapes it is meant for, as vertices added later stay plain.
void UiMesh::ProjectTexture(const Rect& rect, const Rect& uv)
{
    for (UiVertex& vertex : vertices) {
        vertex.uv = uv.Min() + (vertex.position - rect.Min()) / rect.Size() * uv.Size();
        vertex.textured = true;
    }
}

/// Every contour of one rectangle and radius has the same number of points, whatever its inset.
uint32_t UiMesh::AddContour(const Rect& rect, float radius, float inset, Color bottom, Color top)
{
    const auto first = uint32_t(vertices.size());
    const float fitted = FitRadius(rect, radius);
    const int segments = CornerSegments(fitted / pixel);
    // Corner centres sit `margin` in from the sides. With radius 8, an inset of 0.5 keeps the
    // centre at 8 and shortens the arc to 7.5, while an inset of 10 moves the centre to 10 and
    // leaves a sharp corner. The limit of half the shorter side stops a deep inset from turning
    // the contour inside out.
    const float margin = std::max(fitted, FitRadius(rect, inset));
    const float arc = std::max(margin - inset, 0.0f);
    for (int corner = 0; corner < 4; ++corner) {
        const bool onRight = corner == 0 || corner == 3;
        const Vec2 center{onRight ? rect.x + rect.width - margin : rect.x + margin,
                          corner < 2 ? rect.y + rect.height - margin : rect.y + margin};
        for (int step = 0; step <= segments; ++step) {
            const float angle = (float(corner) + float(step) / float(segments)) * QuarterTurn;
            const Vec2 point = center + Vec2{std::cos(angle), std::sin(angle)} * arc;
            vertices.push_back({point, Lerp(bottom, top, (point.y - rect.y) / rect.height)});
        }
    }
    return first;
}

// Point n of one contour is tied to point n of the other, so both need `count` points in the same
// order. The remainder closes the ring.
void UiMesh::JoinContours(uint32_t inner, uint32_t outer, uint32_t count)
{
    for (uint32_t point = 0; point < count; ++point) {
        const uint32_t next = (point + 1) % count;
        AddTriangle(inner + point, outer + point, outer + next);
        AddTriangle(inner + point, outer + next, inner + next);
    }
}

// Fans out from the first point, which must see all the others. Fewer than 3 points add nothing.
void UiMesh::FillContour(uint32_t first, uint32_t count)
{
    for (uint32_t point = 2; point < count; ++point)
        AddTriangle(first, first + point - 1, first + point);
}

} // namespace Zolvan
