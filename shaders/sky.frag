#include "frame.glsl"
#include "air.glsl"

in vec2 uv;
out vec4 result;

void main()
{
    vec2 offset = uv * 2.0 - 1.0;
    vec3 direction =
        normalize(cameraForward.xyz + cameraRight.xyz * offset.x + cameraUp.xyz * offset.y);

    // Half a step of noise keeps the gradient from banding.
    result = vec4(skyColor(direction) + (hash(floor(gl_FragCoord.xy)) - 0.5) / 255.0, 1.0);
}
