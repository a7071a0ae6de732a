// Ink along silhouettes and creases. The reciprocal of depth is linear across any plane, so its
// second difference is zero except where the surface breaks or its normal turns.

#include "frame.glsl"
#include "air.glsl"

in vec2 uv;
out vec4 result;

uniform sampler2D mainTexture;
uniform highp sampler2D secondTexture;

float nearness(vec2 point)
{
    return mix(1.0 / nearClip, 1.0 / farClip, texture(secondTexture, point).r);
}

void main()
{
    vec2 size = vec2(textureSize(secondTexture, 0));
    vec2 reach = max(floor(size.y / 720.0), 1.0) / size;
    float middle = nearness(uv);
    float bendX = 2.0 * middle - nearness(uv - vec2(reach.x, 0)) - nearness(uv + vec2(reach.x, 0));
    float bendY = 2.0 * middle - nearness(uv - vec2(0, reach.y)) - nearness(uv + vec2(0, reach.y));

    // Only the nearer side of an edge is inked.
    float bend = max(bendX, bendY) / middle;
    float ink = 0.1 * smoothstep(0.0008, 0.003, bend) + 0.24 * smoothstep(0.008, 0.05, bend);
    ink *= (1.0 - fogAmount(1.0 / middle)) * (1.0 - 0.75 * smoothstep(20.0, 110.0, 1.0 / middle));

    vec3 color = texture(mainTexture, uv).rgb;
    result = vec4(mix(color, color * color * vec3(0.2, 0.22, 0.32), ink), 1.0);
}
