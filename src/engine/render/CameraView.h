#pragma once

#include "engine/core/Bounds.h"
#include "engine/core/Mat4.h"

namespace Zolvan {

class Camera;

/// A camera's geometry, worked out once for a frame.
struct CameraView {
    Vec3 position;
    Vec3 right;
    Vec3 up;
    Vec3 forward;
    /// Half the width and height of the view at distance 1.
    Vec2 halfExtent;
    float nearClip = 0;
    float farClip = 0;
    uint32_t layerMask = 0;
    bool occlusionCulling = false;
    /// From world offsets relative to `position` into clip space.
    Mat4 viewProjection;

    explicit CameraView(const Camera& camera);

    /// May answer true for a box just outside a corner of the view.
    bool Sees(const Bounds& box) const;

private:
    /// Of the four sides, pointing inwards.
    Vec3 sideNormals[4];
};

} // namespace Zolvan
