/*
 * Plays one smoke run under an elevated camera, from sign-in to a written report. Script enters
 * the world, closes the onboarding panels, checks the art catalogs, swaps the follow camera and
 * then travels to the quarter, where ChooseScenario picks one branch by command-line flag. The
 * steps depend on that order: binding the view needs the player, and the camera checks need the
 * bound view and the Performance graphics. Samples gather in one list until WriteReport turns them
 * into JSON. OnVerdict undoes the movement override and the climate preview.
 */
#include "scenarios/session/topdown/TopDownQuarterSmokeTest.h"

#include "engine/core/CommandLine.h"
#include "engine/core/Files.h"
#include "engine/core/Memory.h"
#include "engine/core/RecordJson.h"
#include "engine/os/Device.h"
#include "engine/os/Window.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Resources.h"
#include "game/characters/appearance/CitizenFaceCatalog.h"
#include "game/characters/appearance/CitizenFacePresentation.h"
#include "game/characters/appearance/GarmentCatalog.h"
#include "game/characters/cameras/CityTopDownView.h"
#include "game/characters/cameras/ComicOutlineEffect.h"
#include "game/characters/cameras/ThirdPersonCamera.h"
#include "game/characters/cameras/TopDownFollowCamera.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/session/backend/BackendSettings.h"
#include "game/session/player/NetworkIdentity.h"
#include "game/world/environment/WorldClimate.h"
#include "game/world/graphics/CityGraphics.h"

