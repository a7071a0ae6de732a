/*
 * Builds the light and air part of one view's uniforms, then picks local lights for single draws.
 * Gather takes the sun first, since the air falls back on its direction and Adapt splits its
 * colour into direct and scattered light. Adapt then works on the finished day values, and a view
 * below ground overwrites the sky and fog after that. The sorted local lights stay in the object,
 * so LightsFor answers for the latest Gather and its indices match that frame's uniforms.
 */
#include "engine/render/gl/ViewLighting.h"

#include "engine/render/Atmosphere.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/RenderQuality.h"
#include "engine/scene/Objects.h"

namespace Zolvan {
namespace {

// The exposure: with these a surface in full noon light shows about its authored colour.
constexpr Vec3 SunGain{0.92f, 0.93f, 1};
constexpr Vec3 AmbientGain{0.66f, 0.73f, 0.88f};
constexpr float LocalLightGain = 1.1f;
/// How much more the eye takes in at night, at dusk and under cloud.
constexpr float NightAdaptation = 0.35f;
constexpr float DuskAdaptation = 0.45f;
constexpr float CloudAdaptation = 0.25f;
/// A low sun is golden, under a violet sky.
constexpr Vec3 DuskSunGain{1.9f, 1.35f, 0.6f};
constexpr Vec3 DuskSkyLift{0.1f, 0.03f, 0.17f};
/// An overcast dusk is blue, and so, a little, is the night.
constexpr Vec3 BlueHourLift{0.01f, 0.04f, 0.15f};
/// Clouds throw the city's light back at night: on to the ground, and to the eye.
constexpr Vec3 CityGlow{0.066f, 0.07f, 0.086f};
constexpr Vec3 CityGlowLift = Vec3::One * 0.06f;
/// The share of the sun's light that full cloud scatters, which softens its shadows away.
constexpr float CloudScatter = 0.8f;

constexpr Color NoonSkyTop{0.15f, 0.52f, 0.75f};
constexpr Color NoonHorizon{0.67f, 0.79f, 0.85f};
constexpr Color SummerLeaves{0.21f, 0.39f, 0.18f};
constexpr Color SummerGrass{0.34f, 0.46f, 0.25f};

constexpr float ParticleFadeMetres = 1.5f;
/// Animation time wraps before a float gets too coarse for it. The clouds' time does not, as their
/// pattern never repeats; they drift so slowly that months can pass before a step shows.
constexpr double TimeWrapSeconds = 7200;

// Keeps the authored values and drops alpha; light colours go through Linear instead.
Vec3 Rgb(const Color& color)
{
    return {color.r, color.g, color.b};
}

// The lean grows with the sun's height: none at the horizon, the full sunLean when it stands
// overhead.
Vec3 Leaned(Vec3 toSun)
{
    return (toSun + Atmosphere::Current().sunLean * std::abs(toSun.y)).Normalized();
}

// The atmosphere's own sun wins while it is running. Otherwise the brightest enabled directional
// light is taken, the first found on a tie, and null means there is none.
const Light* FindSun()
{
    const Light* chosen = Atmosphere::Current().sun.Get();
    if (chosen && chosen->ActiveAndEnabled())
        return chosen;

    const Light* brightest = nullptr;
    for (const Light& light : Objects::Each<Light>()) {
        if (light.Enabled() && light.kind == LightKind::Directional &&
            (!brightest || light.intensity > brightest->intensity))
            brightest = &light;
    }
    return brightest;
}

void GatherAir(FrameUniforms& frame)
{
    const Atmosphere& air = Atmosphere::Current();
    frame.ambientSky = ViewLighting::Linear(air.ambientSky) * AmbientGain;
    frame.ambientEquator = ViewLighting::Linear(air.ambientEquator) * AmbientGain;
    frame.ambientGround = ViewLighting::Linear(air.ambientGround) * AmbientGain;
    frame.reflectionIntensity = air.reflectionIntensity;
    frame.fogColor = Rgb(air.fogColor);
    frame.fogStart = air.fogStart;
    // Fog from 50 to 250 gives 1 / 200 = 0.005. The floor of 0.01 keeps an end at or before the
    // start from dividing by zero or turning negative, and a scale of 0 means no fog.
    frame.fogScale = air.fog ? 1 / std::max(air.fogEnd - air.fogStart, 0.01f) : 0;

    // An empty block stands in for a missing sky, so the look-ups below take their fallbacks.
    static const PropertyBlock noSky;
    const PropertyBlock& sky = air.sky ? *air.sky : noSky;
    frame.skyTop = Rgb(sky.GetColor("_Top", NoonSkyTop));
    frame.skyHorizon = Rgb(sky.GetColor("_Horizon", NoonHorizon));
    // The fallback has been leaned already by GatherSun, so only the sky's own direction is leaned
    // here.
    frame.skyToSun = sky.Has("_SunDir") ? Leaned(sky.GetVector("_SunDir").XYZ()) : frame.toSun;
    frame.cloud = sky.GetFloat("_Cloud");

    const PropertyBlock& globals = ShaderGlobals();
    frame.night = sky.GetFloat("_Night", globals.GetFloat("_ZolvanNight"));
    frame.snowCover = globals.GetFloat("_ZolvanSnow");
    frame.wetness = globals.GetFloat("_ZolvanWet");
    // The stronger of the two counts; they do not add up.
    frame.fillLight = std::max(globals.GetFloat("_ZolvanMallFill"), air.roomLight);
    frame.leafColor = Rgb(globals.GetColor("_ZolvanLeaves", SummerLeaves));
    frame.grassColor = Rgb(globals.GetColor("_ZolvanGrass", SummerGrass));
}

/// Turns the light that the atmosphere describes into what an eye under that sky would see.
void Adapt(FrameUniforms& frame)
{
    // Peaks halfway into the night and is gone at both ends: night 0.25 gives 0.75, 0.5 gives 1,
    // and 0 or 1 gives 0.
    const float dusk = 4 * frame.night * (1 - frame.night);
    // A clear noon gives 1, an overcast noon 1.25, a clear mid-dusk 1 + 0.175 + 0.45 = 1.625 and
    // full night 1.35.
    const float exposure = 1 + NightAdaptation * frame.night + DuskAdaptation * dusk +
                           CloudAdaptation * frame.cloud * (1 - frame.night);
    // Squaring lets thin cloud take little: half cover scatters 0.8 * 0.25 = 0.2 of the sunlight.
    const Vec3 scattered = frame.sunColor * (CloudScatter * Math::Square(frame.cloud));
    // The mean of the three channels, so scattered light loses the sun's tint.
    const Vec3 overcast = Vec3::One * ((scattered.x + scattered.y + scattered.z) / 3);
    // Squared as in Linear, because it joins the ambient light. It must be read before the horizon
    // is lifted below.
    const Vec3 afterglow = frame.skyHorizon * frame.skyHorizon * (0.14f * dusk);

    frame.sunColor = (frame.sunColor - scattered) * Lerp(Vec3::One, DuskSunGain, dusk) * exposure;
    const Vec3 blueHour = BlueHourLift * (dusk * frame.cloud + 0.35f * frame.night);
    const float glow = frame.night * frame.cloud;
    const Vec3 lift = blueHour + CityGlowLift * glow;
    const Vec3 diffuse = afterglow + CityGlow * glow;
    // Sky and fog get additions but no exposure. Horizon and fog share one lift, which keeps the
    // difference between them as authored.
    frame.skyTop += DuskSkyLift * (dusk * (1 - frame.cloud)) + lift;
    frame.skyHorizon += lift;
    frame.fogColor += lift;
    // Scattered sunlight comes mostly from above: 0.8 to the sky, 0.2 to the equator and none to
    // the ground.
    frame.ambientSky = (frame.ambientSky + overcast * 0.8f + diffuse) * exposure;
    frame.ambientEquator = (frame.ambientEquator + overcast * 0.2f + diffuse) * exposure;
    frame.ambientGround *= exposure;
}

/// Takes the sky away: what the fog swallows is black.
void GoBelowGround(FrameUniforms& frame, float sight)
{
    constexpr float DimmingShare = 0.3f;
    // A sight of 20 starts the fog at 14 with a scale of 1 / 6, so it is complete at 20.
    frame.fogStart = sight * (1 - DimmingShare);
    frame.fogScale = 1 / (sight * DimmingShare);
    // This has to follow Adapt, whose lifts would otherwise tint the black again.
    frame.fogColor = frame.skyTop = frame.skyHorizon = frame.skyToSun = Vec3::Zero;
    frame.cloud = 1;
}

} // namespace

// Squaring approximates the step from display to linear values: 0.5 becomes 0.25.
Vec3 ViewLighting::Linear(const Color& color)
{
    return Rgb(color * color);
}

void ViewLighting::Gather(const CameraView& view, FrameUniforms& frame)
{
    frame.viewProjection = view.viewProjection;
    frame.cameraRight = view.right * view.halfExtent.x;
    frame.cameraUp = view.up * view.halfExtent.y;
    frame.cameraForward = view.forward;
    frame.cameraPosition = view.position;
    frame.nearClip = view.nearClip;
    frame.farClip = view.farClip;
    // Wrapped while still a double, so the float receives a small number: 7205 seconds become 5.
    frame.time = float(Math::Repeat(Clock::Game(), TimeWrapSeconds));
    frame.cloudTime = float(Clock::Game());
    frame.particleFade = RenderQuality::Current().softParticles ? ParticleFadeMetres : 0;

    GatherSun(frame);
    GatherAir(frame);
    Adapt(frame);
    if (const float sight = Atmosphere::Current().sightBelowGround; sight > 0)
        GoBelowGround(frame, sight);
    GatherLocalLights(view, frame);
}

// Without a sun the direction is still a unit vector, straight up, and the black colour makes it
// harmless.
void ViewLighting::GatherSun(FrameUniforms& frame)
{
    const Light* sun = FindSun();
    sunShadows = sun && sun->shadows;
    frame.toSun = sun ? Leaned(-sun->Object().Forward()) : Vec3::Up;
    frame.sunColor = sun ? Linear(sun->color) * SunGain * sun->intensity : Vec3::Zero;
}

void ViewLighting::GatherLocalLights(const CameraView& view, FrameUniforms& frame)
{
    lights.clear();
    for (const Light& light : Objects::Each<Light>()) {
        if (!light.Enabled() || light.kind == LightKind::Directional || light.intensity <= 0)
            continue;
        const Vec3 position = light.Position();
        // The box around the light's reach is tested, so a light outside the view still counts
        // when its range may touch it.
        if (!view.Sees(Bounds{position, position}.Grown(light.range)))
            continue;
        const float distance = Distance(position, view.position);
        // Intensity 2 and range 10 at distance 4 score 20 / 5 = 4. The added 1 keeps a light at
        // the camera from dividing by zero.
        lights.push_back({&light, position, light.intensity * light.range / (distance + 1)});
    }
    // Sorted before the cut, so the least important lights are the ones dropped.
    std::ranges::sort(lights, std::greater(), &Candidate::importance);
    lights.resize(std::min(lights.size(), FrameUniforms::MaximumLights));

    for (size_t i = 0; i < lights.size(); ++i) {
        const Light& light = *lights[i].light;
        FrameUniforms::LocalLight& packed = frame.lights[i];
        // Positions are relative to the camera, unlike those kept in the candidates, which
        // LightsFor compares with world bounds.
        packed = {.position = lights[i].position - view.position,
                  .inverseRangeSquared = 1 / Math::Square(light.range),
                  .color = Linear(light.color) * (light.intensity * LocalLightGain),
                  .direction = light.Object().Forward()};
        if (light.kind != LightKind::Spot)
            continue;
        // The cone is at full strength over its inner half.
        const float rim = std::cos(Math::Radians(light.spotAngle / 2));
        const float core = std::cos(Math::Radians(light.spotAngle / 4));
        // Scale and offset map the cosine to 0 at the rim and 1 at the core. A 60 degree cone has
        // cosines 0.866 and 0.966, so about 10 and -8.7. The floor guards very narrow cones.
        packed.coneScale = 1 / std::max(core - rim, 1e-4f);
        packed.coneOffset = -rim * packed.coneScale;
    }
}

ViewLighting::Selection ViewLighting::LightsFor(const Bounds& bounds, int layer) const
{
    const int budget =
        std::min(RenderQuality::Current().pixelLights, RenderQuality::MaximumPixelLights);
    Selection selection;
    // The list is in order of importance, so stopping at the budget keeps the best. Lights 0, 3
    // and 5 pack to 0x530 with count 3; the count is needed because index 0 looks like an empty
    // slot. Four bits hold indices up to 15.
    for (uint32_t i = 0; i < lights.size() && selection.count < budget; ++i) {
        const Light& light = *lights[i].light;
        if ((light.layerMask >> layer & 1) &&
            bounds.DistanceSquaredTo(lights[i].position) < Math::Square(light.range))
            selection.indices |= i << 4 * selection.count++;
    }
    return selection;
}

} // namespace Zolvan
