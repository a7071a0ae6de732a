/*
 * Takes one client through a series of weather previews and checks the shader globals, the sun and
 * the particle emitters after them. Script connects, finds the climate, compares its hour with two
 * clocks and then runs ShowSeasons, which relies on that climate reference. Show sets a preview
 * and waits before its shot, so the checks that follow it read a settled state. The roof test
 * needs rain to be set first. Disconnecting comes last, because it takes away the climate that the
 * earlier steps read.
 */
#include "engine/render/Atmosphere.h"
#include "engine/render/Light.h"
#include "engine/render/ParticleEmitter.h"
#include "game/session/connection/NetworkConnectionUI.h"
#include "game/world/environment/ClimateGlobals.h"
#include "game/world/environment/WorldClimate.h"
#include "scenarios/harness/SmokeRegistry.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {
namespace {

float SnowCover()
{
    return ShaderGlobals().GetFloat(ClimateGlobals::Snow);
}

/// The seasons, rain, snow and night on one client, a roof against the rain, and that leaving the
/// game takes the climate along.
class ClimateSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        travel = {
            .requestLabel = "{}", .readyLabel = "", .seconds = setup.deadline, .settleSeconds = 1};
        PressConnect();
        co_await EnterWorld();
        climate = Objects::FindFirst<WorldClimate>();
        co_await Seconds(1);
        Check(climate && climate->ClimateMaterialCount() > 10 &&
                  climate->surfaceShader->Supported(),
              "CLIMATE_LOADED_SUPPORTED");
        // Three hours are 10800 seconds. Added to Unix time, they make the UTC fields of DateTime
        // read as Moscow time, so 21:30 UTC becomes 00:30.
        constexpr int64_t MoscowOffset = 3 * 3600;
        const DateTime moscow = DateTime::FromUnix(Clock::UnixSeconds() + MoscowOffset);
        Check(ShowsHour(climate->AutomaticClimate().hour) && ShowsHour(moscow.HourOfDay()),
              "SHARED_SERVER_CLOCK");

        co_await Travel({360, -14, 440}, "TRAVEL_TO_DISTRICT");
        co_await ShowSeasons();

        // Rain has to be set before going inside. Under a clear sky no emitter would play anywhere
        // and Dry would prove nothing about the roof.
        climate->SetPreview(WorldSeason::Autumn, WorldWeather::Rain, 12);
        co_await Travel({0, 1.8, 32}, "ENTER_MOSQUE");
        Check(climate->Sheltered() && Dry(), "NO_PRECIPITATION_IN_MOSQUE");
        // Compares shader addresses, so a material matches only when it uses the very shader
        // object that the climate holds.
        const auto takesSnow = [this](const auto& material) {
            return &material->GetShader() == climate->surfaceShader;
        };
        Check(
            std::ranges::none_of(
                Objects::FindByName("KulSharifInterior")->Require<Renderer>().materials, takesSnow),
            "INTERIOR_HAS_NO_SNOW_SHADER");

        climate->ClearPreview();
        co_await Seconds(0.2);
        Check(!climate->PreviewActive(), "RETURN_TO_SHARED_WEATHER");

        ui->CancelAccountConnection();
        // Leaving may destroy the climate or merely shut it down, so an empty reference counts as
        // done, here and in the check below.
        co_await Until([this] { return !climate || !climate->Initialized(); });
        Check(SnowCover() == 0 && ClimateGlobals::NightAmount() == 0 &&
                  (!climate || (climate->ClimateMaterialCount() == 0 && Dry())),
              "CLIMATE_CLEANUP");
    }

    Routine ShowSeasons()
    {
        // Held in a named variable so that the camera framing lasts until the routine ends,
        // through all five shots.
        const OnExit framed = Frame({350, -10, 444}, {425, 0, 267});
        co_await Show("summer", WorldSeason::Summer, WorldWeather::Sun, 12);
        // Kept as the yardstick for the night step: with a noon intensity of 1.2, the sun at 23
        // must be below 0.6.
        const float summerSun = climate->sun->intensity;

        co_await Show("rain", WorldSeason::Autumn, WorldWeather::Rain, 16);
        Check(!climate->rain->Particles().empty() && !climate->snow->Playing(), "RAIN_ONLY");
        co_await CheckFall(climate->rain, 1, "RAIN_FALLS");

        co_await Show("snow", WorldSeason::Winter, WorldWeather::Snow, 12);
        Check(!climate->snow->Particles().empty() && !climate->rain->Playing() &&
                  SnowCover() > 0.99f,
              "SNOW_AND_COVER");
        co_await CheckFall(climate->snow, 0.15f, "SNOW_FALLS");

        co_await Show("spring", WorldSeason::Spring, WorldWeather::Sun, 10);
        Check(Dry() && SnowCover() == 0, "SPRING_THAW");

        co_await Show("night", WorldSeason::Summer, WorldWeather::Sun, 23);
        Check(climate->sun->intensity < summerSun / 2 && ClimateGlobals::NightAmount() > 0.95f,
              "NIGHT_LIGHTING");
        const std::shared_ptr<Material> sky = Atmosphere::Current().sky;
        Check(sky && sky->ShaderName() == Shaders::WorldSky && sky->GetFloat("_Night") > 0.95f,
              "NIGHT_SKY_AFTER_SCENE_SWITCH");
    }

    Routine Show(std::string label, WorldSeason season, WorldWeather weather, float hour)
    {
        Check(climate->SetPreview(season, weather, hour), "PREVIEW_" + label);
        // Snow gets longer because its caller expects cover above 0.99, which builds up over time.
        co_await Seconds(weather == WorldWeather::Snow ? 7 : 2);
        co_await Shot(label, {.inCaptureFolder = true,
                              .leadSeconds = 0,
                              .settleSeconds = 3,
                              .line = CaptureLine::Before});
    }

    // Proves motion by following one particle through two snapshots of the emitter, matched by
    // seed because its place in the list may change. With a distance of 0.15, a flake first seen
    // at y 10 must be below 9.85 afterwards.
    Routine CheckFall(Ref<ParticleEmitter> emitter, float distance, std::string label)
    {
        const auto before = emitter->Particles();
        // More than 0.4 of life left lets the chosen particle outlast the 0.2 second wait, so its
        // absence afterwards is a real failure.
        const auto young = std::ranges::find_if(
            before, [](const Particle& particle) { return particle.remaining > 0.4f; });
        Check(young != before.end(), label + "_PARTICLE");
        const Particle chosen = *young;

        co_await Seconds(0.2);
        const auto after = emitter->Particles();
        const auto same = std::ranges::find(after, chosen.seed, &Particle::seed);
        Check(same != after.end() && same->position.y < chosen.position.y - distance, label);
    }

    bool ShowsHour(double hour) const
    {
        // The remainder wraps round midnight: 23.99 against 0 gives -0.01, not 23.99. The
        // tolerance of 0.02 hours is 72 seconds.
        return std::abs(std::remainder(climate->Current().hour - hour, 24)) < 0.02;
    }
    bool Dry() const { return !climate->rain->Playing() && !climate->snow->Playing(); }

    Ref<WorldClimate> climate;
};

const bool registered = SmokeRegistry::Add<ClimateSmokeTest>({
    .flag = "-zolvan-climate-smoke",
    .objectName = "ClimateSmokeTest",
    .word = "CLIMATE",
    .deadline = 180,
});

} // namespace

} // namespace Zolvan
