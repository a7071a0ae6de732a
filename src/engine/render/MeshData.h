#pragma once

#include "engine/core/Bounds.h"
#include "engine/core/Mat4.h"
#include "engine/render/Color32.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace Zolvan {

/// The bones that move one vertex. The weights sum to 1.
struct BoneWeights {
    std::array<uint8_t, 4> bones{};
    std::array<float, 4> weights{1, 0, 0, 0};
};

/// A morph target: one offset for every vertex, reached at weight 100.
struct BlendShape {
    std::string name;
    std::vector<Vec3> offsets;
};

/// Plain geometry. Every per-vertex list is either empty or as long as `positions`.
///
/// A triangle (a, b, c) faces the side that Cross(b - a, c - a) points to, from where its corners
/// run clockwise.
struct MeshData {
    static constexpr size_t MaximumBones = 32;
    static constexpr size_t MaximumBlendShapes = 3;

    std::vector<Vec3> positions;
    std::vector<Vec3> normals;
    std::vector<Vec2> uvs;
    /// Multiplies the material's colour; white when empty.
    std::vector<Color32> colors;
    /// Three indices a triangle, one list for each material slot.
    std::vector<std::vector<uint32_t>> submeshes;

    std::vector<BoneWeights> boneWeights;
    /// For each bone, the matrix from the mesh's frame to the bone's frame at rest.
    std::vector<Mat4> bindPoses;
    std::vector<BlendShape> blendShapes;

    size_t TriangleCount() const;
    Bounds ComputeBounds() const;

    /// Gives every vertex the area-weighted normal of the triangles that share it.
    void RecomputeNormals();

    /// Adds the unskinned `other`, moved by `transform`, slot to slot. A mirroring transform keeps
    /// the faces outward.
    void Append(const MeshData& other, const Mat4& transform);
};

} // namespace Zolvan
