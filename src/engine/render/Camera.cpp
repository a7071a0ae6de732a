/*
 * Chooses the screen's camera and converts between world, viewport and pixels. Every conversion
 * builds a fresh CameraView, so it follows the camera's present pose; the screen versions only
 * scale the viewport ones by PixelSize.
 */
#include "engine/render/Camera.h"

#include "engine/os/Window.h"
#include "engine/render/CameraView.h"
#include "engine/render/Texture.h"
#include "engine/scene/Objects.h"

namespace Zolvan {

Ref<Camera> Camera::Main()
{
    Camera* best = nullptr;
    for (Camera& camera : Objects::Each<Camera>()) {
        if (camera.Enabled() && !camera.target && (!best || camera.priority >= best->priority))
            best = &camera;
    }
    return best;
}

Vec2 Camera::PixelSize() const
{
    return target ? Vec2(target->Width(), target->Height()) : Window::Size();
}

float Camera::Aspect() const
{
    const Vec2 size = PixelSize();
    // A height of 0 counts as 1, so the division stays finite.
    return size.x / std::max(size.y, 1.0f);
}

Ray Camera::ViewportRay(const Vec2& viewportPoint) const
{
    const CameraView view(*this);
    // This reaches exactly 1 along forward, so multiplying it by nearClip, before it is
    // normalized, lands on the near plane.
    const Vec3 ahead = view.forward + view.right * ((viewportPoint.x * 2 - 1) * view.halfExtent.x) +
                       view.up * ((viewportPoint.y * 2 - 1) * view.halfExtent.y);
    return {view.position + ahead * nearClip, ahead.Normalized()};
}

Ray Camera::ScreenRay(const Vec2& pixel) const
{
    const Vec2 size = PixelSize();
    return ViewportRay({pixel.x / size.x, pixel.y / size.y});
}

Vec3 Camera::WorldToViewport(const Vec3& point) const
{
    const CameraView view(*this);
    const Vec3 offset = point - view.position;
    const float depth = Dot(offset, view.forward);
    // A point level with the camera has no projection, so the middle is returned with z 0.
    if (depth == 0)
        return {0.5f, 0.5f, 0};
    return {0.5f + 0.5f * Dot(offset, view.right) / (depth * view.halfExtent.x),
            0.5f + 0.5f * Dot(offset, view.up) / (depth * view.halfExtent.y), depth};
}

Vec3 Camera::WorldToScreen(const Vec3& point) const
{
    const Vec2 size = PixelSize();
    return WorldToViewport(point) * Vec3(size.x, size.y, 1);
}

} // namespace Zolvan
