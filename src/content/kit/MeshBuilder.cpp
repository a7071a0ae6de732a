// The builder's state and its faces and skins; the solids made of them are in MeshBuilderSolids.
#include "content/kit/MeshBuilder.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Zolvan {
namespace {

// Treats the axes as the columns of a matrix. It turns and scales but does not move, so positions
// need the origin added.
Vec3 Through(const std::array<Vec3, 3>& axes, Vec3 v)
{
    return axes[0] * v.x + axes[1] * v.y + axes[2] * v.z;
}

/// Unlike the general normalisation, this keeps the direction of a millimetre-sized face.
Vec3 Direction(Vec3 v)
{
    const float length = std::sqrt(Dot(v, v));
    return length > 0 ? v / length : Vec3{0, 1, 0};
}

/// Along the face's normal, twice as long as its area.
Vec3 AreaVector(std::span<const Vec3> corners)
{
    Vec3 sum;
    for (size_t i = 2; i < corners.size(); ++i)
        sum += Cross(corners[i - 1] - corners[0], corners[i] - corners[0]);
    return sum;
}

// Divides by the number of points, so there must be at least one.
Vec3 Middle(std::span<const Vec3> points)
{
    Vec3 sum;
    for (const Vec3 point : points)
        sum += point;
    return sum / static_cast<float>(points.size());
}

/// Metres in the face's plane: u level, v up the slope.
Vec2 PlanarUv(Vec3 point, Vec3 normal)
{
    // A nearly level face has no usable horizontal direction across its slope, so x and z serve as
    // uv directly.
    if (std::abs(normal.y) > 0.999f)
        return {point.x, point.z};
    const Vec3 across = Direction({-normal.z, 0, normal.x});
    return {Dot(point, across), Dot(point, Cross(across, normal))};
}

} // namespace

MeshBuilder::Scope::Scope(MeshBuilder& owner) : builder(owner) {}

// Restores the whole state that At saved, so tint, slot and ground shade set inside the scope end
// with it too. Scopes must close in the reverse order of opening, and one that is not kept in a
// variable ends with its statement.
MeshBuilder::Scope::~Scope()
{
    builder.state = builder.outerStates.back();
    builder.outerStates.pop_back();
}

MeshBuilder::Scope MeshBuilder::At(Vec3 position, Quat rotation, Vec3 scale)
{
    outerStates.push_back(state);
    // The new axes are built from the outer ones, so scopes nest: a point is scaled, then rotated,
    // then carried through the outer frame. The position is measured in the outer frame as well,
    // untouched by the new rotation and scale.
    const std::array<Vec3, 3> outer = state.axes;
    const Vec3 x = Through(outer, rotation * Vec3{scale.x, 0, 0});
    const Vec3 y = Through(outer, rotation * Vec3{0, scale.y, 0});
    const Vec3 z = Through(outer, rotation * Vec3{0, 0, scale.z});
    state.origin += Through(outer, position);
    state.axes = {x, y, z};
    // A negative triple product means an odd number of flipped axes. Connect reads this to turn
    // the triangles round.
    state.mirrored = Dot(Cross(x, y), z) < 0;
    const float sense = state.mirrored ? -1 : 1;
    // Normals need cross products of the axes to stay perpendicular under uneven scale. With a
    // scale of {2, 1, 1} the normal {1, 1, 0} becomes {1, 2, 0}, whereas the plain axes would give
    // {2, 1, 0}. The sign undoes the flip that mirroring brings into the products, and Vertex
    // takes care of the length.
    state.normalAxes = {Cross(y, z) * sense, Cross(z, x) * sense, Cross(x, y) * sense};
    return Scope(*this);
}

MeshBuilder::Scope MeshBuilder::At(Vec3 position, float yawDegrees, float scale)
{
    return At(position, Quat::Euler(0, yawDegrees, 0), {scale, scale, scale});
}

MeshBuilder::Scope MeshBuilder::MirroredInX()
{
    return At({}, Quat{}, {-1, 1, 1});
}

