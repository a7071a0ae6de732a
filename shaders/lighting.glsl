uniform highp sampler2DShadow shadowMap;
uniform float receiveShadows;
// Four bits for each of the lights that reach this draw.
uniform highp uint lightIndices;
uniform int lightCount;

// The two cascades lie side by side in the map.
float shadowAt(vec3 position, vec3 normal, float range)
{
    if (receiveShadows == 0.0 || range >= shadowDistance)
        return 1.0;

    vec3 point = (shadowMatrices[0] * vec4(position + normal * shadowTexels.x * 2.0, 1.0)).xyz;
    vec2 fromMiddle = abs(point.xy - 0.5);
    float cascade = step(0.49, max(fromMiddle.x, fromMiddle.y));
    if (cascade > 0.0)
        point = (shadowMatrices[1] * vec4(position + normal * shadowTexels.y * 2.0, 1.0)).xyz;
    point.x = (clamp(point.x, 0.002, 0.998) + cascade) * 0.5;

    float lit;
    if (shadowSoftness == 0.0) {
        lit = texture(shadowMap, point);
    } else {
        vec3 along = vec3(0.6, 0.45, 0.0) * shadowSoftness;
        vec3 across = vec3(-0.225, 1.2, 0.0) * shadowSoftness;
        lit = 0.25 * (texture(shadowMap, point + along) + texture(shadowMap, point - along)
                      + texture(shadowMap, point + across) + texture(shadowMap, point - across));
    }
    return mix(lit, 1.0, smoothstep(0.8, 1.0, range / shadowDistance));
}

// Walls see half the sky, which is what makes their shade cool.
vec3 ambientLight(vec3 normal)
{
    vec3 side = mix(ambientEquator, ambientSky, 0.5) * 0.86;
    return mix(side, normal.y > 0.0 ? ambientSky : ambientGround * 1.5, abs(normal.y));
}

vec3 reflectedSky(vec3 direction)
{
    vec3 sky = toLinear(skyGradient(direction));
    return mix(ambientGround, sky, smoothstep(-0.25, 0.05, direction.y));
}

float highlight(vec3 normal, vec3 toLight, vec3 toEye, float gloss)
{
    float sharpness = exp2(2.0 + 7.5 * gloss);
    float facing = max(dot(normal, normalize(toLight + toEye)), 0.0);
    return pow(facing, sharpness) * (sharpness + 2.0) * 0.125;
}

void addLocalLights(vec3 position, vec3 normal, vec3 toEye, float gloss, inout vec3 diffuse,
                    inout vec3 specular)
{
#ifdef LOCAL_LIGHTS
    for (int i = 0; i < lightCount; ++i) {
        LocalLight light = lights[(lightIndices >> (4 * i)) & 15u];
        vec3 offset = light.positionRange.xyz - position;
        float squared = dot(offset, offset);
        vec3 toLight = offset * inversesqrt(squared + 1e-4);
        float reach = squared * light.positionRange.w;
        float window = clamp(1.0 - reach, 0.0, 1.0);
        float cone = clamp(
            dot(-toLight, light.directionCone.xyz) * light.colorCone.w + light.directionCone.w,
            0.0, 1.0);
        float strength = window * window / (1.0 + 22.0 * reach) * cone * cone;
        vec3 arriving = light.colorCone.rgb * strength * max(dot(normal, toLight) * 0.9 + 0.1, 0.0);
        diffuse += arriving;
        specular += arriving * highlight(normal, toLight, toEye, gloss);
    }
#endif
}
