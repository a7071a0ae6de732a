in vec2 uv;
in vec4 color;
flat in vec2 fillAndEdge;  // an OverlayFill, and the distance field's edge of 255

uniform sampler2D mainTexture;

out vec4 result;

// What a glyph's field changes by from one texel to the next: see Typeface::Spread.
const float FieldPerTexel = 1.0 / 12.0;

// Four samples to a pixel, as a stroke of a small letter can pass between two pixels' middles.
float glyphCoverage(vec2 across, vec2 up)
{
    float perPixel = length(across * vec2(textureSize(mainTexture, 0))) * FieldPerTexel;
    vec2 a = 0.125 * across + 0.375 * up;
    vec2 b = 0.375 * across - 0.125 * up;
    vec4 field = vec4(textureLod(mainTexture, uv + a, 0.0).r, textureLod(mainTexture, uv - a, 0.0).r,
                      textureLod(mainTexture, uv + b, 0.0).r, textureLod(mainTexture, uv - b, 0.0).r);
    vec4 inside = clamp((field - fillAndEdge.y / 255.0) / max(0.5 * perPixel, 1e-3) + 0.5, 0.0, 1.0);
    // Blending is not linear in light, and would leave thin, pale strokes too dim.
    return pow(dot(inside, vec4(0.25)), 0.7);
}

void main()
{
    vec2 across = dFdx(uv);
    vec2 up = dFdy(uv);

    result = color;
    if (fillAndEdge.x > 1.5)
        result.a *= glyphCoverage(across, up);
    else if (fillAndEdge.x > 0.5)
        result *= textureGrad(mainTexture, uv, across, up);
}