MeshBuilder& MeshBuilder::Tint(Color color)
{
    state.tint = color;
    return *this;
}

MeshBuilder& MeshBuilder::Slot(size_t slot)
{
    state.slot = slot;
    return *this;
}

MeshBuilder& MeshBuilder::Use(Surface surface, Color tint)
{
    return Slot(static_cast<size_t>(surface)).Tint(tint);
}

// Darkens vertices near y = 0 by the factor and fades back to full colour at the height. The
// height must be above zero, because Vertex divides by it.
MeshBuilder& MeshBuilder::GroundShade(float factor, float height)
{
    state.groundShade = factor;
    state.groundShadeHeight = height;
    return *this;
}

uint32_t MeshBuilder::Vertex(Vec3 position, Vec3 normal, Vec2 uv, Color color)
{
    // Uses the height within the current scope, before its axes and origin apply. With a factor of
    // 0.6 and a height of 2, a vertex at y = 0.5 has risen 0.25 and is shaded by 0.7.
    const float risen = std::clamp(position.y / state.groundShadeHeight, 0.0f, 1.0f);
    data.positions.push_back(state.origin + Through(state.axes, position));
    data.normals.push_back(Direction(Through(state.normalAxes, normal)));
    data.uvs.push_back(uv);
    data.colors.emplace_back(color.Shaded(std::lerp(state.groundShade, 1.0f, risen)));
    return static_cast<uint32_t>(data.positions.size() - 1);
}

void MeshBuilder::Connect(uint32_t a, uint32_t b, uint32_t c, size_t slot)
{
    // Slots below the new one may stay empty: slot 3 in a fresh mesh makes four lists. This keeps
    // a submesh's index equal to its material's place in the palette.
    if (data.submeshes.size() <= slot)
        data.submeshes.resize(slot + 1);
    // Mirroring reverses the winding, so two corners are swapped to keep the triangle facing along
    // its normal.
    if (state.mirrored)
        std::swap(b, c);
    data.submeshes[slot].insert(data.submeshes[slot].end(), {a, b, c});
}

// Draws a fan from the first corner, so the corners must form a convex face, and their order
// decides which side it faces. A quad becomes the triangles 0, 1, 2 and 0, 2, 3. Each face has
// vertices of its own, which keeps its edges hard. Given uvs must match the corners one to one.
MeshBuilder& MeshBuilder::Face(std::span<const Vec3> corners, std::span<const Vec2> uvs)
{
    const Vec3 area = AreaVector(corners);
    // Fewer than three corners, or corners on one line, have no normal and add nothing.
    if (Dot(area, area) == 0)
        return *this;

    const Vec3 normal = Direction(area);
    const auto first = static_cast<uint32_t>(VertexCount());
    for (size_t i = 0; i < corners.size(); ++i)
        Vertex(corners[i], normal, uvs.empty() ? PlanarUv(corners[i], normal) : uvs[i], state.tint);
    for (uint32_t i = 2; i < corners.size(); ++i)
        Connect(first, first + i - 1, first + i, state.slot);
    return *this;
}

MeshBuilder& MeshBuilder::Triangle(Vec3 a, Vec3 b, Vec3 c)
{
    return Face(std::array{a, b, c});
}

MeshBuilder& MeshBuilder::Quad(Vec3 a, Vec3 b, Vec3 c, Vec3 d)
{
    return Face(std::array{a, b, c, d});
}

// The corners run from the viewer's bottom left to top left, top right and bottom right, which
// makes the panel face +z. A size of {2, 1} starts at x = +1, y = -0.5 from the centre, and uvMin
// lands there.
MeshBuilder& MeshBuilder::Panel(Vec3 center, Vec2 size, Vec2 uvMin, Vec2 uvMax)
{
    // Seen from +z, the picture's right is -x.
    const Vec3 right{-size.x / 2, 0, 0};
    const Vec3 up{0, size.y / 2, 0};
    return Face(std::array{center - right - up, center - right + up, center + right + up,
                           center + right - up},
                std::array{uvMin, Vec2{uvMin.x, uvMax.y}, uvMax, Vec2{uvMax.x, uvMin.y}});
}

