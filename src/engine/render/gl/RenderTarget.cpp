/*
 * Keeps a framebuffer whose colour and depth are textures and, from two samples up, a second one
 * with multisampled buffers. Drawing goes to the second if it exists, and Resolve copies it into
 * the textures. Resize replaces everything at once, so texture and framebuffer names taken earlier
 * no longer hold after a change.
 */
#include "engine/render/gl/RenderTarget.h"

#include <algorithm>
#include <bit>

namespace Zolvan {
namespace {

GlObject AttachSamples(GLenum attachment, GLenum format, int samples, int width, int height)
{
    GlObject buffer(GlObject::Kind::Renderbuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
    return buffer;
}

} // namespace

GlObject CreateAttachment(GLenum format, GLint filter, int width, int height, int levels)
{
    GlObject texture(GlObject::Kind::Texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexStorage2D(GL_TEXTURE_2D, levels, format, width, height);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    return texture;
}

void RenderTarget::Resize(int newWidth, int newHeight, int wantedSamples)
{
    if (newWidth == width && newHeight == height && wantedSamples == samples)
        return;

    *this = {};
    width = newWidth;
    height = newHeight;
    // Keeps the number asked for, not the one granted, so that a wish above the driver's limit
    // does not rebuild the target on each call.
    samples = wantedSamples;
    // Room for a full chain by width: 800 gives 10 levels, from 800 down to 1. GL_LINEAR reads
    // only the first.
    color = CreateAttachment(GL_RGBA8, GL_LINEAR, width, height, std::bit_width(unsigned(width)));
    depth = CreateAttachment(GL_DEPTH_COMPONENT24, GL_NEAREST, width, height);
    glBindTexture(GL_TEXTURE_2D, 0);
    framebuffer = GlObject(GlObject::Kind::Framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, color, 0);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depth, 0);
    if (samples < 2)
        return;

    GLint mostSamples = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &mostSamples);
    const int granted = std::min(samples, mostSamples);
    sampledFramebuffer = GlObject(GlObject::Kind::Framebuffer);
    // AttachSamples attaches to whatever is bound, so this comes first.
    glBindFramebuffer(GL_FRAMEBUFFER, sampledFramebuffer);
    sampledColor = AttachSamples(GL_COLOR_ATTACHMENT0, GL_RGBA8, granted, width, height);
    sampledDepth = AttachSamples(GL_DEPTH_ATTACHMENT, GL_DEPTH_COMPONENT24, granted, width, height);
}

void RenderTarget::Bind() const
{
    glBindFramebuffer(GL_FRAMEBUFFER,
                      sampledFramebuffer.Valid() ? sampledFramebuffer : framebuffer);
    glViewport(0, 0, width, height);
}

void RenderTarget::Resolve(bool withDepth) const
{
    if (sampledFramebuffer.Valid()) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, sampledFramebuffer);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer);
        // A multisampled blit needs equal rectangles and matching formats, and depth allows only
        // GL_NEAREST.
        glBlitFramebuffer(0, 0, width, height, 0, 0, width, height,
                          GL_COLOR_BUFFER_BIT | (withDepth ? GL_DEPTH_BUFFER_BIT : 0), GL_NEAREST);
    }
    // Without samples the drawing is in the textures already, and binding is all that is left to
    // do.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer);
}

} // namespace Zolvan
