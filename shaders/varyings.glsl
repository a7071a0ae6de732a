// What the fragment stage of a mesh gets from mesh.vert and from its material.

in vec3 position;
in vec3 vertexNormal;
centroid in vec4 vertexColor;
in vec2 uv;
#ifdef WINDOWS
centroid in vec2 roomUv;
#endif

uniform vec4 mainColor;
uniform sampler2D mainTexture;
// x: 1 when alpha counts. y: 1 when the result is added, so that fog must fade it to nothing.
uniform vec2 blending;

out vec4 result;

void finish(vec3 color, float alpha)
{
    float fog = fogAmount(length(position));
    result = vec4(mix(color, fogShade(fog) * (1.0 - blending.y), fog), mix(1.0, alpha, blending.x));
}
