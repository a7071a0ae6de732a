/*
 * Draws a frame in the loop's Draw phase and shows it in the Present phase. DrawFrame takes the
 * enabled cameras that have a target first, then the main camera, and lays the overlay over the
 * result; the effort decides whether cameras are only culled, drawn small or drawn in full.
 * Pictures use the same camera drawing, but in full and into a target of their own, and a
 * background worker encodes and writes them. Settings changed for one drawing are put back when
 * its scope ends.
 */
#include "engine/render/gl/GraphicsDevice.h"

#include "engine/core/Environment.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/os/Window.h"
#include "engine/render/Camera.h"
#include "engine/render/PictureFile.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/gl/SoftwareRasteriser.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Objects.h"

#include <GLES2/gl2ext.h>

namespace Zolvan {
namespace {

/// The height of the world's picture when it is drawn small.
constexpr float SmallHeight = 450;

/// Changes a value until the end of the scope.
template <class T>
class Temporarily {
public:
    Temporarily(T& value, T during) : value(value), before(std::exchange(value, during)) {}
    ~Temporarily() { value = before; }

private:
    T& value;
    T before;
};

/// Leaves out what costs a software rasteriser the most and shows the least in a small picture.
RenderQuality Lightened(RenderQuality quality)
{
    quality.antialiasing = 0;
    quality.anisotropicFiltering = false;
    quality.cornerShadeAndGlow = false;
    quality.shadows = std::min(quality.shadows, ShadowQuality::Hard);
    // Zero still leaves one cascade: ShadowMap::Fit uses two from a setting of 2 upwards and one
    // below that.
    quality.shadowCascades = 0;
    quality.shadowResolution = std::min(quality.shadowResolution, 1024);
    quality.shadowDistance = std::min(quality.shadowDistance, 32.0f);
    quality.detailBias *= 0.6f;
    return quality;
}

/// The picture must be the one bound.
Bitmap ReadPixels(const RenderTarget& picture)
{
    Bitmap pixels = Bitmap::Filled(picture.Width(), picture.Height(), {});
    glReadPixels(0, 0, pixels.width, pixels.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.bytes.data());
    return pixels;
}

} // namespace

// The members have made GL objects before this body runs, so the context must be current before
// construction.
GraphicsDevice::GraphicsDevice()
{
    // Colours are authored in sRGB. Some drivers would convert them once more for the window.
    if (Text::Contains(Describe(GL_EXTENSIONS), "GL_EXT_sRGB_write_control"))
        glDisable(GL_FRAMEBUFFER_SRGB_EXT);
    if (SoftwareRasteriser::InUse())
        SoftwareRasteriser::MendFences();
    FrameLoop::On(FramePhase::Draw).Subscribe(*this, &GraphicsDevice::OnDraw);
    FrameLoop::On(FramePhase::Present).Subscribe(*this, &GraphicsDevice::OnPresent);
}

GraphicsDevice::~GraphicsDevice()
{
    pictureWriter.WaitUntilIdle();
    GlObject::ForgetDevice();
}

std::string GraphicsDevice::Describe(GLenum property)
{
    return reinterpret_cast<const char*>(glGetString(property));
}

GraphicsDevice::Effort GraphicsDevice::ChosenEffort()
{
    const std::string setting = Environment::Get("ZOLVAN_DRAW").value_or("");
    if (setting == "pictures")
        return Effort::CullOnly;
    const bool software = SoftwareRasteriser::InUse();
    // With the variable unset, llvmpipe gets Small and a GPU gets Full. "full" overrides the first
    // and "small" the second; other words count as unset.
    return setting == "small" || (software && setting != "full") ? Effort::Small : Effort::Full;
}

GraphicsDevice::Effort GraphicsDevice::LiveEffort() const
{
    return Window::IsHidden() ? Effort::CullOnly : chosenEffort;
}

void GraphicsDevice::OnDraw()
{
    GlObject::CollectGarbage();
    DrawFrame(LiveEffort(), 0);
}

void GraphicsDevice::OnPresent()
{
    if (LiveEffort() != Effort::CullOnly) {
        Window::SetVerticalSync(RenderQuality::Current().verticalSync);
        Window::Present();
    }
    programs.BuildAhead();
    // Files asked for since the last present share one capture, even while the window is hidden.
    // The exchange empties the list, so each request is served once.
    if (!wantedPictures.empty())
        Write(std::exchange(wantedPictures, {}), Capture());
}

void GraphicsDevice::SaveView(std::filesystem::path file, Camera& camera, Vec2 size)
{
    const Temporarily complete(assets.buildAtOnce, true);
    // Without a target, DrawCamera would draw into `world` at the window's size. The camera's own
    // target comes back at the end of the scope.
    const Temporarily target(camera.target,
                             Texture::CreateTarget("View", int(size.x), int(size.y),
                                                   RenderQuality::Current().antialiasing));
    DrawCamera(camera, Effort::Full);

    RenderTarget picture;
    picture.Resize(int(size.x), int(size.y), 0);
    views.Show(camera, assets.TargetOf(*camera.target), picture.Framebuffer(), size);
    Write({std::move(file)}, ReadPixels(picture));
}

void GraphicsDevice::Write(std::vector<std::filesystem::path> files, Bitmap pixels)
{
    // The job owns the paths and the pixels, so it reads nothing of the device. Relative paths are
    // resolved when it runs, and one failed file does not stop the others.
    pictureWriter.Add([files = std::move(files), pixels = std::move(pixels)] {
        const std::string png = PictureFile::Png(pixels);
        for (const std::filesystem::path& file : files) {
            if (!Files::Replace(std::filesystem::absolute(file), png))
                Log::Error("Cannot write the picture {}", file.string());
        }
    });
}

Bitmap GraphicsDevice::Capture()
{
    const Temporarily complete(assets.buildAtOnce, true);
    RenderTarget picture;
    picture.Resize(int(Window::Size().x), int(Window::Size().y), 0);
    // Draws the frame again instead of reading the window, which may be small or only culled. The
    // cameras' events are therefore raised once more, and LastFrame() then counts this drawing.
    DrawFrame(Effort::Full, picture.Framebuffer());
    return ReadPixels(picture);
}

void GraphicsDevice::DrawFrame(Effort effort, GLuint framebuffer)
{
    RenderQuality& quality = RenderQuality::Current();
    // This replaces the shared settings themselves, so whatever reads RenderQuality::Current()
    // during the frame sees the lighter ones.
    const Temporarily lightened(quality, effort == Effort::Small ? Lightened(quality) : quality);
    statistics = {};
    for (Camera& camera : Objects::Each<Camera>()) {
        if (camera.Enabled() && camera.target)
            DrawCamera(camera, effort);
    }

    const Ref<Camera> main = Camera::Main();
    const Vec2 size = Window::Size();
    if (main)
        DrawCamera(*main, effort);
    if (effort == Effort::CullOnly)
        return;

    if (main) {
        views.Show(*main, world, framebuffer, size);
    } else {
        glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
        glViewport(0, 0, int(size.x), int(size.y));
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    overlay.Draw(size);
}

void GraphicsDevice::DrawCamera(Camera& camera, Effort effort)
{
    camera.BeforeDraw.Raise();
    if (effort == Effort::CullOnly) {
        views.Cull(camera);
    } else if (camera.target) {
        views.Draw(camera, assets.TargetOf(*camera.target));
    } else {
        const bool small = effort == Effort::Small;
        // A window of 1600 by 900 gives a factor of 450 / 900 = 0.5, hence 800 by 450. At a height
        // of 400 the factor would be 1.125, and the minimum keeps it at 1.
        const Vec2 size =
            Window::Size() * (small ? std::min(SmallHeight / Window::Size().y, 1.0f) : 1);
        world.Resize(Math::RoundToInt(size.x), Math::RoundToInt(size.y),
                     RenderQuality::Current().antialiasing);
        views.Draw(camera, world);
    }
    camera.AfterDraw.Raise();
}

} // namespace Zolvan
