// The sky without clouds, and the fog. Colours are as displayed.

// The sky behind the view with its clouds, but without the sun, the moon and the stars.
uniform sampler2D backdrop;

// 1 up to `from`, easing to 0 at `to`.
float fade(float from, float to, float value)
{
    return 1.0 - smoothstep(from, to, value);
}

// The sky without clouds, which is also what things reflect.
vec3 skyGradient(vec3 direction)
{
    float low = 1.0 - clamp(direction.y, 0.0, 1.0);
    low *= low;
    vec3 color = mix(skyTop, skyHorizon, low * low * 0.55 + low * 0.45);

    // A low sun warms its own side of the sky.
    float towards = max(dot(direction, skyToSun), 0.0);
    towards *= towards;
    float dusk = clamp(1.0 - abs(skyToSun.y - 0.05) * 3.5, 0.0, 1.0);
    vec3 glow = mix(vec3(0.1, 0.09, 0.05), vec3(0.42, 0.2, 0.02), dusk);
    return color + glow * towards * towards * (1.0 - 0.8 * cloud) * (1.0 - night * night);
}

float fogAmount(float range)
{
    return clamp((range - fogStart) * fogScale, 0.0, 1.0);
}

// What a surface fades into. Once swallowed it matches the sky behind it, so that neither the far clip
// nor a tower shows; until then it hides the clouds.
vec3 fogShade(float amount)
{
    return mix(fogColor, textureLod(backdrop, gl_FragCoord.xy * pixelSize, 0.0).rgb, amount * amount);
}
