#pragma once

#include "engine/core/Color.h"
#include "engine/scene/Component.h"

namespace Zolvan {

enum class LightKind : uint8_t { Directional, Point, Spot };

/// A light that shines along its object's forward axis. Only the sun casts shadows; each surface
/// takes the `RenderQuality::pixelLights` point and spot lights that matter most to it.
class Light final : public Component {
public:
    LightKind kind = LightKind::Point;
    Color color{1, 1, 1, 1};
    float intensity = 1;
    /// Metres at which a point or spot light has faded to nothing.
    float range = 10;
    /// The full opening of a spot light's cone, in degrees.
    float spotAngle = 30;
    bool shadows = false;
    /// One bit for each layer that it lights.
    uint32_t layerMask = ~0u;
};

} // namespace Zolvan
