#pragma once

#include "engine/render/Graphics.h"
#include "engine/render/gl/GpuAssets.h"
#include "engine/render/gl/Programs.h"

namespace Zolvan {

/// Draws the interface's batches over the bound framebuffer.
class OverlayRenderer {
public:
    OverlayRenderer(GpuAssets& assets, Programs& programs, Graphics::FrameStatistics& statistics);

    void Draw(Vec2 screenSize);

private:
    void Upload();

    GpuAssets& assets;
    Programs& programs;
    Graphics::FrameStatistics& statistics;

    GlObject layout{GlObject::Kind::VertexArray};
    GlObject vertices{GlObject::Kind::Buffer};
    GlObject indices{GlObject::Kind::Buffer};
    uint64_t uploadedRevision = 0;
    /// Stands in for a texture that is still being built, or for none.
    Texture clear{"Clear", Bitmap::Filled(1, 1, {0, 0, 0, 0}), {TextureFilter::Nearest}};
    Texture white{"White", Bitmap::Filled(1, 1, {}), {TextureFilter::Nearest}};
};

} // namespace Zolvan
