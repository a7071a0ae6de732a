#pragma once

#include "engine/core/Mat4.h"
#include "engine/core/Vec2.h"

namespace Zolvan {

/// The uniform block of shaders/frame.glsl, in its std140 layout. Positions are relative to the
/// camera. Light is linear; the colours of sky, fog and plants are sRGB.
struct FrameUniforms {
    static constexpr size_t MaximumLights = 16;

    struct LocalLight {
        Vec3 position;
        float inverseRangeSquared = 0;
        Vec3 color;
        float coneScale = 0;
        Vec3 direction;
        float coneOffset = 1;
    };

    Mat4 viewProjection;
    Mat4 shadowMatrices[2];
    alignas(16) Vec3 cameraRight;
    alignas(16) Vec3 cameraUp;
    alignas(16) Vec3 cameraForward;
    alignas(16) Vec3 cameraPosition;
    float time = 0;
    Vec3 toSun = Vec3::Up;
    float shadowDistance = 0;
    Vec3 sunColor;
    float shadowSoftness = 0;
    Vec3 ambientSky;
    float reflectionIntensity = 0;
    Vec3 ambientEquator;
    float fogStart = 0;
    Vec3 ambientGround;
    float fogScale = 0;
    Vec3 fogColor;
    float cloud = 0;
    Vec3 skyTop;
    float night = 0;
    Vec3 skyHorizon;
    float snowCover = 0;
    Vec3 skyToSun;
    float wetness = 0;
    Vec3 leafColor;
    float fillLight = 0;
    Vec3 grassColor;
    float particleFade = 0;
    /// Metres that one texel of each cascade covers.
    Vec2 shadowTexels;
    float nearClip = 0;
    float farClip = 0;
    /// A pixel's share of the view.
    Vec2 pixelSize;
    float cloudTime = 0;
    alignas(16) LocalLight lights[MaximumLights];
};

} // namespace Zolvan
