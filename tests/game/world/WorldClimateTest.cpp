#include "game/world/environment/WorldClimate.h"
#include "content/kit/Materials.h"
#include "content/world/Climate.h"
#include "engine/core/Files.h"
#include "engine/core/RecordJson.h"
#include "engine/render/Atmosphere.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleEmitter.h"
#include "engine/scene/Scenes.h"
#include "game/world/environment/ClimateGlobals.h"
#include "game/world/environment/RealWorldWeather.h"
#include "game/world/environment/StreetLighting.h"
#include "game/world/environment/WeatherShelter.h"
#include "game/world/graphics/CityGraphics.h"
#include "game/world/sound/CitySoundscape.h"
#include "hud/views/ClimateHud.h"
#include "support/Obstacles.h"
#include "support/game/GameTest.h"

namespace Zolvan {
namespace {

/// A host in the starter room, which is given the city's environment.
class WorldClimateTest : public GameTest {
protected:
    // The variable belongs to the whole process, so the destructor removes it again. The backend
    // is a member of the base class and already has its URL here.
    WorldClimateTest() { setenv("ZOLVAN_FORECAST_URL", backend.Url().c_str(), 1); }
    ~WorldClimateTest() override { unsetenv("ZOLVAN_FORECAST_URL"); }

    void Start()
    {
        backend.character.profile =
            CharacterProfile{.name = "Тимур", .endurance = 3, .strength = 2, .communication = 1};
        Host();
        {
            // The hold ends with the inner block, before Active() is asked for the climate and the
            // weather below.
            const ActivationHold hold;
            AddWorldEnvironment(SceneObject::Create("Environment"));
        }
        climate = WorldClimate::Active();
        weather = RealWorldWeather::Active();
        // Needs the server that Host() started.
        network->Server().Spawn(weather->Object());
        RunFor(0.5);
    }

