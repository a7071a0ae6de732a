#pragma once

#include "engine/render/gl/GlObject.h"

namespace Zolvan {

/// A picture to draw into, with depth, that ends up in textures.
class RenderTarget {
public:
    /// Does nothing when it has that size and that many samples already.
    void Resize(int newWidth, int newHeight, int wantedSamples);

    void Bind() const;
    /// Makes what was drawn readable through the textures, and leaves it bound for reading.
    void Resolve(bool withDepth) const;

    int Width() const { return width; }
    int Height() const { return height; }
    /// The one that holds the textures.
    GLuint Framebuffer() const { return framebuffer; }
    GLuint ColorTexture() const { return color; }
    GLuint DepthTexture() const { return depth; }

private:
    int width = 0;
    int height = 0;
    int samples = 0;
    GlObject color;
    GlObject depth;
    GlObject framebuffer;
    /// Empty without multisampling.
    GlObject sampledColor;
    GlObject sampledDepth;
    GlObject sampledFramebuffer;
};

/// A clamped texture for a framebuffer to draw into. It is left bound.
GlObject CreateAttachment(GLenum format, GLint filter, int width, int height, int levels = 1);

} // namespace Zolvan
