#pragma once

#include "engine/render/CameraView.h"
#include "engine/render/gl/FrameUniforms.h"
#include "engine/render/gl/GlObject.h"

#include <span>

namespace Zolvan {

/// The sun's depth map: up to two cascades side by side, each a box around a slice of the view.
class ShadowMap {
public:
    struct Cascade {
        /// From world offsets relative to the camera into the cascade's clip space.
        Mat4 projection;

        bool Holds(const Bounds& relativeToCamera) const;
    };

    /// Places the cascades and writes what the shaders need to read them. With `wanted` false, or
    /// shadows off, there are none.
    void Fit(const CameraView& view, bool wanted, FrameUniforms& frame);
    std::span<const Cascade> Cascades() const { return {cascades, count}; }

    /// Makes the cascade the target of drawing. The first clears the map.
    void Begin(size_t cascade) const;
    void BindForReading() const;

private:
    void Allocate(int texels);

    Cascade cascades[2];
    size_t count = 0;
    int resolution = 0;
    GlObject depth;
    GlObject framebuffer;
};

} // namespace Zolvan
