#include "frame.glsl"
#include "color.glsl"
#include "noise.glsl"
#include "air.glsl"
#include "varyings.glsl"
#include "lighting.glsl"

// The slope of a few trains of waves, each shorter and turned from the last, and each bent by the
// ones before it so that no pattern repeats.
vec2 waveSlope(vec2 point, float range)
{
    vec2 slope = vec2(0.0);
    vec2 heading = vec2(0.8, 0.6);
    float frequency = 0.85;
    point += 3.0 * noise(point * 0.13);
    for (int i = 0; i < 6; ++i) {
        float phase = dot(point, heading) * frequency + time * sqrt(frequency) * 1.15;
        float resolved = 1.0 / (1.0 + range * frequency * 0.012);
        slope += heading * cos(phase) * resolved;
        point += heading * sin(phase) * 0.55 / frequency;
        heading = mat2(-0.67, 0.74, -0.74, -0.67) * heading;
        frequency *= 1.62;
    }
    return slope * (0.04 + 0.02 * wetness);
}

// Ripples too small to shade the water. They break the sun's image near the eye into sparks.
vec2 rippleSlope(vec2 point, float range)
{
    float resolved = 1.0 - smoothstep(12.0, 45.0, range);
    if (resolved <= 0.0)
        return vec2(0.0);
    vec2 across = mat2(0.8, 0.6, -0.6, 0.8) * point;
    vec2 ripple = vec2(patches(point * 11.0 + time * 1.3), patches(across * 11.0 - time * 1.1));
    return (ripple - 0.5) * 0.5 * resolved;
}

void main()
{
    float range = length(position);
    vec3 toEye = -position / range;
    vec2 point = position.xz + cameraPosition.xz;
    vec2 slope = waveSlope(point, range);
    vec3 normal = normalize(vec3(-slope.x, 1.0, -slope.y));

    vec3 sun = sunColor * mix(0.25, 1.0, shadowAt(position, normal, range));
    vec3 diffuse = ambientSky + sun * max(dot(normal, toSun), 0.0) * 0.55;
    vec2 ripple = rippleSlope(point, range);
    vec3 rippled = normalize(normal - vec3(ripple.x, 0.0, ripple.y));
    vec3 specular = sun * highlight(rippled, toSun, toEye, 1.0) * (1.0 - cloud);
    addLocalLights(position, normal, toEye, 0.85, diffuse, specular);

    vec3 mirrored = reflect(-toEye, normal);
    mirrored.y = abs(mirrored.y);
    float grazing = 1.0 - clamp(dot(normal, toEye), 0.0, 1.0);
    float fresnel = 0.1 + 0.75 * grazing * grazing * grazing;
    float crest = smoothstep(0.035, 0.11, dot(slope, vec2(0.6, 0.8)));

    vec3 depths = toLinear(mainColor.rgb * vertexColor.rgb) * diffuse * (0.8 + 0.45 * crest);
    vec3 light = mix(depths, reflectedSky(mirrored), fresnel + 0.06 * crest) + specular * 0.03;
    finish(toDisplay(light), 1.0);
}
