#pragma once

#include "engine/core/Color.h"
#include "engine/core/Rect.h"

#include <cstdint>
#include <span>
#include <vector>

namespace Zolvan {

struct UiVertex {
    Vec2 position{0, 0}; ///< In the graphic's local units.
    Color color{1, 1, 1, 1};
    Vec2 uv{0, 0};
    /// Above 0, the texture is a distance field and the shape ends at this value.
    float edge = 0;
    /// Without it the vertex is plain colour, whatever texture its graphic has.
    bool textured = false;
};

/// The triangles of one graphic. The shapes fade out over one pixel, so their edges are smooth
/// without multisampling.
class UiMesh {
public:
    std::vector<UiVertex> vertices;
    std::vector<uint32_t> indices;
    float pixel = 1; ///< The size of a screen pixel in local units.

    void Clear();
    void AddTriangle(uint32_t a, uint32_t b, uint32_t c);
    /// Corners in order around the quad.
    void AddQuad(const UiVertex& a, const UiVertex& b, const UiVertex& c, const UiVertex& d);
    /// With hard edges.
    void AddRect(const Rect& rect, Color color);

    /// `softness` widens the fading edge, in local units: it makes shadows and glows.
    void AddRoundedRect(const Rect& rect, float radius, Color color, float softness = 0);
    /// The same, shading from `bottom` to `top`.
    void AddRoundedRect(const Rect& rect, float radius, Color bottom, Color top, float softness);
    /// A line of `width` just inside a rounded rectangle's edge.
    void AddRoundedBorder(const Rect& rect, float radius, float width, Color color);
    void AddDisc(Vec2 center, float radius, Color color);
    void AddLine(Vec2 from, Vec2 to, float width, Color color);
    /// A polygon whose corners can all be seen from the first.
    void AddFan(std::span<const Vec2> corners, Color color);
    /// Lays the `uv` part of the texture over `rect`, for every vertex added so far.
    void ProjectTexture(const Rect& rect, const Rect& uv);

private:
    uint32_t AddContour(const Rect& rect, float radius, float inset, Color bottom, Color top);
    void JoinContours(uint32_t inner, uint32_t outer, uint32_t count);
    void FillContour(uint32_t first, uint32_t count);
};

} // namespace Zolvan
