in vec2 uv;

uniform sampler2D mainTexture;
uniform vec4 finishInputs;

void main()
{
#if defined(CUTOUT) && defined(MAIN_TEXTURE)
    if (texture(mainTexture, uv * finishInputs.w).a < 0.5)
        discard;
#endif
}
