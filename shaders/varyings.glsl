// What the fragment stage of a mesh gets from mesh.vert and from its material.

in vec3 position;
in vec3 vertexNormal;
centroid in vec4 vertexColor;
#ifdef TEXT
in vec2 uv;
#else
centroid in vec2 uv;
#endif

uniform vec4 mainColor;
uniform sampler2D mainTexture;
// x: 1 when alpha counts. y: 1 when the result is added, so that fog must fade it to nothing.
uniform vec2 blending;

out vec4 result;

void finish(vec3 color, float alpha)
{
    float range = length(position);
    vec3 fogged = applyFog(color, position / range, range);
    result = vec4(mix(fogged, color * (1.0 - fogAmount(range)), blending.y), mix(1.0, alpha, blending.x));
}
