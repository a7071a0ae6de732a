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
    return smoothstep(0.14, 0.02, distance(chart - cell, star)) * brightness * twinkle;
}

vec3 addHeavenlyBodies(vec3 color, vec3 direction)
{
    float fromSun = distance(direction, skyToSun);
    color += vec3(1.0, 0.85, 0.6) * 0.4 / (1.0 + fromSun * fromSun * 260.0) * (1.0 - night);
    color = mix(color, vec3(1.0, 0.98, 0.9), smoothstep(0.03, 0.024, fromSun));

    // The moon stands where the night's light comes from.
    float fromMoon = distance(direction, toSun);
    float dark = smoothstep(0.6, 1.0, night);
    color += stars(direction) * dark * smoothstep(0.03, 0.3, direction.y);
    color += vec3(0.5, 0.6, 0.85) * 0.22 / (1.0 + fromMoon * fromMoon * 220.0) * dark;
    vec3 moon = vec3(0.95, 0.95, 0.88) * (0.8 + 0.2 * noise(direction.xz * 130.0));
    return mix(color, moon, smoothstep(0.026, 0.023, fromMoon) * dark);
}

float cloudDensity(vec2 point)
{
    return 0.72 * patches(point) + 0.28 * patches(point * 4.3 + time * 0.01);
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
        vec2 point = direction.xz / (direction.y + 0.22) * 1.7 + time * vec2(0.008, 0.003);
        float density = cloudDensity(point);
        float threshold = mix(0.57, 0.22, cloud);
        float cover = smoothstep(threshold, threshold + 0.13, density);
        float lit = clamp(0.62 + (density - cloudDensity(point + skyToSun.xz * 0.16)) * 3.2
                              - (density - threshold) * 0.9, 0.0, 1.0);

        vec3 shade = mix(skyHorizon, skyTop, 0.22) * mix(1.03, 0.88, cloud);
        vec3 bright = skyHorizon * 1.08 + (0.03 + 0.3 * sqrt(sunColor) * (1.0 - night))
                          * (1.0 - 0.75 * cloud);
        color = mix(color, mix(shade, bright, lit), cover);
        color = mix(clear, color, smoothstep(0.0, 0.2, direction.y));
    }

    // Half a step of noise keeps the gradient from banding.
    result = vec4(color + (hash(floor(gl_FragCoord.xy)) - 0.5) / 255.0, 1.0);
}
