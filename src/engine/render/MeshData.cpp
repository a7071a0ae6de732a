/*
 * Measures, shades and joins plain triangle lists. The length of the positions sets the vertex
 * count, and the normals, colours and texture coordinates are padded to it when meshes are joined.
 */
#include "engine/render/MeshData.h"

namespace Zolvan {
namespace {

/// Joins an optional per-vertex list, filling in for the side that lacks it.
template <class T>
void AppendOptional(std::vector<T>& list, size_t count, const std::vector<T>& added,
                    size_t addedCount, const T& filler)
{
    if (list.empty() && added.empty())
        return;
    // With 3 vertices that lack colours and 2 added ones that have them, this puts in 3 fillers
    // and the insert completes the list. The other way round, the last resize adds the fillers.
    list.resize(count, filler);
    list.insert(list.end(), added.begin(), added.end());
    list.resize(count + addedCount, filler);
}

} // namespace

size_t MeshData::TriangleCount() const
{
    size_t indices = 0;
    for (const auto& submesh : submeshes)
        indices += submesh.size();
    return indices / 3;
}

Bounds MeshData::ComputeBounds() const
{
    if (positions.empty())
        return {};
    Bounds bounds = Bounds::Empty();
    for (const Vec3 position : positions)
        bounds.Include(position);
    return bounds;
}

void MeshData::RecomputeNormals()
{
    // A vertex that no triangle uses keeps this zero sum and ends as Vec3::Up.
    normals.assign(positions.size(), Vec3::Zero);
    for (const auto& indices : submeshes) {
        for (size_t i = 0; i + 2 < indices.size(); i += 3) {
            const Vec3 first = positions[indices[i]];
            // The cross product is as long as twice the triangle's area, so larger triangles weigh
            // more in the sum without a separate factor.
            const Vec3 area =
                Cross(positions[indices[i + 1]] - first, positions[indices[i + 2]] - first);
            for (size_t corner = i; corner < i + 3; ++corner)
                normals[indices[corner]] += area;
        }
    }
    // Not Normalized(): the triangles of an eyelid are smaller than what that calls zero.
    for (Vec3& normal : normals)
        normal = normal.Length() > 0 ? normal / normal.Length() : Vec3::Up;
}

void MeshData::Append(const MeshData& other, const Mat4& transform)
{
    // Taken before the positions grow, as it is the offset for the added indices.
    const size_t first = positions.size();
    const size_t added = other.positions.size();
    const Vec3 x = transform.columns[0].XYZ();
    const Vec3 y = transform.columns[1].XYZ();
    const Vec3 z = transform.columns[2].XYZ();
    // Negative when the axes change handedness. A scale of (-1, 1, 1) gives Cross(x, y) = (0, 0,
    // -1), whose dot product with z is -1.
    const bool mirrored = Dot(Cross(x, y), z) < 0;

    for (const Vec3 position : other.positions)
        positions.push_back(transform.TransformPoint(position));
    AppendOptional(uvs, first, other.uvs, added, {});
    AppendOptional(colors, first, other.colors, added, {});
    AppendOptional(normals, first, other.normals, added, Vec3::Up);
    // The inverse transpose keeps normals perpendicular to their surface under uneven scaling.
    const Mat4 normalTransform = transform.Inverse().Transposed();
    for (size_t i = 0; i < other.normals.size(); ++i)
        normals[first + i] = normalTransform.TransformVector(other.normals[i]).Normalized();

    submeshes.resize(std::max(submeshes.size(), other.submeshes.size()));
    for (size_t slot = 0; slot < other.submeshes.size(); ++slot) {
        const auto& indices = other.submeshes[slot];
        for (size_t i = 0; i + 2 < indices.size(); i += 3) {
            // Mirroring turns the winding round, so the last two corners trade places: with
            // `first` 10, the triangle 4, 5, 6 goes in as 14, 16, 15.
            for (const int corner : {0, mirrored ? 2 : 1, mirrored ? 1 : 2})
                submeshes[slot].push_back(uint32_t(first) + indices[i + corner]);
        }
    }
}

} // namespace Zolvan
