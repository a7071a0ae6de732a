// Light is added up with a gamma of 2, which is close to sRGB and costs one multiplication.

vec3 toLinear(vec3 color)
{
    return color * color;
}

float luminance(vec3 color)
{
    return dot(color, vec3(0.25, 0.65, 0.1));
}

// Leaves authored colours alone up to the knee and rolls brighter ones off towards white.
// A deep colour keeps its hue however bright it is, so that a brake light stays red.
vec3 toDisplay(vec3 light)
{
    const float knee = 0.62;
    float peak = max(max(light.r, light.g), max(light.b, 1e-4));
    float over = max(peak - knee, 0.0);
    float shown = min(peak, knee) + (1.0 - knee) * over / (over + 1.0 - knee);
    float bleach = 1.0 - 1.0 / (0.18 * (peak - shown) + 1.0);
    bleach *= smoothstep(0.2, 0.6, luminance(light) / peak);
    return sqrt(mix(light * (shown / peak), vec3(shown), bleach));
}
