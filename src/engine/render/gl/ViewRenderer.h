#pragma once

#include "engine/render/gl/DrawList.h"

namespace Zolvan {

class Camera;

/// Draws what one camera sees: shadows, solid surfaces, the sky, then whatever blends.
class ViewRenderer {
public:
    ViewRenderer(GpuAssets& assets, Programs& programs, Graphics::FrameStatistics& statistics);

    /// Only works out what is visible.
    void Cull(const Camera& camera);
    void Draw(const Camera& camera, const RenderTarget& target);

    /// Copies what was drawn last to the whole of a framebuffer, through the camera's
    /// post effect when it has one.
    void Show(const Camera& camera, const RenderTarget& picture, GLuint framebuffer, Vec2 size);

private:
    void Gather(const CameraView& view);
    void DrawBackdrop(const RenderTarget& target, uint32_t skyFeatures);
    void CoverView(const Shader& shader, uint32_t features = 0);

    GpuAssets& assets;
    Programs& programs;
    Graphics::FrameStatistics& statistics;

    VisibleSet visible;
    ViewLighting lighting;
    ShadowMap shadows;
    DrawList draws;
    /// The sky that the fog fades into, at a fraction of the view's size.
    RenderTarget backdrop;
    GlObject frameBlock{GlObject::Kind::Buffer};
    /// For the triangle that covers the view, which has no vertex data.
    GlObject emptyLayout{GlObject::Kind::VertexArray};
};

} // namespace Zolvan
