#pragma once

#include "engine/core/Vec2.h"
#include "engine/render/Bitmap.h"

#include <cstdint>
#include <filesystem>
#include <string>

namespace Zolvan {
class Camera;
struct Shader;
} // namespace Zolvan

/// The graphics device and the drawing of each frame.
namespace Zolvan::Graphics {

/// What the last frame cost. Where the world is only culled, what drawing it would have cost.
struct FrameStatistics {
    int visibleRenderers = 0;
    int drawCalls = 0;
    int64_t triangles = 0;
    /// Culling and sorting, in milliseconds.
    double prepareMs = 0;
};

/// Starts drawing every frame into the open window.
///
/// The environment setting ZOLVAN_DRAW says how: "full"; "small", which draws the world at a low
/// resolution and is the default without a GPU; or "pictures", which culls every frame but draws
/// only for a picture, so that several processes run at full speed. Pictures are always in full.
void Start();
/// Waits for pictures still being written and lets go of the device.
void Stop();

/// False in a headless process. Safe on any thread.
bool Available();
std::string DeviceName();
std::string InterfaceName();
bool Compiles(const Shader& shader);
const FrameStatistics& LastFrame();

/// Writes this frame, interface included, as a PNG file once it is drawn. The file appears whole a
/// moment later; its folder is created. Does nothing without a device.
void SavePicture(std::filesystem::path file);
/// Likewise, but draws at once, and only what that camera sees: without the interface, at any size.
void SaveView(std::filesystem::path file, Camera& camera, Vec2 size);
/// True until every picture asked for is on disk.
bool PicturesPending();

/// Draws a frame at once, with every mesh and texture in view built, and returns its pixels.
Bitmap Capture();

} // namespace Zolvan::Graphics
