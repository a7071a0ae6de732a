/*
 * Draws one camera's view into a target and can then show the result in a framebuffer. Draw first
 * prepares everything on the CPU, uploads one uniform block, and then renders the shadow cascades,
 * the fog's backdrop and the main picture. Cull runs the visibility step and an estimate without
 * drawing. The passes share GL state, so their order matters, and counts and times add up in the
 * shared statistics.
 */
#include "engine/render/gl/ViewRenderer.h"

#include "engine/render/Camera.h"
#include "engine/render/RenderQuality.h"

#include <chrono>

namespace Zolvan {
namespace {

/// Adds the time that it exists to a sum of milliseconds.
class Stopwatch {
public:
    explicit Stopwatch(double& sum) : sum(sum) {}
    ~Stopwatch() { sum += std::chrono::duration<double, std::milli>(Now() - start).count(); }

private:
    static std::chrono::steady_clock::time_point Now() { return std::chrono::steady_clock::now(); }

    double& sum;
    std::chrono::steady_clock::time_point start = Now();
};

} // namespace

// The references are kept, so what they refer to must outlive the renderer.
ViewRenderer::ViewRenderer(GpuAssets& assets, Programs& programs,
                           Graphics::FrameStatistics& statistics)
    : assets(assets), programs(programs), statistics(statistics),
      draws(assets, programs, statistics)
{
}

void ViewRenderer::Gather(const CameraView& view)
{
    // Meshes are prepared through the callback while the set is gathered. The set can hold entries
    // out of view, so the count below takes only those flagged as in view.
    visible.Gather(view,
                   [this](const std::shared_ptr<Mesh>& mesh) { return assets.Prepare(mesh); });
    statistics.visibleRenderers +=
        int(std::ranges::count(visible.Entries(), true, &VisibleSet::Entry::inView));
}

void ViewRenderer::Cull(const Camera& camera)
{
    const Stopwatch stopwatch(statistics.prepareMs);
    const CameraView view(camera);
    Gather(view);
    draws.Estimate(visible, view);
}

void ViewRenderer::Draw(const Camera& camera, const RenderTarget& target)
{
    const CameraView view(camera);
    FrameUniforms frame;
    {
        // The inner block ends the timing before any GL drawing. Lighting comes first because it
        // decides whether the sun casts shadows, and the draw list needs both lighting and
        // shadows.
        const Stopwatch stopwatch(statistics.prepareMs);
        Gather(view);
        lighting.Gather(view, frame);
        // A view into a texture shows a model on its own, with nothing for shadows to fall on.
        shadows.Fit(view, lighting.SunCastsShadows() && !camera.target, frame);
        draws.Build(visible, view, lighting, shadows, frame);
        frame.pixelSize = {1.0f / target.Width(), 1.0f / target.Height()};
    }
    // This also binds the buffer to the general uniform target, which the upload below writes to.
    glBindBufferBase(GL_UNIFORM_BUFFER, Binding::Frame, frameBlock);
    glBufferData(GL_UNIFORM_BUFFER, sizeof frame, &frame, GL_DYNAMIC_DRAW);

    glDepthFunc(GL_LEQUAL);
    for (size_t i = 0; i < shadows.Cascades().size(); ++i) {
        shadows.Begin(i);
        draws.DrawShadows(i, shadows.Cascades()[i].projection);
    }

    // From here on sky.frag shows the moon and the stars.
    const uint32_t skyFeatures = frame.night > 0.6f ? Feature::Dark : 0;
    // Needed only when fog starts within the view: a start of 900 with a far plane at 800 skips
    // it. It binds its own target, so it must come before the main one is bound.
    if (frame.fogScale > 0 && frame.fogStart < frame.farClip)
        DrawBackdrop(target, skyFeatures);
    target.Bind();
    shadows.BindForReading();
    // Clearing depth obeys this mask, and CoverView leaves it off.
    glDepthMask(GL_TRUE);
    glClearColor(camera.background.r, camera.background.g, camera.background.b,
                 camera.background.a);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    draws.DrawOpaque();
    // After the solid surfaces, so the depth test can reject hidden sky, and before blended ones,
    // which need it behind them.
    if (camera.clear == CameraClear::Sky) {
        glEnable(GL_DEPTH_TEST);
        CoverView(*Shader::Find(Shaders::WorldSky), skyFeatures);
    }
    draws.DrawBlended();
    target.Resolve(camera.depth || camera.depthAndNormals);
}

void ViewRenderer::Show(const Camera& camera, const RenderTarget& picture, GLuint framebuffer,
                        Vec2 size)
{
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glViewport(0, 0, int(size.x), int(size.y));
    glDisable(GL_DEPTH_TEST);
    glActiveTexture(GL_TEXTURE0 + Binding::SecondTexture);
    glBindTexture(GL_TEXTURE_2D, picture.DepthTexture());
    // Colour is bound last so that unit 0 stays active for the filter and mipmap calls below.
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, picture.ColorTexture());

    // An effect runs only when the camera also provides depth and normals; otherwise the picture
    // is simply copied.
    const bool effect = camera.postEffect && camera.depthAndNormals;
    const bool rich = effect && RenderQuality::Current().cornerShadeAndGlow;
    // The glow is read from the picture's mip levels.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                    rich ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR);
    if (rich)
        glGenerateMipmap(GL_TEXTURE_2D);
    CoverView(effect ? camera.postEffect->GetShader() : Programs::Copy, rich ? Feature::Detail : 0);
}

void ViewRenderer::DrawBackdrop(const RenderTarget& target, uint32_t skyFeatures)
{
    constexpr int Reduction = 8; // Clouds are soft, and without a GPU they are dear.
    // Adding 1 keeps tiny targets from rounding to zero; 1920 by 1080 gives 241 by 136.
    backdrop.Resize(target.Width() / Reduction + 1, target.Height() / Reduction + 1, 0);
    backdrop.Bind();
    glDisable(GL_DEPTH_TEST);
    CoverView(Programs::Backdrop, skyFeatures);
    // The backdrop stays bound on its own unit for the draws that follow.
    glActiveTexture(GL_TEXTURE0 + Binding::Backdrop);
    glBindTexture(GL_TEXTURE_2D, backdrop.ColorTexture());
    glActiveTexture(GL_TEXTURE0);
}

void ViewRenderer::CoverView(const Shader& shader, uint32_t features)
{
    const Program& program = programs.Get(shader, features);
    // A program that failed to link skips the pass and leaves the GL state as it was.
    if (!program.linked)
        return;
    // These stay off afterwards, so later passes must set what they need. The depth test is left
    // to the caller.
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    glDepthMask(GL_FALSE);
    glUseProgram(program.object);
    glBindVertexArray(emptyLayout);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    ++statistics.drawCalls;
}

} // namespace Zolvan
