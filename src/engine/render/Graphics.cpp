/*
 * Owns the one graphics device between Start and Stop and passes calls on to it. Without a device,
 * queries give empty or false answers and requests for pictures do nothing.
 */
#include "engine/render/Graphics.h"

#include "engine/render/gl/GraphicsDevice.h"

namespace Zolvan::Graphics {
namespace {

std::unique_ptr<GraphicsDevice> device;
// Atomic because other threads may ask; the device pointer itself has no such protection.
std::atomic<bool> available = false;

} // namespace

void Start()
{
    device = std::make_unique<GraphicsDevice>();
    available = true;
}

void Stop()
{
    // Lowered before the device goes, just as Start raises it only once the device exists.
    available = false;
    device.reset();
}

bool Available()
{
    return available;
}

std::string DeviceName()
{
    return device ? GraphicsDevice::Describe(GL_RENDERER) : "None";
}

std::string InterfaceName()
{
    return device ? GraphicsDevice::Describe(GL_VERSION) : "None";
}

bool Compiles(const Shader& shader)
{
    return device && device->Compiles(shader);
}

const FrameStatistics& LastFrame()
{
    // Static, because the function returns a reference that must outlive the call.
    static const FrameStatistics nothing;
    return device ? device->LastFrame() : nothing;
}

void SavePicture(std::filesystem::path file)
{
    if (device)
        device->SavePicture(std::move(file));
}

void SaveView(std::filesystem::path file, Camera& camera, Vec2 size)
{
    if (device)
        device->SaveView(std::move(file), camera, size);
}

bool PicturesPending()
{
    return device && device->PicturesPending();
}

Bitmap Capture()
{
    return device ? device->Capture() : Bitmap{};
}

} // namespace Zolvan::Graphics