namespace Zolvan {
namespace {

bool Illustrated(const std::shared_ptr<Mesh>& mesh)
{
    // The name prefix is the sole mark of this art set, so a renamed mesh fails the head and
    // wardrobe checks alike.
    return mesh->Name().starts_with("Illustrated_");
}

// The constant exists for its initializer, which registers the test during static initialization.
const bool registered =
    SmokeRegistry::Add<TopDownQuarterSmokeTest>({.flag = "-zolvan-topdown-smoke",
                                                 .objectName = "TopDownQuarterSmoke",
                                                 .word = "TOPDOWN",
                                                 .deadline = 420});

} // namespace

Routine TopDownQuarterSmokeTest::Script()
{
    // The travel and shot styles are set before the first step, because the later journeys and
    // pictures read them. A shot named "controls-walking" becomes "topdown-controls-walking.png".
    travel = {.requestLabel = "TELEPORT_REQUEST",
              .readyLabel = "TELEPORT_STREAMED",
              .seconds = 50,
              .settleSeconds = 2};
    shot = {.path = "topdown-{}.png",
            .phoneFile = "topdown-{}.png",
            .leadSeconds = 0,
            .settleSeconds = 1};

    // A phone signs in with credentials from a fixture, while other devices press the client
    // button.
    if (PhoneMode())
        co_await SignInOnPhone();
    else
        Press("ClientButton");
    co_await EnterWorld("AUTHENTICATED_WORLD", 90);
    // The identity panel has to be open before onboarding is closed, or it could appear afterwards
    // and cover the scenario. A phone run must see it within 15 seconds; elsewhere it is awaited
    // only while the player's identity is not yet created.
    if (PhoneMode())
        co_await Until([this] { return hud->IdentityOpen(); }, "NEW_ACCOUNT_CREATOR_READY", 15);
    else if (!Own<NetworkIdentity>().Created())
        co_await Until([this] { return hud->IdentityOpen(); });
    co_await CloseOnboarding();
    hud->Close();
    Check(!hud->IdentityOpen(), "CREATOR_CLOSED");

    CheckCatalogs();
    BindTopDownView();
    // The camera checks expect no outline pass and, on a phone, a target of 30 frames, so this
    // mode is chosen first and given two seconds to take effect.
    CityGraphics::Select(CityGraphicsMode::Performance, false);
    co_await Seconds(2);
    CheckCameraProfile();

    // A fixed season, weather and hour give each scenario the same starting light.
    Preview(WorldSeason::Summer, WorldWeather::Sun, 14);
    co_await Travel(Quarter);
    co_await ChooseScenario();
    // Also reached after the early return in ChooseScenario, which ends that routine and not this
    // one.
    CityGraphics::Reload();
}

Routine TopDownQuarterSmokeTest::ChooseScenario()
{
    // The first flag that matches wins: with both the landscape and the quiz flag, the landscape
    // review alone runs. Without a flag, the render settings, controls and weather scenarios run
    // in turn.
    if (CommandLine::Has("-zolvan-landscape-review")) {
        co_await LandscapeReview();
    } else if (CommandLine::Has("-zolvan-personal-review")) {
        co_await PersonalReview();
    } else if (CommandLine::Has("-zolvan-quiz-review")) {
        co_await QuizReview();
    } else if (CommandLine::Has("-zolvan-render-audit")) {
        co_await RenderAudit();
    } else if (CommandLine::Has("-zolvan-controls-review")) {
        co_await Controls();
        // Leaves before WriteReport, so this branch ends with a picture in place of a report.
        co_return co_await Shot("controls-walking");
    } else {
        co_await RenderSettings();
        co_await Controls();
        co_await WeatherAndProfiles();
    }
    WriteReport();
}

std::string TopDownQuarterSmokeTest::OnVerdict(bool)
{
    // A run can fail before the player exists, hence the test. Otherwise the scripted movement is
    // zeroed and the override released, whatever the verdict.
    if (player) {
        player->motor->DevelopmentMovement = {};
        player->motor->DevelopmentOverride = false;
    }
    if (const auto climate = WorldClimate::Active())
        climate->ClearPreview();
    return {};
}

Routine TopDownQuarterSmokeTest::SignInOnPhone()
{
    BackendSettings& settings = network->Require<BackendSettings>();
    // The defaults are compared before the fixture is read, since the fixture may replace both
    // endpoints.
    Check(settings.GameHost() == BackendSettings::DefaultGameHost() &&
              settings.BackendUrl() == BackendSettings::DefaultBackendUrl(),
          "DEFAULT_LAN_ENDPOINTS");
    const Credentials fixture = co_await TakeFixture("topdown-fixture.json", "LOGIN_FIXTURE", 40);
    // An empty backend in the fixture keeps the default endpoints; otherwise they must be switched
    // before SignIn uses them.
    if (!fixture.backend.empty())
        Check(settings.SetDevelopmentEndpoints(fixture.backend, fixture.gameHost),
              "ISOLATED_TEST_ENDPOINTS");
    SignIn({fixture.login, fixture.password});
}

void TopDownQuarterSmokeTest::CheckCatalogs()
{
    using std::ranges::all_of;
    const auto& faces = Resources::Require<CitizenFaceCatalog>("CitizenFaces")->looks;
    // A look passes only if its skin uses the expected shader and the device supports that shader,
    // so a fallback is caught too.
    const auto skinned = [](const CitizenFaceLook& look) {
        return look.skin->ShaderName() == "Zolvan/CitizenSkin" &&
               look.skin->GetShader().Supported();
    };
    Check(faces.size() == 6 && all_of(faces, skinned), "ILLUSTRATED_SIX_SKIN_VARIANTS");

    // Applied to every head mesh of a look, so each of them must keep all three blend shapes.
    const auto expressive = [](const std::shared_ptr<Mesh>& head) {
        return Illustrated(head) && head->Data().blendShapes.size() == 3;
    };
    Check(all_of(faces, [&](const CitizenFaceLook& look) { return all_of(look.head, expressive); }),
          "ILLUSTRATED_EXPRESSIONS_AND_LODS");

    const auto& bodies = Resources::Require<GarmentCatalog>("CharacterBodies")->looks;
    const auto dressed = [](const GarmentLook& look) {
        return all_of(look.male, Illustrated) && all_of(look.female, Illustrated);
    };
    Check(bodies.size() == 16 && all_of(bodies, dressed), "ILLUSTRATED_WARDROBE");
    Check(player->Object().GetInChildren<CitizenFacePresentation>(),
          "LIVE_PLAYER_USES_ILLUSTRATED_FACE");
}

/// Players see the game in third person; only this test looks from above.
void TopDownQuarterSmokeTest::BindTopDownView()
{
    camera = player->OwnerCamera();
    player->topDownView = camera->Object().Add<CityTopDownView>();
    player->topDownView->Bind(player);
    // The third-person controller is turned off so that two drivers do not move one camera;
    // CheckCameraProfile verifies this.
    player->cameraController->SetEnabled(false);
    follow = player->topDownView->Follow();
}

void TopDownQuarterSmokeTest::CheckCameraProfile()
{
    Check(player->TopDownEnabled() && camera->Get<CityTopDownView>() && follow->Enabled(),
          "TOPDOWN_IN_REAL_WORLD");
    Check(!camera->Require<ThirdPersonCamera>().Enabled(), "SINGLE_FOLLOW_DRIVER");
    Check(camera->occlusionCulling, "CAMERA_OCCLUSION_ENABLED");
    Check(camera->farClip <= 160, "BOUNDED_FAR_PLANE");
    Check(!OutlineEffectOn(), "NO_OUTLINE_PASS_ON_PERFORMANCE");
    // Reads as an implication: off a phone the check passes at any target rate.
    Check(!Device::IsPhone() || CityGraphics::TargetFps() == 30, "MOBILE_TARGET_30");
}

void TopDownQuarterSmokeTest::Preview(WorldSeason season, WorldWeather weather, float hour)
{
    // Needs an active climate, so call it only once the world is entered.
    WorldClimate::Active()->SetPreview(season, weather, hour);
}

std::string TopDownQuarterSmokeTest::NameOf(CityGraphicsMode graphics)
{
    // Any mode other than Beautiful is named "Performance".
    return graphics == CityGraphicsMode::Beautiful ? "Beautiful" : "Performance";
}

bool TopDownQuarterSmokeTest::OutlineEffectOn() const
{
    return camera->Require<ComicOutlineEffect>().Enabled();
}

void TopDownQuarterSmokeTest::CheckTextsFit(UiKit::Node view, std::string_view label)
{
    // Makes one check for each text, and therefore none for a view that shows no text.
    for (const Ref<UiText>& text : ShownTexts(view))
        Check(TextFits(*text), label);
}

// Records the length of each frame for the given real time, then condenses the list into one
// sample. The duration must be positive, because the percentiles and the maximum need at least one
// frame.
Routine TopDownQuarterSmokeTest::TakeSample(std::string profile, double seconds)
{
    std::vector<float> times;
    const double begin = Clock::Real();
    while (Clock::Real() - begin < seconds) {
        co_await NextFrame();
        // Unscaled time keeps the figures independent of any slowed or paused game clock.
        times.push_back(Clock::UnscaledDelta() * 1000);
    }
    // Taken before the sort so that sorting does not lower the frame rate. 300 frames in 10
    // seconds give 30.
    const double elapsed = Clock::Real() - begin;
    std::ranges::sort(times);
    // Picks from the sorted list by truncated index: with 150 frames, 0.95 gives 142.5 and so
    // entry 142, and 0.99 gives entry 148. The share must stay below 1 to remain inside the list.
    const auto percentile = [&times](float share) {
        return times[size_t(float(times.size()) * share)];
    };

    samples.push_back({.profile = profile,
                       .fps = float(double(times.size()) / elapsed),
                       .p95Ms = percentile(0.95f),
                       .p99Ms = percentile(0.99f),
                       .maxMs = times.back(),
                       .allocatedMB = float(Memory::AllocatedBytes()) / (1 << 20),
                       .frames = int32_t(times.size()),
                       .targetFps = CityGraphics::TargetFps(),
                       .width = int32_t(Window::Size().x),
                       .height = int32_t(Window::Size().y)});
    Mark("SAMPLE " + RecordJson::Write(samples.back()));
}

void TopDownQuarterSmokeTest::WriteReport()
{
    const Json report = Json::Object({{"device", Device::Model()},
                                      {"gpu", Graphics::DeviceName()},
                                      {"api", Graphics::InterfaceName()},
                                      {"physicalDevice", false},
                                      {"samples", RecordJson::ToJson(samples)}});
    CheckQuietly(Files::Replace(Files::DataPath("topdown-report.json"), report.ToString(true)),
                 "The report could not be written");
}

} // namespace Zolvan
