#include "engine/render/MeshData.h"

#include <meshoptimizer.h>

namespace Zolvan {
namespace {

/// Joins an optional per-vertex list, filling in for the side that lacks it.
template <class T>
void AppendOptional(std::vector<T>& list, size_t count, const std::vector<T>& added,
                    size_t addedCount, const T& filler)
{
    if (list.empty() && added.empty())
        return;
    list.resize(count, filler);
    list.insert(list.end(), added.begin(), added.end());
    list.resize(count + addedCount, filler);
}

template <class T>
std::vector<T> Picked(const std::vector<T>& list, const std::vector<uint32_t>& kept)
{
    std::vector<T> picked;
    if (list.empty())
        return picked;
    picked.reserve(kept.size());
    for (const uint32_t vertex : kept)
        picked.push_back(list[vertex]);
    return picked;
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
    normals.assign(positions.size(), Vec3::Zero);
    for (const auto& indices : submeshes) {
        for (size_t i = 0; i + 2 < indices.size(); i += 3) {
            const Vec3 first = positions[indices[i]];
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
    const size_t first = positions.size();
    const size_t added = other.positions.size();
    const Vec3 x = transform.columns[0].XYZ();
    const Vec3 y = transform.columns[1].XYZ();
    const Vec3 z = transform.columns[2].XYZ();
    const bool mirrored = Dot(Cross(x, y), z) < 0;

    for (const Vec3 position : other.positions)
        positions.push_back(transform.TransformPoint(position));
    AppendOptional(uvs, first, other.uvs, added, {});
    AppendOptional(colors, first, other.colors, added, {});
    AppendOptional(normals, first, other.normals, added, Vec3::Up);
    const Mat4 normalTransform = transform.Inverse().Transposed();
    for (size_t i = 0; i < other.normals.size(); ++i)
        normals[first + i] = normalTransform.TransformVector(other.normals[i]).Normalized();

    submeshes.resize(std::max(submeshes.size(), other.submeshes.size()));
    for (size_t slot = 0; slot < other.submeshes.size(); ++slot) {
        const auto& indices = other.submeshes[slot];
        for (size_t i = 0; i + 2 < indices.size(); i += 3) {
            for (const int corner : {0, mirrored ? 2 : 1, mirrored ? 1 : 2})
                submeshes[slot].push_back(uint32_t(first) + indices[i + corner]);
        }
    }
}

MeshData MeshData::Simplified(float ratio, float tolerance) const
{
    constexpr uint32_t Unused = ~0u;
    MeshData coarse;
    std::vector<uint32_t> renumbered(positions.size(), Unused);
    std::vector<uint32_t> kept;

    for (const auto& indices : submeshes) {
        auto& reduced = coarse.submeshes.emplace_back(indices.size());
        if (indices.empty())
            continue;
        const size_t wanted = size_t(indices.size() / 3 * ratio) * 3;
        reduced.resize(meshopt_simplify(reduced.data(), indices.data(), indices.size(),
                                        &positions[0].x, positions.size(), sizeof(Vec3), wanted,
                                        tolerance, 0, nullptr));
        for (uint32_t& index : reduced) {
            if (renumbered[index] == Unused) {
                renumbered[index] = uint32_t(kept.size());
                kept.push_back(index);
            }
            index = renumbered[index];
        }
    }

    coarse.positions = Picked(positions, kept);
    coarse.normals = Picked(normals, kept);
    coarse.uvs = Picked(uvs, kept);
    coarse.colors = Picked(colors, kept);
    coarse.boneWeights = Picked(boneWeights, kept);
    coarse.bindPoses = bindPoses;
    for (const BlendShape& shape : blendShapes)
        coarse.blendShapes.push_back({shape.name, Picked(shape.offsets, kept)});
    return coarse;
}

} // namespace Zolvan
