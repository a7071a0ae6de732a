// Every lit surface. SEASON, COMIC, DECAL, PAINT, SKIN and FABRIC select the named shaders; the
// other macros follow from the material's inputs.

#include "frame.glsl"
#include "color.glsl"
#include "noise.glsl"
#include "air.glsl"
#include "varyings.glsl"
#include "lighting.glsl"

uniform sampler2D secondTexture;  // the detail texture, or the normal map of fabric
uniform vec3 emission;
uniform vec4 finishInputs;        // glossiness, metallic, floodlight, tiling
uniform vec4 seasonInputs;        // vegetation, ground, detail scale, detail strength

struct Surface {
    vec3 albedo;
    float alpha;
    vec3 normal;
    float gloss;
    float metal;
    vec3 glow;
};

// Metres across the plane that the surface most nearly lies in.
vec2 planarPosition(vec3 world, vec3 normal)
{
    vec3 axis = abs(normal);
    if (axis.y > 0.7)
        return world.xz;
    return vec2(axis.x > axis.z ? world.z : world.x, world.y);
}

float brickwork(vec2 metres)
{
    vec2 bricks = metres / vec2(0.42, 0.15);
    vec2 pixel = fwidth(bricks);
    bricks.x += 0.5 * floor(bricks.y);
    vec2 fromJoint = 0.5 - abs(fract(bricks) - 0.5);
    vec2 brick = smoothstep(vec2(0.0), vec2(0.035, 0.1) + pixel, fromJoint);
    float shade = mix(0.74, 0.94 + 0.18 * hash(floor(bricks)), brick.x * brick.y);
    return mix(shade, 0.98, smoothstep(0.2, 0.6, max(pixel.x, pixel.y)));
}

void addWindows(inout Surface surface, float glass, vec2 rooms)
{
    vec2 room = floor(rooms);
    float luck = hash(room);
    float taste = hash(room + 71.0);
    vec3 lamp = taste > 0.86 ? vec3(0.55, 0.72, 0.95)
                             : mix(vec3(1.0, 0.48, 0.14), vec3(1.0, 0.74, 0.4), taste);
    // Rooms light up one after another as the evening comes.
    float lit = smoothstep(0.0, 0.04, night * 0.56 - luck - 0.02);
    float falloff = 0.55 + 0.6 * fract(rooms.y);
    surface.glow += lamp * glass * lit * falloff * (0.35 + 0.95 * hash(room + 13.0));
    surface.albedo *= mix(1.0, 0.7 + 0.5 * taste, glass);
    surface.gloss = mix(surface.gloss, 0.92, glass);
    surface.metal = mix(surface.metal, 0.22, glass);
}

vec3 seasonColor(vec3 world)
{
    // Neighbouring trees and stretches of lawn differ in hue, most of all in autumn.
    float variety = patches(world.xz * 0.11) - 0.5;
    float turned = clamp((leafColor.r - leafColor.g) * 3.0, 0.0, 1.0);
    vec3 leaves = leafColor * 1.32 * (1.0 - 0.17 * turned)
        + variety * mix(vec3(0.2, 0.12, 0.0), vec3(0.1, 0.6, 0.1), turned)
        + vec3(0.0, 0.09, 0.04) * turned;
    vec3 grass = grassColor * vec3(1.06, 1.14, 0.96) + variety * vec3(0.15, 0.1, 0.02)
        + vec3(0.02, 0.07, 0.04) * turned;
    return seasonInputs.x > 0.0 ? leaves : grass;
}

void addWeather(inout Surface surface, vec3 world)
{
    float drift = patches(world.xz * 0.45);
    float plant = max(seasonInputs.x, seasonInputs.y);
    float level = smoothstep(0.9, 0.99, surface.normal.y) * (1.0 - plant);
    float puddle = level * smoothstep(0.54, 0.64, drift) * wetness;
    surface.albedo *= 1.0 - wetness * (0.16 + 0.22 * level) * (1.0 - plant) - 0.12 * puddle;
    surface.gloss = max(surface.gloss, wetness * level * 0.66 + puddle * 0.3);

    // Rings spread from the drops that hit a puddle.
    vec2 cell = floor(world.xz * 2.2);
    vec2 fromDrop = fract(world.xz * 2.2) - 0.5;
    float age = fract(time * 1.3 + hash(cell));
    float ring = max(1.0 - abs(length(fromDrop) - age * 0.45) * 22.0, 0.0) * (1.0 - age);
    surface.albedo += ring * puddle * 0.07;

#ifdef PLANT
    // Hoarfrost. From afar a trunk passes for foliage, but alone is brown.
    float frost = 0.8 * snowCover * seasonInputs.x * step(vertexColor.r, vertexColor.g + 0.02);
    surface.albedo = mix(surface.albedo, vec3(0.81, 0.85, 0.89), frost);
#endif

    // Lawns and crowns hold the snow; on paving and roads it is trodden thin.
    float upward = smoothstep(0.25, 0.7, surface.normal.y + (drift - 0.5) * 0.4);
    float depth = smoothstep(0.0, 0.25, snowCover * 1.25 - drift);
    float banks = smoothstep(0.42, 0.6, 0.55 * noise(world.xz * 0.13) + 0.37 * drift
                                            + 0.08 * noise(world.xz * 5.0));
    float dusting = 0.08 + 0.42 * smoothstep(0.03, 0.3, luminance(surface.albedo));
    float snow = upward * depth * mix(1.0, mix(dusting, dusting * 1.5 + 0.24, banks), level);
    surface.albedo = mix(surface.albedo, vec3(0.88, 0.91, 0.92) * (0.9 + 0.16 * drift), snow);
    surface.gloss *= 1.0 - snow;
    surface.metal *= 1.0 - snow;
}

