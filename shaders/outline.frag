// Ink along silhouettes and creases. The reciprocal of depth is linear across any plane, so its
// second difference is zero except where the surface breaks or its normal turns. DETAIL adds
// shade in corners and the glow of lights at night.

#include "frame.glsl"
#include "air.glsl"

in vec2 uv;
out vec4 result;

uniform sampler2D mainTexture;
uniform highp sampler2D secondTexture;

// Metres. Snow evens out the steps between lawns, kerbs and pavings.
float snowedUnder()
{
    return 0.06 * snowCover;
}

float nearness(vec2 point)
{
    return mix(1.0 / nearClip, 1.0 / farClip, texture(secondTexture, point).r);
}

// How far the depth buffer bends away from the eye on both sides of this point.
float bendAlong(vec2 reach)
{
    float middle = texture(secondTexture, uv).r;
    return (texture(secondTexture, uv - reach).r - middle) + (texture(secondTexture, uv + reach).r - middle);
}

// In the camera's own frame.
vec3 surfaceAt(ivec2 texel, vec2 size)
{
    vec2 point = (vec2(texel) + 0.5) / size;
    vec2 halfExtent = vec2(length(cameraRight.xyz), length(cameraUp.xyz));
    return vec3((point * 2.0 - 1.0) * halfExtent, 1.0) / nearness(point);
}

// The step to the next texel, on the side that stays on the same surface.
vec3 tangent(vec3 middle, ivec2 texel, ivec2 axis, vec2 size)
{
    vec3 ahead = surfaceAt(texel + axis, size) - middle;
    vec3 behind = middle - surfaceAt(texel - axis, size);
    return abs(ahead.z) < abs(behind.z) ? ahead : behind;
}

// How much of the sky the surfaces nearby take away from this one.
float cornerShade(vec2 size)
{
    const int samples = 11;
    const float radius = 0.9;
    ivec2 texel = ivec2(uv * size);
    vec3 middle = surfaceAt(texel, size);
    vec3 normal = normalize(cross(tangent(middle, texel, ivec2(0, 1), size),
                                  tangent(middle, texel, ivec2(1, 0), size)));
    float reach = 0.5 * size.y * min(0.7 * radius / middle.z, 0.1) / length(cameraUp.xyz);
    // Each pixel of a 2 x 2 block takes every fourth point of one spiral; they share the result.
    vec2 inBlock = mod(floor(gl_FragCoord.xy), 2.0);
    float first = inBlock.x + 2.0 * inBlock.y;

    float shade = 0.0;
    for (int i = 0; i < samples; ++i) {
        float point = 4.0 * float(i) + first;
        float angle = point * 2.39996;
        vec2 offset = vec2(cos(angle), sin(angle)) * (1.5 + reach * point / float(4 * samples));
        vec3 toSample = surfaceAt(clamp(texel + ivec2(offset), ivec2(0), ivec2(size) - 1), size) - middle;
        float gap = length(toSample) + 0.02;
        shade += max((dot(normal, toSample) - snowedUnder()) / gap - 0.14, 0.0) * fade(0.4 * radius, radius, gap);
    }
    shade -= dFdx(shade) * (inBlock.x - 0.5) * step(abs(dFdx(middle.z)), 0.05 * middle.z);
    shade -= dFdy(shade) * (inBlock.y - 0.5) * step(abs(dFdy(middle.z)), 0.05 * middle.z);
    return min(shade * 3.0 / float(samples), 1.0) * fade(50.0, 110.0, middle.z);
}

vec3 glow(vec2 size)
{
    vec3 sum = vec3(0.0);
    float finest = 2.0 + floor(log2(size.y / 540.0));
    for (int i = 0; i < 4; ++i) {
        float level = finest + float(i);
        vec2 along = vec2(0.9, 0.35) * exp2(level);
        vec2 across = vec2(-along.y, along.x);
        vec3 blurred = textureLod(mainTexture, uv + along / size, level).rgb
            + textureLod(mainTexture, uv - along / size, level).rgb
            + textureLod(mainTexture, uv + across / size, level).rgb
            + textureLod(mainTexture, uv - across / size, level).rgb;
        sum += blurred * blurred * blurred / 64.0;
    }
    return sum * 0.3;
}

void main()
{
    vec2 size = vec2(textureSize(secondTexture, 0));
    vec2 reach = max(floor(size.y / 720.0), 1.0) / size;
    float bend = max(bendAlong(vec2(reach.x, 0)), bendAlong(vec2(0, reach.y)));

    // Only the nearer side of an edge is inked.
    float depth = 1.0 / nearness(uv);
    bend *= (1.0 / nearClip - 1.0 / farClip) * depth;
    vec2 offset = uv * 2.0 - 1.0;
    float belowEye = -depth * (cameraForward.y + cameraRight.y * offset.x + cameraUp.y * offset.y);
    bend -= snowedUnder() * smoothstep(0.5, 1.5, belowEye) / max(belowEye, 0.5);
    float ink = 0.1 * smoothstep(0.003, 0.008, bend) + 0.24 * smoothstep(0.008, 0.05, bend);
    vec2 slant = vec2(dot(cameraRight.xyz, cameraRight.xyz), dot(cameraUp.xyz, cameraUp.xyz));
    float range = depth * sqrt(1.0 + dot(offset * offset, slant));
    ink *= (1.0 - fogAmount(range)) * (1.0 - 0.75 * smoothstep(20.0, 110.0, depth));

    vec3 color = textureLod(mainTexture, uv, 0.0).rgb;
#ifdef DETAIL
    color *= mix(vec3(1.0), vec3(0.56, 0.58, 0.66), cornerShade(size));
    if (night > 0.3)
        color += glow(size) * smoothstep(0.3, 1.0, night) * (1.0 - fillLight) * (1.0 - color);
#endif
    result = vec4(mix(color, color * color * vec3(0.2, 0.22, 0.32), ink), 1.0);
}
