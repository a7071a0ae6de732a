#include "frame.glsl"

layout(location = 0) in vec3 inPosition;
layout(location = 1) in vec3 inNormal;
layout(location = 2) in vec2 inUv;
layout(location = 3) in vec4 inColor;

uniform mat4 model;
uniform float depthBias;

#ifdef SKINNED
layout(location = 4) in vec4 inBones;
layout(location = 5) in vec4 inWeights;
layout(location = 6) in float inSlot;
layout(location = 7) in vec3 inBlend0;
layout(location = 8) in vec3 inBlend1;
layout(location = 9) in vec3 inBlend2;

uniform mat4 bones[32];
uniform vec3 blendWeights;
uniform vec4 weightMask;
uniform vec4 slotColors[8];
#endif

#ifdef SHADOW_CASTER
uniform mat4 casterProjection;
#else
out vec3 position;
out vec3 vertexNormal;
// Multisampling must not push these past the triangle's edge, into the next room or out of range.
centroid out vec4 vertexColor;
#ifdef WINDOWS
centroid out vec2 roomUv;
#endif
#endif
out vec2 uv;  // Not centroid, as textures need its true slope.

void main()
{
    vec3 local = inPosition;
    mat4 toWorld = model;
#ifdef SKINNED
    local += inBlend0 * blendWeights.x + inBlend1 * blendWeights.y + inBlend2 * blendWeights.z;
    vec4 weights = inWeights * weightMask;
    weights /= max(dot(weights, vec4(1.0)), 1e-4);
    toWorld = model * (bones[int(inBones.x)] * weights.x + bones[int(inBones.y)] * weights.y
                       + bones[int(inBones.z)] * weights.z + bones[int(inBones.w)] * weights.w);
#endif
    vec3 world = (toWorld * vec4(local, 1.0)).xyz;
    uv = inUv;

#ifdef SHADOW_CASTER
    gl_Position = casterProjection * vec4(world, 1.0);
#else
    // Dividing by each axis's squared length undoes an uneven scale.
    mat3 axes = mat3(toWorld);
    vec3 scales = vec3(dot(axes[0], axes[0]), dot(axes[1], axes[1]), dot(axes[2], axes[2]));
    vertexNormal = normalize(axes * (inNormal / max(scales, 1e-12)));
    position = world;
    vertexColor = inColor;
#ifdef WINDOWS
    roomUv = inUv;
#endif
#if defined(SKINNED) && defined(SLOT_COLORS)
    vertexColor *= slotColors[int(inSlot)];
#endif
    // Sliding towards the eye changes the depth and nothing else.
    gl_Position = viewProjection * vec4(world * (1.0 - depthBias * 0.0006), 1.0);
#endif
}
