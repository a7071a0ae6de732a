in vec2 uv;
in vec4 color;
flat in vec2 fillAndEdge;  // an OverlayFill, and the distance field's edge of 255

uniform sampler2D mainTexture;

out vec4 result;

void main()
{
    vec4 texel = texture(mainTexture, uv);
    float perPixel = max(length(vec2(dFdx(texel.r), dFdy(texel.r))), 1e-3);
    float coverage = clamp((texel.r - fillAndEdge.y / 255.0) / perPixel + 0.5, 0.0, 1.0);

    result = color;
    if (fillAndEdge.x > 1.5)
        result.a *= coverage;
    else if (fillAndEdge.x > 0.5)
        result *= texel;
}
