/*
 * Works out the bounds and the bone matrices of a skinned mesh, and can bend a copy of it on the
 * processor. Drawing and baking share PoseMatrices, so both see the same pose. BakeInto adds the
 * blend shapes first and then lets the bones move the result.
 */
#include "engine/render/SkinRenderer.h"

namespace Zolvan {

Bounds SkinRenderer::WorldBounds() const
{
    if (!mesh)
        return Bounds::Empty();
    if (!localBounds)
        return mesh->LocalBounds().Transformed(Object().LocalToWorld());
    return localBounds->Transformed((rootBone ? *rootBone : Object()).LocalToWorld());
}

size_t SkinRenderer::PoseMatrices(std::span<Mat4, MeshData::MaximumBones> matrices) const
{
    if (!mesh)
        return 0;

    // Going through the shared root keeps limbs steady far from the world's origin.
    const SceneObject& root = Object().Root();
    const Mat4 rootToMesh = Object().LocalToAncestor(root).Inverse();
    const std::vector<Mat4>& bindPoses = mesh->Data().bindPoses;
    const size_t count = std::min(bindPoses.size(), matrices.size());
    for (size_t i = 0; i < count; ++i) {
        const SceneObject* bone = i < bones.size() ? bones[i].Get() : nullptr;
        // A bone under another root has no path to the mesh through this one, so the last branch
        // goes by way of the world instead.
        if (!bone)
            matrices[i] = {};
        else if (bone->IsUnder(root))
            matrices[i] = rootToMesh * bone->LocalToAncestor(root) * bindPoses[i];
        else
            matrices[i] = Object().WorldToLocal() * bone->LocalToWorld() * bindPoses[i];
    }
    return count;
}

// Copies what a pose leaves alone and has BakeInto fill the rest. Without a mesh the result is
// empty.
MeshData SkinRenderer::Bake() const
{
    MeshData baked;
    if (!mesh)
        return baked;
    const MeshData& rest = mesh->Data();
    baked.uvs = rest.uvs;
    baked.colors = rest.colors;
    baked.submeshes = rest.submeshes;
    BakeInto(baked);
    return baked;
}

void SkinRenderer::BakeInto(MeshData& baked) const
{
    const MeshData& rest = mesh->Data();
    baked.positions = rest.positions;
    baked.normals = rest.normals;

    // Weights are percentages: 50 adds half of each offset. Normals take no part in the shapes.
    for (size_t shape = 0; shape < std::min(rest.blendShapes.size(), blendWeights.size());
         ++shape) {
        const std::vector<Vec3>& offsets = rest.blendShapes[shape].offsets;
        for (size_t i = 0; i < offsets.size(); ++i)
            baked.positions[i] += offsets[i] * (blendWeights[shape] / 100);
    }

    std::array<Mat4, MeshData::MaximumBones> pose;
    PoseMatrices(pose);
    // A mesh without bone weights skips this loop and keeps its shaped positions.
    for (size_t i = 0; i < rest.boneWeights.size(); ++i) {
        const BoneWeights& influences = rest.boneWeights[i];
        // Up merely fills in when the mesh has no normals; the sum made from it is then dropped.
        const Vec3 restNormal = rest.normals.empty() ? Vec3::Up : rest.normals[i];
        Vec3 position;
        Vec3 normal;
        float total = 0;
        for (int k = 0; k < Math::Clamp(bonesPerVertex, 1, 4); ++k) {
            const Mat4& matrix = pose.at(influences.bones[k]);
            position += matrix.TransformPoint(baked.positions[i]) * influences.weights[k];
            normal += matrix.TransformVector(restNormal) * influences.weights[k];
            total += influences.weights[k];
        }
        // Dividing by the total makes up for influences that were left out: of the weights 0.6,
        // 0.3 and 0.1, two bones per vertex count 0.9. A vertex without weight stays where it is,
        // which also avoids a division by zero.
        if (total <= 0)
            continue;
        baked.positions[i] = position / total;
        if (!baked.normals.empty())
            baked.normals[i] = normal.Normalized();
    }
}

} // namespace Zolvan
