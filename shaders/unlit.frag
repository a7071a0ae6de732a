// Flat colour. EFFECTS fades towards the rim of uv's unit square, for particles and lines; TEXT
// reads a distance field.

#include "frame.glsl"
#include "air.glsl"
#include "varyings.glsl"

uniform vec3 emission;

void main()
{
    vec4 color = mainColor * vertexColor;
#if defined(TEXT)
    float field = texture(mainTexture, uv).r;
    color.a *= clamp((field - 0.49) / max(fwidth(field), 1e-4) + 0.5, 0.0, 1.0);
#elif defined(MAIN_TEXTURE)
    color *= texture(mainTexture, uv);
#elif defined(EFFECTS)
    color.a *= 1.0 - smoothstep(0.35, 1.0, length(uv * 2.0 - 1.0));
#endif
#ifdef EFFECTS
    if (particleFade > 0.0)
        color.a *= clamp((length(position) - nearClip) / particleFade, 0.0, 1.0);
#endif
#ifdef CUTOUT
    if (color.a < 0.5)
        discard;
#endif
    finish(color.rgb + sqrt(emission), color.a);
}