    const std::string cacheFile = Files::DataPath("zevud-weather.json");
    Ref<WorldClimate> climate;
    Ref<RealWorldWeather> weather;
};

TEST_F(WorldClimateTest, LiveWeatherIsShownCachedAndGoesStale)
{
    // JSON cut off in the middle: loading it must cost one log line and not keep the live weather
    // from arriving.
    ASSERT_TRUE(Files::Replace(cacheFile, R"({"available":true,"cloud":)"));
    backend.intercept =
        [](const StandInBackend::Request& request) -> std::optional<StandInBackend::Reply> {
        if (!request.path.starts_with("/v1/forecast"))
            return std::nullopt;
        // The observation is dated 7190 seconds before StartUtc. The caption is checked once near
        // that age and again 11 seconds later, past 7201, so the two checks enclose the age at
        // which data counts as stale.
        const Json current = Json::Object({{"time", int64_t(StartUtc) - 7190},
                                           {"temperature_2m", -4.2},
                                           {"weather_code", 3},
                                           {"cloud_cover", 100},
                                           {"snow_depth", 0.2}});
        return {{200, Json::Object({{"current", current}})}};
    };
    Start();
    Await([this] { return climate->Current().snowCover == 1; });
    EXPECT_TRUE(ClimateGlobals::IsWinter()) << "snow in July";

    EXPECT_EQ(Logged("Weather cache unavailable"), 1);
    EXPECT_EQ(ClimateHud::Caption(*climate), "Казань · 15 07 2026 · 12:00 · Пасмурно · -4°C");
    // The broken file has been replaced by the live report, whose weather code was 3.
    EXPECT_EQ(Forecast::ParseCache(Files::Read(cacheFile).value()).value().code, 3);

    RunFor(11);
    EXPECT_EQ(ClimateHud::Caption(*climate),
              "Казань · 15 07 2026 · 12:00 · Погода: данные устарели");
    // Stale weather must not disturb the clock.
    EXPECT_NEAR(weather->UtcNow(), Clock::Utc(), 0.1);
}

TEST_F(WorldClimateTest, AFreshCacheBridgesAnOutage)
{
    // Dated at the start of the test, so the record is fresh. No intercept is installed for the
    // forecast, and the rain of code 61 can come from the cache alone.
    RealWeatherSnapshot cached{.weatherUnix = int64_t(StartUtc), .code = 61, .available = true};
    ASSERT_TRUE(Files::Replace(cacheFile, RecordJson::Write(cached)));
    Start();
    Await([this] { return Logged("ZOLVAN_REAL_WEATHER_UNAVAILABLE") == 1; });
    EXPECT_EQ(weather->Description(), "Дождь");

    // Nothing but the cloud value differs from the record that was accepted above, so the refusal
    // is due to it.
    cached.cloud = 40;
    EXPECT_FALSE(Forecast::ParseCache(RecordJson::Write(cached)));
}

TEST_F(WorldClimateTest, ChunksTakeTheWeatherAndLampLightUntilTheGameIsLeft)
{
    // The chunk and its renderers exist before the environment does, so the climate has to find
    // what is already loaded.
    Scene& chunk = Scenes::Create("Chunk_Test_Street");
    const auto lawn = Materials::Grounds().front();
    const auto glass = Material::Create("Glass");
    glass->SetFloat("_Mode", 1);
    const auto add = [&](const char* name, float x) {
        return Ref(
            MeshRenderer::AddTo(chunk.CreateObject(name, {x, 0, 0}), nullptr, {lawn, glass}));
    };
    // Three renderers with the same two materials. The verges must end up sharing one runtime copy
    // of the lawn, while the pond keeps the original, which shows that the object counts and not
    // just its material. Glass stays as it is on the verge.
    const auto verge = add("Verge", 0);
    const auto otherVerge = add("Verge", 5);
    const auto pond = add("PondWater", 0);
    for (const float x : {10, 20, 30, 40, 95})
        add("PF_Lamp", x);
    Start();

    EXPECT_EQ(verge->materials[0], otherVerge->materials[0]);
    EXPECT_EQ(verge->materials[0]->GetFloat("_Ground"), 1);
    EXPECT_EQ(verge->materials[0]->Name(), lawn->Name() + " (weather runtime)");
    EXPECT_EQ(verge->materials[1], glass);
    EXPECT_EQ(pond->materials[0], lawn);

    auto& lamps = climate->Require<StreetLighting>();
    // At noon no lamp is lit; the same call after the preview has moved the hour to 23 fills the
    // whole budget.
    lamps.LightAround(Vec3::Zero);
    EXPECT_EQ(lamps.ActiveLights(), 0);
    EXPECT_FALSE(ClimateGlobals::IsWinter());
    climate->SetPreview(WorldSeason::Winter, WorldWeather::Snow, 23);
    EXPECT_TRUE(ClimateGlobals::IsWinter());
    lamps.LightAround(Vec3::Zero);
    EXPECT_EQ(lamps.ActiveLights(), CityGraphics::RoadLightBudget());
    // From x = 125 the lamps at 95 and 40 are 30 and 85 away, and the next one, at 30, is 95 away.
    // Two lights thus put the reach between 85 and 95.
    lamps.LightAround(Vec3(125, 0, 0));
    EXPECT_EQ(lamps.ActiveLights(), 2);
    EXPECT_EQ(ClimateHud::Caption(*climate), "Просмотр · 15 07 2026 · 23:00 · Снег");

    // Leaving has to undo what outlives the environment: the chunk still holds its renderers, and
    // the globals would carry winter and night into whatever runs next.
    Leave();
    EXPECT_EQ(verge->materials[0], lawn);
    EXPECT_EQ(ClimateGlobals::NightAmount(), 0);
    EXPECT_FALSE(ClimateGlobals::IsWinter());
    EXPECT_EQ(Atmosphere::Current().sky, nullptr);
}

TEST_F(WorldClimateTest, RoofsAndSheltersKeepTheRainOutAndTheMetroTheDaylight)
{
    Start();
    AddBox({100, 40, 0}, {10, 1, 10});
    SceneObject& pavilion = SceneObject::Create("Pavilion");
    pavilion.SetPosition({200, 0, 0});
    auto& shelter = pavilion.Add<WeatherShelter>();
    // A cube of 8 reaches 4 from its centre on each axis, and cornerSum cuts its corners off. The
    // point (203, 1) is 3 + 1 = 4 from the centre, within 5, and stays dry. The point (203, 3) is
    // within 4 on both axes, but 3 + 3 = 6 exceeds 5, so it rains there.
    shelter.size = Vec3::One * 8;
    shelter.cornerSum = 5;
    climate->SetPreview(WorldSeason::Autumn, WorldWeather::Rain, 12);
    // Surround() comes right before the reading, so that the answer belongs to this point and not
    // to the previous one.
    const auto rainsAt = [this](Vec3 point) {
        RunFor(0.25);
        climate->Surround(point);
        return climate->rain->Playing();
    };

    EXPECT_TRUE(rainsAt({110, 0, 0}));
    EXPECT_FALSE(rainsAt({100, 0, 0}));
    EXPECT_FALSE(climate->Indoors()) << "a roof without walls";
    EXPECT_FALSE(rainsAt({203, 0, 1}));
    EXPECT_TRUE(rainsAt({203, 0, 3}));

    EXPECT_EQ(Atmosphere::Current().sightBelowGround, 0);
    climate->Surround({0, -43, 0});
    EXPECT_GT(Atmosphere::Current().sightBelowGround, 0);
}

TEST_F(WorldClimateTest, FootstepsFollowTheStrideTheGroundAndTheVolume)
{
    Start();
    // Puts the player back on the same spot, moves it by a fixed distance before each frame and
    // returns how many footsteps that added. Runs can be compared because the ground is the same
    // in all of them.
    const auto stepsIn = [this](int frames, float metresAFrame) {
        Place({-12, 0.02, 20});
        const int before = Own<CitySoundscape>().FootstepsPlayed();
        for (int i = 0; i < frames; ++i) {
            player->Object().SetPosition(player->Position() + Vec3::Right * metresAFrame);
            Step();
        }
        return Own<CitySoundscape>().FootstepsPlayed() - before;
    };

    // The stride grows with speed: 130 frames of 0.025 m make 3.25 m in five steps, and 90 frames
    // of about 0.067 m make 6 m in five steps as well. Moving 2 m a frame is a jump, not a walk,
    // and gives no step.
    EXPECT_EQ(stepsIn(130, 1.5f / 60), 5);
    EXPECT_EQ(stepsIn(90, 4.0f / 60), 5);
    EXPECT_EQ(stepsIn(5, 2), 0);

    climate->SetPreview(WorldSeason::Winter, WorldWeather::Snow, 12);
    // The count is of no interest here; walking brings Surface() up to date.
    stepsIn(90, 4.0f / 60);
    EXPECT_EQ(Own<CitySoundscape>().Surface(), FootSurface::Snow);
    // The walk itself is the same as in the snow, so the change to stone comes from where the
    // climate was told it is.
    climate->Surround({0, -43, 0});
    stepsIn(90, 4.0f / 60);
    EXPECT_EQ(Own<CitySoundscape>().Surface(), FootSurface::Stone) << "in the metro";

    // Two turns reach silence, in which no footsteps are counted, and a third brings the sound
    // back at 0.65.
    CitySoundscape::CycleVolume();
    CitySoundscape::CycleVolume();
    EXPECT_EQ(stepsIn(90, 4.0f / 60), 0);
    CitySoundscape::CycleVolume();
    EXPECT_EQ(CitySoundscape::Volume(), 0.65f);

    // One name gives two surfaces, so the position takes part in the decision along with the name.
    EXPECT_EQ(CitySoundscape::ResolveSurface("RoadPaving", {10, 0, -190}, false),
              FootSurface::Asphalt);
    EXPECT_EQ(CitySoundscape::ResolveSurface("RoadPaving", {0, 0, -107}, false),
              FootSurface::Stone);
    EXPECT_EQ(CitySoundscape::ResolveSurface("CourtyardGround", {}, false), FootSurface::Stone);
    EXPECT_FLOAT_EQ(CitySoundscape::WaterWeight({300, 0, 592.5}), 0.5f);
}

} // namespace

} // namespace Zolvan
