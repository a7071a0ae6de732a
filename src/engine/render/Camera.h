#pragma once

#include "engine/core/Color.h"
#include "engine/core/Event.h"
#include "engine/core/Ray.h"
#include "engine/scene/Component.h"

#include <memory>

namespace Zolvan {

class Material;
class Texture;

enum class CameraClear : uint8_t { Sky, SolidColor };

/// A perspective view along its object's forward axis. Cameras with a target draw first; of the
/// enabled others, `Main` draws to the screen.
class Camera final : public Component {
public:
    /// Vertical, in degrees.
    float fieldOfView = 60;
    float nearClip = 0.1f;
    float farClip = 1000;
    /// One bit for each layer that it sees.
    uint32_t layerMask = ~0u;
    CameraClear clear = CameraClear::Sky;
    Color background{0.025f, 0.05f, 0.075f, 1};
    /// The highest takes the screen; the latest made wins a tie.
    int priority = 0;
    /// From `Texture::CreateTarget`.
    std::shared_ptr<Texture> target;
    /// Draws solid surfaces nearest first, so that the pixels they hide are rejected unshaded.
    bool occlusionCulling = false;
    /// Keeps the picture's depth readable after drawing.
    bool depth = false;
    /// Keeps the picture's depth, from which `postEffect` also derives normals.
    bool depthAndNormals = false;
    /// A material on "ComicOutline" that the picture passes through; needs `depthAndNormals`.
    std::shared_ptr<Material> postEffect;

    /// Raised around the camera's turn in every frame of a process that has a window.
    Event<> BeforeDraw;
    Event<> AfterDraw;

    /// The camera on the screen, or none.
    static Ref<Camera> Main();

    /// Of the target, or else of the screen.
    Vec2 PixelSize() const;
    float Aspect() const;

    /// The viewport runs from (0, 0) at the bottom left to (1, 1). The ray starts on the near
    /// plane.
    Ray ViewportRay(const Vec2& viewportPoint) const;
    Ray ScreenRay(const Vec2& pixel) const;
    /// z is the distance ahead of the camera, negative behind it.
    Vec3 WorldToViewport(const Vec3& point) const;
    Vec3 WorldToScreen(const Vec3& point) const;
};

} // namespace Zolvan
