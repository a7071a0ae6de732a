#pragma once

#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

namespace Zolvan {

/// Draws a ribbon through points, turned to face the camera.
class LineRenderer final : public Renderer {
public:
    std::vector<Vec3> points;
    /// Whether the points are in the world or in the object's own frame.
    bool worldSpace = true;
    bool closed = false;
    /// Metres.
    float startWidth = 0.1f;
    float endWidth = 0.1f;
    Color startColor{1, 1, 1, 1};
    Color endColor{1, 1, 1, 1};

    Bounds WorldBounds() const override;

private:
    const std::shared_ptr<Mesh>& MeshFor(const CameraView& view) override;
    bool FacesCamera() const override { return true; }
    Vec3 WorldPoint(size_t index) const;

    std::shared_ptr<Mesh> ribbon;
};

} // namespace Zolvan