MeshBuilder& MeshBuilder::Plate(const Outline& figure, Vec3 origin)
{
    Ring ring;
    for (const Vec2 corner : figure)
        ring.push_back(origin + Vec3{corner.x, corner.y, 0});
    Cap(ring, {0, 0, 1});
    return *this;
}

// The outline's second coordinate becomes z. Cap makes the figure face up whichever way the
// outline runs.
MeshBuilder& MeshBuilder::Floor(const Outline& figure, float y)
{
    Ring ring;
    for (const Vec2 corner : figure)
        ring.push_back({corner.x, y, corner.y});
    Cap(ring, {0, 1, 0});
    return *this;
}

// Fills a flat ring so that it faces outward, of which only the direction counts. It triangulates
// the outline because Face's fan would spill over the edge of a concave one.
void MeshBuilder::Cap(const Ring& ring, Vec3 outward)
{
    const Vec3 area = AreaVector(ring);
    if (Dot(area, area) < 1e-20f)
        return;

    // A ring that runs against outward gets its normal negated here and the last two corners of
    // each triangle swapped below, so that normal and winding agree.
    const bool reversed = Dot(area, outward) < 0;
    const Vec3 normal = Direction(reversed ? -area : area);
    const auto first = static_cast<uint32_t>(VertexCount());
    Outline flat;
    for (const Vec3 point : ring) {
        flat.push_back(PlanarUv(point, normal));
        Vertex(point, normal, flat.back(), state.tint);
    }
    const std::vector<uint32_t> corners = Outlines::Triangulate(flat);
    for (size_t i = 0; i < corners.size(); i += 3) {
        Connect(first + corners[i], first + corners[i + (reversed ? 2 : 1)],
                first + corners[i + (reversed ? 1 : 2)], state.slot);
    }
}

// Joins neighbouring rows with quads; every row must be as wide as the first. A closed skin also
// joins the last column to the first. Flat shading gives each quad its own vertices through Face,
// while smooth shading first sums normals per point and then shares the vertices between quads.
void MeshBuilder::Skin(const std::vector<Ring>& rows, Shading shading, bool closed)
{
    const size_t width = rows.front().size();
    const size_t spans = closed ? width : width - 1;
    const auto point = [&](size_t row, size_t column) { return rows[row][column % width]; };
    const auto cell = [&](size_t row, size_t column) {
        return std::array{point(row, column), point(row, column + 1), point(row + 1, column + 1),
                          point(row + 1, column)};
    };

    std::vector<Vec3> normals(rows.size() * width);
    for (size_t row = 0; row + 1 < rows.size(); ++row) {
        for (size_t column = 0; column < spans; ++column) {
            if (shading == Shading::Flat) {
                Face(cell(row, column));
                continue;
            }
            const Vec3 area = AreaVector(cell(row, column));
            // Unit length lets small and large quads weigh the same. A collapsed quad adds zero,
            // where Direction would have added an upward normal.
            const Vec3 normal = Dot(area, area) > 0 ? Direction(area) : area;
            for (const size_t touched : {row, row + 1}) {
                normals[touched * width + column] += normal;
                // The wrap brings the last quad of a closed skin back to column 0, so no crease
                // shows at the seam.
                normals[touched * width + (column + 1) % width] += normal;
            }
        }
    }
    if (shading == Shading::Flat)
        return;

    const auto first = static_cast<uint32_t>(VertexCount());
    for (size_t row = 0; row < rows.size(); ++row) {
        // A row that has shrunk to a pole shares one normal.
        const auto rowNormals = std::span(normals).subspan(row * width, width);
        if (std::ranges::all_of(rows[row], [&](Vec3 p) { return p == rows[row][0]; }))
            std::ranges::fill(rowNormals, Middle(rowNormals));
        // A closed ring of 8 points gets 9 vertices per row. The ninth repeats the first point
        // with u = 1, since otherwise the last quad would run its picture backwards from 7/8 to 0.
        for (size_t column = 0; column <= spans; ++column) {
            const Vec2 uv{static_cast<float>(column) / static_cast<float>(spans),
                          static_cast<float>(row) / static_cast<float>(rows.size() - 1)};
            Vertex(point(row, column), rowNormals[column % width], uv, state.tint);
        }
    }
    for (size_t row = 0; row + 1 < rows.size(); ++row) {
        for (size_t column = 0; column < spans; ++column) {
            // Rows lie spans + 1 vertices apart. With 8 spans, row 1 and column 2 give low = first
            // + 11 and high = first + 20.
            const auto low = static_cast<uint32_t>(first + row * (spans + 1) + column);
            const auto high = static_cast<uint32_t>(low + spans + 1);
            const auto corners = cell(row, column);
            // Where a row has shrunk to a point, one of the quad's two triangles has no area and
            // is left out.
            if (corners[0] != corners[1])
                Connect(low, low + 1, high + 1, state.slot);
            if (corners[2] != corners[3])
                Connect(low, high + 1, high, state.slot);
        }
    }
}

