// The sky, and the fog that fades into it. Colours are as displayed.

#include "noise.glsl"

// 1 up to `from`, easing to 0 at `to`.
float fade(float from, float to, float value)
{
    return 1.0 - smoothstep(from, to, value);
}

// The sky without clouds, which is also what things reflect.
vec3 skyGradient(vec3 direction)
{
    float low = 1.0 - clamp(direction.y, 0.0, 1.0);
    low *= low;
    vec3 color = mix(skyTop, skyHorizon, low * low * 0.55 + low * 0.45);

    // A low sun warms its own side of the sky.
    float towards = max(dot(direction, skyToSun), 0.0);
    towards *= towards;
    float dusk = clamp(1.0 - abs(skyToSun.y - 0.05) * 3.5, 0.0, 1.0);
    vec3 glow = mix(vec3(0.1, 0.09, 0.05), vec3(0.42, 0.2, 0.02), dusk);
    return color + glow * towards * towards * (1.0 - 0.8 * cloud) * (1.0 - night * night);
}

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
    float fromSun = distance(direction, skyToSun);
    color += vec3(1.0, 0.85, 0.6) * 0.4 / (1.0 + fromSun * fromSun * 260.0) * (1.0 - night);
    color = mix(color, vec3(1.0, 0.98, 0.9), fade(0.024, 0.03, fromSun));

    // The moon stands where the night's light comes from.
    float fromMoon = distance(direction, toSun);
    float dark = smoothstep(0.6, 1.0, night);
    color += stars(direction) * dark * smoothstep(0.03, 0.3, direction.y);
    color += vec3(0.5, 0.6, 0.85) * 0.22 / (1.0 + fromMoon * fromMoon * 220.0) * dark;
    vec3 moon = vec3(0.95, 0.95, 0.88) * (0.8 + 0.2 * noise(direction.xz * 130.0));
    return mix(color, moon, fade(0.023, 0.026, fromMoon) * dark);
}

float cloudDensity(vec2 point)
{
    float billows = 0.76 * patches(point) + 0.19 * patches(point * 4.3 + time * 0.01);
    return billows + 0.05 * noise(point * 21.0);
}

vec3 skyColor(vec3 direction)
{
    vec3 clear = skyGradient(direction);
    if (direction.y <= 0.0)
        return clear;
    vec3 color = mix(addHeavenlyBodies(clear, direction), clear, smoothstep(0.5, 0.9, cloud));

    // Even a clear day has a few fair-weather clouds.
    vec2 point = direction.xz / (direction.y + 0.22) * 1.7 + time * vec2(0.008, 0.003);
    float density = cloudDensity(point);
    float threshold = mix(0.57, 0.22, cloud);
    float cover = smoothstep(threshold, threshold + 0.09, density);
    float lit = clamp(0.62 + (density - cloudDensity(point + skyToSun.xz * 0.16)) * 2.4
                          - (density - threshold) * 0.9, 0.0, 1.0);

    vec3 shade = mix(skyHorizon, skyTop, 0.22) * mix(1.03, 0.88, cloud);
    vec3 sunlit = mix(vec3(1.0, 0.62, 0.42), vec3(1.0, 0.99, 0.96), fade(0.0, 0.5, night));
    vec3 bright = mix(skyHorizon * 1.1 + 0.03, sunlit, (1.0 - night * night) * (1.0 - cloud * cloud) * 0.92);
    color = mix(color, mix(shade, bright, lit), cover);
    return mix(clear, color, smoothstep(0.0, 0.2, direction.y));
}

float fogAmount(float range)
{
    return clamp((range - fogStart) * fogScale, 0.0, 1.0);
}

// Whatever the fog has swallowed matches the sky behind it, so neither the far clip nor a tower shows.
// Until then it hides the sun and the clouds.
vec3 applyFog(vec3 color, vec3 direction, float range)
{
    float amount = fogAmount(range);
    if (amount > 0.0) {
        vec3 sky = mix(skyGradient(direction), skyColor(direction), amount * amount);
        color = mix(color, fogColor + sky - skyHorizon, amount);
    }
    return color;
}
