/*
 * Turns a climate state and the sun's angle into the light of the scene. Each Apply reduces the
 * sun's height and the cloud to a few weights, from which the sun, ambient light, fog and sky are
 * blended, and then publishes the shader values. The atmosphere and those values are global: the
 * constructor saves the air and the sun's settings and the destructor writes them back, so
 * instances that overlap must end in reverse order.
 */
#include "game/world/environment/ClimateLighting.h"

#include "engine/render/Light.h"
#include "game/world/environment/ClimateGlobals.h"
#include "game/world/graphics/CityGraphics.h"

namespace Zolvan {
namespace {

constexpr float SunPathHeading = 140;
/// Square to the sun's path, towards the south-west: noon light falls on the fronts of things.
constexpr Vec3 SunLean{-0.6f, 0, -0.62f};
/// The fog closes just inside the far clip.
constexpr float FogEndShare = 0.94f;
constexpr float FogStartShare = 0.6f;

/// How the hour and the weather weigh on the light, each in 0..1.
struct Daylight {
    float day;
    float cloud;
    /// Largest at a clear dawn and dusk.
    float glow;
};

Daylight DaylightAt(float solarAngle, float cloud)
{
    const float height = std::sin(Math::Radians(solarAngle));
    // Day begins with the sun at a height of -0.14, about 8 degrees below the horizon, and is full
    // at 0.24, about 14 degrees above. At sunrise itself it is about 0.31.
    const float day = Math::SmoothStep(0, 1, (height + 0.14f) / 0.38f);
    // The last factor peaks where day is 0.5 and vanishes at full day and full night.
    return {day, Math::Clamp01(cloud), (1 - cloud) * (1 - std::abs(2 * day - 1))};
}

void LightSun(Light& sun, const Daylight& light)
{
    const float redness = Math::Clamp01(0.65f * light.glow);
    const Color moonlight{0.48f, 0.61f, 0.9f};
    sun.color = Lerp(moonlight, {1, 0.93f - 0.4f * redness, 0.8f - 0.56f * redness}, light.day);
    // A clear noon gives 1.05 and a clear night 0.28; full cloud leaves 35 percent of either.
    sun.intensity = (0.28f + 0.77f * light.day) * (1 - 0.65f * light.cloud);
}

void LightAmbient(Atmosphere& air, const Daylight& light)
{
    air.ambientSky = Lerp(Color{0.2f, 0.26f, 0.38f}, {0.66f, 0.73f, 0.81f}, light.day) *
                     (1 - 0.3f * light.cloud);
    air.ambientEquator = Lerp(Color{0.15f, 0.19f, 0.28f}, {0.56f, 0.54f, 0.47f}, light.day);
    air.ambientGround = Lerp(Color{0.1f, 0.12f, 0.18f}, {0.32f, 0.34f, 0.32f}, light.day);
    air.reflectionIntensity = Math::Lerp(0.12f, 0.65f, light.day);
}

Color SkyTop(const Daylight& light)
{
    const Color byDay = Lerp(Color{0.15f, 0.52f, 0.75f}, {0.31f, 0.37f, 0.45f}, light.cloud);
    return Lerp({0.008f, 0.016f, 0.047f}, byDay, light.day);
}

Color Horizon(const Daylight& light)
{
    const Color clear = Lerp(Color{0.055f, 0.08f, 0.15f}, {0.67f, 0.79f, 0.85f}, light.day);
    const Color warmed = Lerp(clear, {0.85f, 0.42f, 0.23f}, 0.6f * light.glow);
    // Cloud is dimmed to a quarter at night, or an overcast horizon would shine in the dark.
    const Color overcast = Color{0.39f, 0.45f, 0.52f} * Math::Lerp(0.25f, 1, light.day);
    return Lerp(warmed, overcast, 0.7f * light.cloud);
}

void SetFog(Atmosphere& air, const Daylight& light)
{
    air.fog = true;
    air.fogColor = Horizon(light);
    // The fog ends at 1800 on a clear day, 850 on a clear night and 440 under full cloud at any
    // hour, unless the draw distance is shorter.
    air.fogEnd = std::min(Math::Lerp(850 + 950 * light.day, 440, light.cloud),
                          FogEndShare * CityGraphics::TopDownDrawDistance());
    // Taken from the end after its cap, so the start stays in front of it: a draw distance of 500
    // gives an end of at most 470 and a start of at most 282.
    air.fogStart =
        std::min(Math::Lerp(170 + 480 * light.day, 55, light.cloud), FogStartShare * air.fogEnd);
}

} // namespace

// The sky is a copy, so the values that Apply writes do not reach the template.
ClimateLighting::ClimateLighting(Light& sun, const Material& skyTemplate)
    : sun(sun), sky(skyTemplate.Copy(skyTemplate.Name())), savedSunColor(sun.color),
      savedSunIntensity(sun.intensity), savedSunRotation(sun.Rotation())
{
    // The air was saved by its member initialiser, which runs before this body, so the saved copy
    // still holds the former sky.
    Atmosphere::Current().sky = sky;
}

ClimateLighting::~ClimateLighting()
{
    Atmosphere::Current() = savedAir;
    for (const std::string_view name :
         {ClimateGlobals::Night, ClimateGlobals::Snow, ClimateGlobals::Wet, ClimateGlobals::Winter})
        ShaderGlobals().SetFloat(name, 0);
    // The air and the globals are put back even when the sun is already gone.
    if (!sun)
        return;
    sun->color = savedSunColor;
    sun->intensity = savedSunIntensity;
    sun->Object().SetRotation(savedSunRotation);
}

void ClimateLighting::Apply(const ClimateState& state, float solarAngle)
{
    const Daylight light = DaylightAt(solarAngle, state.cloud);
    const Quat sunRotation = Quat::Euler(solarAngle, SunPathHeading, 0);
    // The light shines along its forward axis, so backward points at the sun. The sky shader gets
    // this direction at night too, when the light itself is turned round.
    const Vec3 toSun = sunRotation * Vec3::Back;
    // At night the light comes from the opposite side of the sky.
    sun->Object().SetRotation(toSun.y >= 0 ? sunRotation : Quat::LookRotation(toSun));
    LightSun(*sun, light);

    Atmosphere& air = Atmosphere::Current();
    air.sun = sun;
    air.sunLean = SunLean;
    air.sky = sky;
    LightAmbient(air, light);
    SetFog(air, light);

    sky->SetColor("_Top", SkyTop(light));
    // The horizon takes the fog's colour so that distant, fogged things melt into the sky. SetFog
    // must have run first.
    sky->SetColor("_Horizon", air.fogColor);
    sky->SetFloat("_Night", 1 - light.day);
    sky->SetFloat("_Cloud", state.cloud);
    sky->SetVector("_SunDir", {toSun.x, toSun.y, toSun.z, 0});

    PropertyBlock& globals = ShaderGlobals();
    globals.SetFloat(ClimateGlobals::Night, 1 - light.day);
    globals.SetFloat(ClimateGlobals::Snow, state.snowCover);
    globals.SetFloat(ClimateGlobals::Wet, state.rain);
    globals.SetFloat(ClimateGlobals::Winter,
                     state.season == WorldSeason::Winter || state.snow + state.snowCover > 0);
    globals.SetColor(ClimateGlobals::Leaves, state.leaves);
    globals.SetColor(ClimateGlobals::Grass, state.grass);
}

} // namespace Zolvan