// The tangent frame comes from screen derivatives, so meshes need no tangents.
vec3 bumped(vec3 normal, vec2 mapUv)
{
    vec2 slope = texture(secondTexture, mapUv).xy * 2.0 - 1.0;
    vec3 acrossY = cross(dFdy(position), normal);
    vec3 acrossX = cross(normal, dFdx(position));
    vec3 tangent = acrossY * dFdx(mapUv.x) + acrossX * dFdy(mapUv.x);
    vec3 bitangent = acrossY * dFdx(mapUv.y) + acrossX * dFdy(mapUv.y);
    float scale = inversesqrt(max(max(dot(tangent, tangent), dot(bitangent, bitangent)), 1e-20));
    return normalize(normal - (tangent * slope.x + bitangent * slope.y) * scale * 0.6);
}

Surface describeSurface()
{
    vec3 world = position + cameraPosition;
    vec3 normal = normalize(gl_FrontFacing ? vertexNormal : -vertexNormal);
    vec2 metres = planarPosition(world, normal);
#ifdef WORLD_UV
    vec2 mapUv = metres * finishInputs.w;
#else
    vec2 mapUv = uv * finishInputs.w;
#endif

    vec4 texel = vec4(1.0);
#ifdef MAIN_TEXTURE
    texel = texture(mainTexture, mapUv);
#endif
    vec3 color = texel.rgb * vertexColor.rgb;
#if defined(SEASON) && defined(PLANT)
    color *= seasonColor(world);
#else
    color *= mainColor.rgb;
#endif
#ifdef MASONRY
    color *= abs(normal.y) < 0.7 ? brickwork(metres) : 1.0;
#endif
#ifdef DETAIL
    color *= mix(vec3(1.0), texture(secondTexture, metres * seasonInputs.z).rgb * 1.2,
                 seasonInputs.w);
#endif
#ifdef BUMP
    normal = bumped(normal, mapUv);
#endif

    Surface surface = Surface(toLinear(color), mainColor.a * vertexColor.a, normal, finishInputs.x,
                              finishInputs.y, emission);
#ifdef WINDOWS
    addWindows(surface, texel.a, roomUv * finishInputs.w);
#else
    surface.alpha *= texel.a;
#endif
#if defined(WEATHER) && defined(SEASON)
#ifdef ANY_FRAME
    if (wetness + snowCover > 0.0)
#endif
        addWeather(surface, world);
#endif
#ifdef DECAL
    surface.albedo *= 1.0 - 0.3 * wetness;
    surface.alpha *= 1.0 - 0.6 * snowCover;
#endif
#ifdef PAINT
    surface.gloss = max(surface.gloss, 0.78);
#endif
    return surface;
}

vec3 sunResponse(float facing)
{
#if defined(COMIC) || defined(PAINT)
    return vec3(0.5 * smoothstep(0.0, 0.14, facing) + 0.42 * smoothstep(0.4, 0.62, facing));
#elif defined(SKIN)
    // Red light travels farthest under the skin.
    return clamp((facing + vec3(0.4, 0.22, 0.16)) / vec3(1.4, 1.28, 1.24), 0.0, 1.0);
#else
    // A little brighter than the cosine at a slant, as rough plaster and cloth are.
    facing = max(facing, 0.0);
    return vec3(facing * (1.35 - 0.4 * facing));
#endif
}

void main()
{
    Surface surface = describeSurface();
#ifdef CUTOUT
    if (surface.alpha < 0.5)
        discard;
#endif

    float range = length(position);
    vec3 toEye = -position / range;
    vec3 normal = surface.normal;
    float facing = dot(normal, toSun);
    float grazing = 1.0 - clamp(dot(normal, toEye), 0.0, 1.0);
    float fresnel = grazing * grazing * grazing * grazing;

    vec3 sun = sunColor * shadowAt(position, normal, range);
    vec3 ambient = ambientLight(normal);
    vec3 diffuse = sun * sunResponse(facing) + ambient;
    vec3 specular = sun * max(facing, 0.0) * highlight(normal, toSun, toEye, surface.gloss);
    addLocalLights(position, normal, toEye, surface.gloss, diffuse, specular);

    // Indoors and in the portrait a soft light comes from the viewer's side and from above.
    vec3 fill = vec3(0.62, 0.59, 0.54) * (0.9 - 0.42 * grazing + 0.22 * normal.y);
    diffuse = max(diffuse, mix(diffuse, fill + ambient * 0.45, fillLight * fade(45.0, 90.0, range)));
    float raking = 0.62 - 0.42 * normal.y + 0.2 * dot(normal.xz, vec2(0.6, -0.8));
    diffuse += vec3(1.0, 0.76, 0.46) * finishInputs.z * night * raking;
#ifdef PLANT
    // Sunlight comes through leaves, but not through frost.
    diffuse += sunColor * vec3(0.2, 0.22, 0.08) * seasonInputs.x * (1.0 - snowCover);
#endif
#if defined(SKIN) || defined(FABRIC)
    // People stand out from the street behind them, by night as well.
    diffuse += (ambientSky + 0.05) * (0.16 + 0.7 * grazing * grazing * grazing);
#endif

    float shine = surface.gloss * surface.gloss;
    vec3 tint = mix(vec3(0.045), surface.albedo + 0.04, surface.metal);
    vec3 mirror = mix(tint, vec3(0.8), fresnel) * shine * (0.75 + reflectionIntensity);
    vec3 light = surface.albedo * diffuse * (1.0 - 0.55 * surface.metal)
        + specular * tint * surface.gloss + reflectedSky(reflect(-toEye, normal)) * mirror
        + surface.glow;
    finish(toDisplay(light), mix(surface.alpha, 1.0, fresnel * shine * surface.alpha));
}
