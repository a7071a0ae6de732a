/*
 * Puts one street of facades through low graphics settings, day, night and snow, and checks that
 * its look, collisions and number of lights hold. The lights are counted once before these changes
 * and once after them, and the two counts must agree. Last, the preview is cleared and both the
 * hour and the weather are compared with the real ones.
 */
#include "engine/core/Text.h"
#include "engine/render/Light.h"
#include "engine/scene/Scene.h"
#include "game/conflict/incidents/CityIncident.h"
#include "game/world/environment/ClimateGlobals.h"
#include "scenarios/work/KeepLook.h"
#include "scenarios/work/WorkScenarios.h"
#include "scenarios/work/city/CityScenario.h"

namespace Zolvan {
namespace {

/// Leaves out what comes and goes by itself: other districts, and the glow of fires.
size_t CountLights()
{
    const auto lasting = [](const Light& light) {
        const std::string& scene = light.Object().GetScene().Name();
        // Lights outside the chunk scenes count, and of the chunks only those of this street. A
        // neighbouring district that loads between the two counts therefore makes no difference,
        // nor does a light under an incident.
        return (!scene.starts_with("Chunk_") || scene.starts_with("Chunk_Profsoyuznaya")) &&
               !light.Object().GetInParents<CityIncident>();
    };
    return Where(Objects::FindAll<Light>(), lasting).size();
}

/// The facades keep their look through the weather, low settings, night and winter.
class FutureStreetsScenario final : public CityScenario {
    Routine Scenario() override
    {
        co_await Review();
        co_await Leave(2);
    }

    Routine Review()
    {
        const OnExit restore = KeepLook();
        climate = WorldClimate::Active();
        CityGraphics::Select(CityGraphicsMode::Beautiful, false);
        co_await Travel(FacadeStreet);
        CheckFacades();
        const size_t lights = CountLights();
        co_await CheckLowSettings();

        const Pose house = Nearest(Houses(), player->Position())->Object().WorldPose();
        // One view serves both hours, so the day and night pictures can be compared. The aim is 4
        // m above the house's origin.
        const OnExit framed = Frame(BeforeHouse(house, {17, 5, 37}), house.position + Vec3::Up * 4);
        co_await ShowHour(false);
        co_await ShowHour(true);

        climate->SetPreview(WorldSeason::Winter, WorldWeather::Snow, 14);
        co_await Seconds(0.3);
        Check(ShaderGlobals().GetFloat(ClimateGlobals::Snow) > 0, "WINTER_SURFACES_REMAIN_ACTIVE");
        // The sum was taken in the beautiful mode, so this comparison also relies on that mode
        // having been put back after the low settings.
        Check(CountLights() == lights, "NO_EXTRA_ARCHITECTURE_LIGHTS");

        climate->ClearPreview();
        co_await Seconds(0.3);
        CheckRealTime();
        CheckRealWeather();
    }

    void CheckFacades()
    {
        Check(Facades().size() >= 2, "FUTURE_FACADES_STREAMED");
        Check(Some(Facades(), ShowsMasonry), "SIGNAL_SURVIVES_WEATHER_BINDING");
        const auto weathered = [](const MeshRenderer& facade) {
            return AnyMaterial(facade, [](const Material& material) {
                return Text::Contains(material.Name(), "weather runtime");
            });
        };
        // Stricter than the masonry check: a single facade without a weathered material fails,
        // whereas one facade with masonry is enough there.
        Check(Every(Facades(), weathered), "FACADE_WEATHER_SURFACES_PRESERVED");
    }

    Routine CheckLowSettings()
    {
        // The boxes are collected before the switch, so the very same ones are examined after it.
        // The facades are searched anew, because it is their present materials that matter.
        const auto houses = Houses();
        CityGraphics::Select(CityGraphicsMode::Performance, false);
        co_await NextFrame();
        Check(Every(houses, std::mem_fn(&Collider::ActiveAndEnabled)),
              "LOW_SETTINGS_KEEP_BUILDING_COLLISIONS");
        Check(Some(Facades(), ShowsMasonry), "FUTURE_IDENTITY_ON_LOW_SETTINGS");
        CityGraphics::Select(CityGraphicsMode::Beautiful, false);
    }

    Routine ShowHour(bool night)
    {
        Check(climate->SetPreview(WorldSeason::Summer, WorldWeather::Sun, night ? 23 : 14),
              "LOCAL_LIGHTING_PREVIEW");
        // The darkness is read after a second under the preview; at 23 it must be above 0.9 and at
        // 14 below 0.1, so a half-finished change fails either way.
        co_await Seconds(1);
        const float darkness = ClimateGlobals::NightAmount();
        Check(night ? darkness > 0.9f : darkness < 0.1f, "FACADE_FOLLOWS_DAY_NIGHT");
        co_await Picture(night ? "future-street-night" : "future-street-day", 0, 1);
    }

    void CheckRealWeather()
    {
        const ClimateState shown = climate->Current();
        const ClimateState real = WorldClimate::AutomaticClimate();
        // Takes a pointer to a member so that one tolerance of 0.01 serves rain, snow and cloud.
        // The season has to match exactly.
        const auto same = [&](float ClimateState::*amount) {
            return std::abs(shown.*amount - real.*amount) < 0.01f;
        };
        Check(shown.season == real.season && same(&ClimateState::rain) &&
                  same(&ClimateState::snow) && same(&ClimateState::cloud),
              "REAL_WEATHER_RESTORED");
    }

    // Set at the start of the review, before the steps that preview or read the weather.
    Ref<WorldClimate> climate;
};

} // namespace

WorkSmokeTest& WorkScenarios::AddFutureStreets(SceneObject& object)
{
    return object.Add<FutureStreetsScenario>();
}

} // namespace Zolvan
