#pragma once

#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

namespace Zolvan {

/// Draws a rigid mesh at its object.
class MeshRenderer final : public Renderer {
public:
    std::shared_ptr<Mesh> mesh;

    /// Adds a renderer of that mesh to the object.
    static MeshRenderer& AddTo(SceneObject& object, std::shared_ptr<Mesh> mesh,
                               MaterialList materials);

    Bounds WorldBounds() const override;

private:
    const std::shared_ptr<Mesh>* BoundingMesh() const override { return &mesh; }
    const std::shared_ptr<Mesh>& MeshFor(const CameraView&) override { return mesh; }
};

} // namespace Zolvan
