// Flat colour. EFFECTS fades towards the rim of uv's unit square, for particles and lines; TEXT
// reads a distance field.

#include "frame.glsl"
#include "air.glsl"
#include "varyings.glsl"

uniform vec3 emission;

#ifdef TEXT
// What a glyph's field changes by from one texel to the next: see Typeface::Spread.
const float FieldPerTexel = 1.0 / 12.0;

// Letters that cover few pixels blur, so that they do not crawl as one walks. The samples lie along
// the pixel's longer side, because most signs are seen at a slant.
float glyphCoverage(vec2 across, vec2 up)
{
    const int samples = 8;
    vec2 size = vec2(textureSize(mainTexture, 0));
    vec2 sides = vec2(length(across * size), length(up * size));
    float longer = max(sides.x, sides.y);
    float spread = mix(0.8, 1.8, smoothstep(2.0, 10.0, longer));
    vec2 along = spread * (sides.x > sides.y ? across : up);
    vec2 aside = spread * (sides.x > sides.y ? up : across);

    // What one sample stands for, in texels.
    float reach = max(spread * longer / float(samples), 0.5 * min(sides.x, sides.y));
    float level = log2(max(reach, 1.0));
    float edge = clamp(reach * FieldPerTexel, 1e-3, 0.9);
    float covered = 0.0;
    for (int i = 0; i < samples; ++i) {
        vec2 place = fract(vec2(0.125, 0.375) * float(i) + 0.0625) - 0.5;
        float field = textureLod(mainTexture, uv + place.x * along + place.y * aside, level).r;
        covered += clamp((field - 0.49) / edge + 0.5, 0.0, 1.0);
    }
    return covered / float(samples);
}
#endif

void main()
{
    vec4 color = mainColor * vertexColor;
#if defined(TEXT)
    color.a *= glyphCoverage(dFdx(uv), dFdy(uv));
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
