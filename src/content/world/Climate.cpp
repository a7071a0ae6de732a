/*
 * Puts together the environment of a map: sun, climate, rain, snow, street lights, sign font and
 * live weather. `AddWorldEnvironment` creates the objects and hands their parts to the
 * `WorldClimate` component, which holds the sun, both emitters and the shared materials.
 */
#include "content/world/Climate.h"

#include "content/kit/Materials.h"
#include "engine/net/NetworkObject.h"
#include "engine/render/Light.h"
#include "engine/render/ParticleEmitter.h"
#include "engine/ui/text/Font.h"
#include "game/world/environment/RealWorldWeather.h"
#include "game/world/environment/StreetLighting.h"
#include "game/world/environment/WorldClimate.h"
#include "game/world/props/WorldSignFont.h"
#include "hud/views/ClimateHud.h"

namespace Zolvan {
namespace {

/// An emitter that lets its particles go downwards from a square of that width.
ParticleEmitter& AddCloud(SceneObject& parent, const std::string& name, float width, Vec3 fall)
{
    // Turning the child so that its forward axis is the fall lays the box's wide sides across the
    // fall, with its depth of 2 along it.
    auto& cloud = parent.CreateChild(name, {}, Quat::LookRotation(fall, Vec3::Forward))
                      .Add<ParticleEmitter>();
    cloud.materials = {Material::Create(name, Shaders::Effects)};
    // Neither cloud starts by itself; the climate is given both.
    cloud.playOnEnable = false;
    cloud.boxSize = {width, width, 2};
    return cloud;
}

ParticleEmitter& AddRain(SceneObject& parent)
{
    ParticleEmitter& rain = AddCloud(parent, "Rain", 22, {0.1f, -1, -0.12f});
    // At 12 to 14 a second, a drop falls about 16 to 20 units in its life. Change speed and
    // lifetime together to keep that reach.
    rain.lifetime = {1.35f, 1.45f};
    rain.speed = {12, 14};
    rain.size = {0.016f, 0.028f};
    rain.streakSeconds = 0.075f;
    rain.color = {0.78f, 0.85f, 0.95f, 0.42f};
    return rain;
}

ParticleEmitter& AddSnow(SceneObject& parent)
{
    ParticleEmitter& snow = AddCloud(parent, "Snow", 18, {0.04f, -1, -0.1f});
    snow.lifetime = {9.5f, 10.5f};
    snow.speed = {1.6f, 2.6f};
    snow.size = {0.035f, 0.075f};
    snow.coneAngle = 9;
    snow.flutter = 0.45f;
    snow.color = {0.96f, 0.98f, 1, 0.92f};
    return snow;
}

std::shared_ptr<Material> BulbMaterial()
{
    auto bulb = Material::Create("LampBulb", Shaders::Standard, {0.93f, 0.91f, 0.84f});
    bulb->SetFloat("_Glossiness", 0.7f);
    bulb->SetColor("_NightGlow", {1.7f, 1.4f, 0.9f});
    return bulb;
}

} // namespace

Light& AddSun(SceneObject& parent)
{
    auto& sun = parent.CreateChild("Sun", {}, Quat::Euler(48, 35, 0)).Add<Light>();
    sun.kind = LightKind::Directional;
    sun.color = {1, 0.93f, 0.8f};
    sun.intensity = 1.05f;
    sun.shadows = true;
    return sun;
}

void AddWorldEnvironment(SceneObject& root)
{
    SceneObject& holder = root.CreateChild("WorldClimate");
    // The component is added before its fields are filled, so the activation hold must last until
    // the end of this function.
    auto& climate = holder.Add<WorldClimate>();
    climate.surfaceShader = Shader::Find(Shaders::SeasonSurface);
    climate.skyTemplate = Material::Create("WorldSky", Shaders::WorldSky);
    climate.sun = AddSun(root);
    climate.leafMaterials = Materials::Leaves();
    climate.groundMaterials = Materials::Grounds();
    climate.windowMaterials = Materials::Windows();
    climate.rain = AddRain(holder);
    climate.snow = AddSnow(holder);
    holder.Add<ClimateHud>();
    holder.Add<StreetLighting>().bulbMaterial = BulbMaterial();

    // One font object serves every environment built in this process.
    static const auto signFont = std::make_shared<Font>("World signs");
    root.CreateChild("WorldSignFont").Add<WorldSignFont>().signs = signFont;

    SceneObject& weather = root.CreateChild("RealWorldWeather");
    weather.Add<NetworkObject>();
    weather.Add<RealWorldWeather>();
}

} // namespace Zolvan
