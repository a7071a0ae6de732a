#pragma once

#include <cstdint>

namespace Zolvan {

enum class ShadowQuality : uint8_t { Off, Hard, Soft };

/// What the renderer may spend. Changes show in the next frame.
struct RenderQuality {
    static constexpr int MaximumPixelLights = 6;

    bool verticalSync = false;

    ShadowQuality shadows = ShadowQuality::Soft;
    /// Metres from the camera.
    float shadowDistance = 75;
    /// Texels along the side of one cascade.
    int shadowResolution = 2048;
    /// 2 adds a sharper map near the camera; 0 and 1 mean a single map.
    int shadowCascades = 2;

    /// Multisampling: 0, 2 or 4.
    int antialiasing = 4;
    int pixelLights = MaximumPixelLights;
    /// Particles fade out close to the camera in place of being cut by its near plane.
    bool softParticles = true;
    /// A post effect also darkens corners and lets lights glow at night.
    bool cornerShadeAndGlow = true;

    /// How many of their finest mip levels the world's textures leave out.
    int textureMipLimit = 0;
    bool anisotropicFiltering = true;

    /// Above 1 keeps finer levels of detail farther away.
    float detailBias = 1;
    /// The finest level that may show.
    int finestDetailLevel = 0;

    static RenderQuality& Current();
};

} // namespace Zolvan