// Faces the side given by the column direction crossed with the row direction: columns along +x
// and rows along +y face +z.
MeshBuilder& MeshBuilder::Sheet(const std::vector<Ring>& rows, Shading shading)
{
    Skin(rows, shading, false);
    return *this;
}

// Accepts rings wound either way and listed from either end, and turns them so that the skin faces
// outward. At least one ring is needed.
MeshBuilder& MeshBuilder::Loft(const std::vector<Ring>& rings, Shading shading, bool capped)
{
    float volume = 0;
    for (size_t i = 0; i + 1 < rings.size(); ++i) {
        // Adds up a signed measure of volume, positive when the rings wind around the direction of
        // travel. Two unit squares 3 metres apart give (2 + 2) * 3 = 12, or -12 when wound the
        // other way.
        volume += Dot(AreaVector(rings[i]) + AreaVector(rings[i + 1]),
                      Middle(rings[i + 1]) - Middle(rings[i]));
    }
    std::vector<Ring> outward = rings;
    if (volume < 0) {
        // Reverses the points within each ring but not the order of the rings, so v still runs
        // from the first ring to the last.
        for (Ring& ring : outward)
            std::ranges::reverse(ring);
    }
    Skin(outward, shading, true);
    if (capped) {
        // The rings now wind around the path, so the first cap faces back against its area vector
        // and the last along it. An end that tapers to a point has no area, and Cap skips it.
        Cap(outward.front(), -AreaVector(outward.front()));
        Cap(outward.back(), AreaVector(outward.back()));
    }
    return *this;
}

// Copies a finished part through the current scope, so its transform and ground shade apply, and
// the tint multiplies the part's own colours. A part without colours counts as white, but normals
// are required for each position. Triangles keep the part's slots; the current slot is ignored.
MeshBuilder& MeshBuilder::Append(const MeshData& part)
{
    const auto first = static_cast<uint32_t>(VertexCount());
    for (size_t i = 0; i < part.positions.size(); ++i) {
        const Color own = part.colors.empty() ? Color::Grey(1) : part.colors[i].ToColor();
        const Color tint = state.tint;
        Vertex(part.positions[i], part.normals[i], part.uvs.empty() ? Vec2{} : part.uvs[i],
               {own.r * tint.r, own.g * tint.g, own.b * tint.b, own.a * tint.a});
    }
    for (size_t slot = 0; slot < part.submeshes.size(); ++slot) {
        const std::vector<uint32_t>& corners = part.submeshes[slot];
        for (size_t i = 0; i < corners.size(); i += 3)
            Connect(first + corners[i], first + corners[i + 1], first + corners[i + 2], slot);
    }
    return *this;
}

MeshData MeshBuilder::Finish(size_t slots)
{
    // Pads with empty submeshes up to the requested number but never drops one that is in use.
    data.submeshes.resize(std::max(slots, data.submeshes.size()));
    // Hands the data over and leaves the builder's mesh empty, while its state, such as tint and
    // slot, stays as it was.
    return std::exchange(data, {});
}

} // namespace Zolvan
