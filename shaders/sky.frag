// The sky, or with BACKDROP what the fog fades into.

#include "frame.glsl"
#include "noise.glsl"
#include "air.glsl"

in vec2 uv;
out vec4 result;

float stars(vec3 direction)
{
    vec2 chart = direction.xz / (1.0 + direction.y) * 90.0;
    vec2 cell = floor(chart);
    vec2 star = 0.2 + 0.6 * vec2(hash(cell + 3.0), hash(cell + 9.0));
    float brightness = max(hash(cell) - 0.88, 0.0) / 0.12;
    float twinkle = 0.8 + 0.2 * sin(time * 2.0 + star.x * 60.0);
    return fade(0.02, 0.14, distance(chart - cell, star)) * brightness * twinkle;
}

vec3 addHeavenlyBodies(vec3 color, vec3 direction)
{
    // The moon stands where the night's light comes from.
    float fromSun = distance(direction, skyToSun);
    float fromMoon = distance(direction, toSun);
#ifdef BACKDROP
    // A house hides them all, but the air before it glows, or it would stand out dark.
    fromSun = max(fromSun, 0.12);
    fromMoon = max(fromMoon, 0.12);
#endif
    color += vec3(1.0, 0.85, 0.6) * 0.4 / (1.0 + fromSun * fromSun * 260.0) * (1.0 - night);
    color = mix(color, vec3(1.0, 0.98, 0.9), fade(0.024, 0.03, fromSun));

#ifdef DARK
    float dark = smoothstep(0.6, 1.0, night); // ViewRenderer.cpp sets DARK from 0.6 on.
#ifndef BACKDROP
    color += stars(direction) * dark * smoothstep(0.03, 0.3, direction.y);
#endif
    color += vec3(0.5, 0.6, 0.85) * 0.22 / (1.0 + fromMoon * fromMoon * 220.0) * dark;
    vec3 moon = vec3(0.95, 0.95, 0.88) * (0.8 + 0.2 * noise(direction.xz * 130.0));
    color = mix(color, moon, fade(0.023, 0.026, fromMoon) * dark);
#endif
    return color;
}

float cloudDensity(vec2 point)
{
    float billows = 0.76 * patches(point) + 0.19 * patches(point * 4.3 + cloudTime * 0.01);
    return billows + 0.05 * noise(point * 21.0);
}

void main()
{
    vec2 offset = uv * 2.0 - 1.0;
    vec3 direction =
        normalize(cameraForward.xyz + cameraRight.xyz * offset.x + cameraUp.xyz * offset.y);
    vec3 clear = skyGradient(direction);
    vec3 color = clear;

    if (direction.y > 0.0) {
        color = mix(addHeavenlyBodies(clear, direction), clear, smoothstep(0.5, 0.9, cloud));

        // Even a clear day has a few fair-weather clouds.
        vec2 point = direction.xz / (direction.y + 0.22) * 1.7 + cloudTime * vec2(0.008, 0.003);
        float density = cloudDensity(point);
        float threshold = mix(0.57, 0.22, cloud);
        float cover = smoothstep(threshold, threshold + 0.09, density);
        float lit = clamp(0.62 + (density - cloudDensity(point + skyToSun.xz * 0.16)) * 2.4
                              - (density - threshold) * 0.9, 0.0, 1.0);

        vec3 shade = mix(skyHorizon, skyTop, 0.22) * mix(1.03, 0.88, cloud);
        vec3 sunlit = mix(vec3(1.0, 0.62, 0.42), vec3(1.0, 0.99, 0.96), fade(0.0, 0.5, night));
        vec3 bright = mix(skyHorizon * 1.1 + 0.03, sunlit, (1.0 - night * night) * (1.0 - cloud * cloud) * 0.92);
        color = mix(color, mix(shade, bright, lit), cover);
        color = mix(clear, color, smoothstep(0.0, 0.2, direction.y));
    }

    // Half a step of noise keeps the gradient from banding.
    result = vec4(color + (hash(floor(gl_FragCoord.xy)) - 0.5) / 255.0, 1.0);
}
