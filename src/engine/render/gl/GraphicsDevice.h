#pragma once

#include "engine/render/gl/OverlayRenderer.h"
#include "engine/render/gl/ViewRenderer.h"
#include "engine/scene/Component.h"

#include <filesystem>

namespace Zolvan {

/// Everything that exists only with a graphics context, and the order of a frame's drawing.
class GraphicsDevice final : public Tracked {
public:
    GraphicsDevice();
    ~GraphicsDevice();

    static std::string Describe(GLenum property);

    bool Compiles(const Shader& shader) { return programs.Get(shader).linked; }
    const Graphics::FrameStatistics& LastFrame() const { return statistics; }

    void SavePicture(std::filesystem::path file) { wantedPictures.push_back(std::move(file)); }
    void SaveView(std::filesystem::path file, Camera& camera, Vec2 size);
    bool PicturesPending() const { return !wantedPictures.empty() || pictureWriter.Busy(); }
    Bitmap Capture();

private:
    /// How much of a frame is drawn. Pictures are always drawn in full.
    enum class Effort : uint8_t { CullOnly, Small, Full };

    static Effort ChosenEffort();
    /// Nothing is drawn for a window that nobody sees: swapping its buffers may block.
    Effort LiveEffort() const;

    void OnDraw();
    void OnPresent();
    void Write(std::vector<std::filesystem::path> files, Bitmap pixels);
    void DrawFrame(Effort effort, GLuint framebuffer);
    void DrawCamera(Camera& camera, Effort effort);

    Graphics::FrameStatistics statistics;
    GpuAssets assets;
    Programs programs;
    ViewRenderer views{assets, programs, statistics};
    OverlayRenderer overlay{assets, programs, statistics};
    /// What the main camera draws, before its post effect.
    RenderTarget world;
    Effort chosenEffort = ChosenEffort();

    std::vector<std::filesystem::path> wantedPictures;
    BackgroundWork pictureWriter{1};
};

} // namespace Zolvan
