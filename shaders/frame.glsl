// What every shader of one camera's view shares. The layout mirrors FrameUniforms.h.
// Positions are relative to the camera, so they stay precise far from the world's origin.

struct LocalLight {
    vec4 positionRange;  // w: 1 / range squared
    vec4 colorCone;      // w: scale of the cone's edge, 0 for a point light
    vec4 directionCone;  // w: offset of the cone's edge
};

layout(std140) uniform Frame {
    mat4 viewProjection;
    mat4 shadowMatrices[2];
    vec4 cameraRight;    // scaled to the edge of the view at distance 1
    vec4 cameraUp;
    vec4 cameraForward;
    vec3 cameraPosition;  float time;
    vec3 toSun;           float shadowDistance;
    vec3 sunColor;        float shadowSoftness;  // in uv; 0 for hard shadows
    vec3 ambientSky;      float reflectionIntensity;
    vec3 ambientEquator;  float fogStart;
    vec3 ambientGround;   float fogScale;        // 1 / (end - start); 0 without fog
    vec3 fogColor;        float cloud;
    vec3 skyTop;          float night;
    vec3 skyHorizon;      float snowCover;
    vec3 skyToSun;        float wetness;
    vec3 leafColor;       float fillLight;
    vec3 grassColor;      float particleFade;    // metres; 0 for none
    vec2 shadowTexels;    float nearClip;  float farClip;
    vec2 pixelSize;       float cloudTime;       // in uv; in seconds, without the wrap of `time`
    LocalLight lights[16];
};
