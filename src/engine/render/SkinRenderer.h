#pragma once

#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

#include <span>

namespace Zolvan {

/// Draws a mesh bent by bones and blend shapes.
class SkinRenderer final : public Renderer {
public:
    std::shared_ptr<Mesh> mesh;
    /// In the order of the mesh's bind poses. A missing bone leaves its vertices at rest.
    std::vector<Ref<SceneObject>> bones;
    /// The frame of `localBounds`; the renderer's own object when empty.
    Ref<SceneObject> rootBone;
    /// Holds every pose. The mesh's bounds at rest serve when it is not set.
    std::optional<Bounds> localBounds;
    /// How many of a vertex's weights count, 1 to 4.
    int bonesPerVertex = 4;
    /// 0 to 100 for each of the mesh's blend shapes.
    std::array<float, MeshData::MaximumBlendShapes> blendWeights{};
    /// For a figure that is seen from afar: all slots take one draw, each in its own colour but
    /// otherwise as the first, which must be opaque.
    bool singleDraw = false;

    Bounds WorldBounds() const override;

    /// The mesh in its present pose, in the frame of the renderer's object, without bones.
    MeshData Bake() const;
    /// Its positions and normals alone, into memory that the caller keeps. Needs a mesh.
    void BakeInto(MeshData& baked) const;

    /// Fills one matrix a bone, from the mesh at rest to the posed mesh; returns how many.
    size_t PoseMatrices(std::span<Mat4, MeshData::MaximumBones> matrices) const;

private:
    const std::shared_ptr<Mesh>* BoundingMesh() const override
    {
        return localBounds ? nullptr : &mesh;
    }
    const std::shared_ptr<Mesh>& MeshFor(const CameraView&) override { return mesh; }
    const SkinRenderer* AsSkin() const override { return this; }
};

} // namespace Zolvan
