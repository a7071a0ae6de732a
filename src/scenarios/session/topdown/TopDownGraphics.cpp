// Graphics settings, frame-time samples and the landscape under the top-down view.
#include "engine/core/Preferences.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/RenderQuality.h"
#include "game/characters/cameras/ComicOutlineEffect.h"
#include "game/world/environment/ClimateGlobals.h"
#include "game/world/graphics/CityGraphics.h"
#include "scenarios/session/topdown/TopDownQuarterSmokeTest.h"

namespace Zolvan {
namespace {

using enum CityGraphicsMode;

constexpr std::array Profiles = {Performance, Beautiful};
constexpr const char* FrameRateButton = "GraphicsOption0";
constexpr const char* OutlineButton = "GraphicsOption8";

/// From before the outline was an option.
constexpr const char* FirstVersionSettings =
    R"({"version":1,"fps":0,"textures":1,"shadows":2,"aa":2,"distance":2,"models":2,"decoration":2,"lighting":2})";

/// Puts both graphics preferences back as they are now, absent ones included.
OnExit RestoringPreferences()
{
    using CityGraphics::PreferenceKey, CityGraphics::SettingsKey;
    // An optional keeps an absent key apart from a stored 0: the first is removed on exit, the
    // second is written back as 0.
    const auto mode = Preferences::Has(PreferenceKey)
                          ? std::optional(Preferences::GetInt(PreferenceKey))
                          : std::nullopt;
    const auto custom = Preferences::Has(SettingsKey)
                            ? std::optional(Preferences::GetString(SettingsKey))
                            : std::nullopt;
    // The values are captured by copy, because the guard outlives this function's locals.
    return OnExit([mode, custom] {
        mode ? Preferences::SetInt(PreferenceKey, *mode) : Preferences::Remove(PreferenceKey);
        custom ? Preferences::SetString(SettingsKey, *custom) : Preferences::Remove(SettingsKey);
        Preferences::Save();
    });
}

// Passes the value on as it is, without limiting it, which lets ReadOldSettings try 99.
void ApplyOutline(int value)
{
    CityGraphics::Settings settings = CityGraphics::Current();
    settings.outline = value;
    CityGraphics::ApplyCustom(settings, false);
}

// A null material gives false. The property serves as a switch: 1 passes the 0.5 threshold, 0 does
// not.
bool IsSeasonal(const std::shared_ptr<Material>& material, std::string_view property)
{
    return material && material->ShaderName() == "Zolvan/SeasonSurface" &&
           material->GetFloat(property) > 0.5f;
}

} // namespace

// SwitchOutlineInPanel expects the Beautiful profile and camera depth set here, and
// ReadOldSettings overwrites the stored preferences, so both must run under these guards.
Routine TopDownQuarterSmokeTest::RenderSettings()
{
    const OnExit preferences = RestoringPreferences();
    // Locals are destroyed in reverse order, so this guard runs before the preferences guard, and
    // anything it stores is then overwritten with the original values. The depth flag is captured
    // now, before the test turns it on.
    const OnExit view([this, depth = camera->depth] {
        hud->CloseGraphics();
        CityGraphics::Select(Performance, false);
        camera->depth = depth;
    });

    CityGraphics::Select(Performance, false);
    CityGraphics::Cycle(CityGraphicsOption::FrameRate);
    co_await NextFrame();
    Check(CityGraphics::Mode() == Custom && camera->farClip == 160,
          "CUSTOM_PERFORMANCE_KEEPS_CULLING_DISTANCE");

    // Stands for another user of camera depth: when the outline is removed, the normals must go
    // but depth must stay.
    camera->depth = true;
    CityGraphics::Select(Beautiful, false);
    co_await NextFrame();
    Check(CityGraphics::Outlines() && OutlineEffectOn() && camera->depthAndNormals,
          "BEAUTIFUL_OUTLINE_ACTIVE");
    co_await SwitchOutlineInPanel();
    co_await ReadOldSettings();

    CityGraphics::Select(Beautiful, false);
    hud->CloseGraphics();
    hud->OpenGraphics();
    co_await Seconds(0.4);
    const auto panel = hud->Object().Find("GraphicsPanel");
    Check(OnScreen(panel), "NINE_GRAPHICS_OPTIONS_FIT_SCREEN");
    CheckTextsFit(panel, "GRAPHICS_TEXT_FITS");
    co_await Shot("graphics");
}

Routine TopDownQuarterSmokeTest::SwitchOutlineInPanel()
{
    const auto customWithOutline = [this] {
        return CityGraphics::Mode() == Custom && CityGraphics::Outlines() && OutlineEffectOn();
    };
    hud->OpenGraphics();
    co_await Seconds(0.3);
    Click(hud, FrameRateButton);
    co_await NextFrame();
    Check(customWithOutline(), "FPS_CHANGE_PRESERVES_OUTLINE");

    // A copy with only the outline changed; comparing it as a whole exposes any other setting the
    // click touches.
    CityGraphics::Settings expected = CityGraphics::Current();
    expected.outline = 0;
    Click(hud, OutlineButton);
    co_await NextFrame();
    Check(!CityGraphics::Outlines() && !OutlineEffectOn() && !camera->depthAndNormals,
          "OUTLINE_OFF_REMOVES_RENDER_PASS");
    Check(camera->depth, "OUTLINE_KEEPS_OTHER_DEPTH_CONSUMER");
    Check(CityGraphics::Current() == expected, "OUTLINE_DOES_NOT_CHANGE_OTHER_SETTINGS");

    // Selecting a profile here changes only the running state; Reload has to bring back the Custom
    // settings stored by the click.
    CityGraphics::Select(Beautiful, false);
    CityGraphics::Reload();
    co_await NextFrame();
    Check(CityGraphics::Mode() == Custom && !CityGraphics::Outlines(), "OUTLINE_OFF_PERSISTS");

    // The second click turns the outline on again. Performance has none, so an outline seen after
    // Reload must come from the stored settings.
    Click(hud, OutlineButton);
    CityGraphics::Select(Performance, false);
    CityGraphics::Reload();
    co_await NextFrame();
    Check(customWithOutline(), "CUSTOM_OUTLINE_ON_PERSISTS");
}

Routine TopDownQuarterSmokeTest::ReadOldSettings()
{
    Preferences::SetInt(CityGraphics::PreferenceKey, int(Custom));
    // The text has version 1 and no outline field. Reading it must give version 2, keep aa at 2
    // and textures at 1, and leave the outline off.
    Preferences::SetString(CityGraphics::SettingsKey, FirstVersionSettings);
    CityGraphics::Reload();
    co_await NextFrame();
    const CityGraphics::Settings read = CityGraphics::Current();
    Check(read.version == 2 && read.aa == 2 && read.textures == 1 && !CityGraphics::Outlines(),
          "LEGACY_CUSTOM_APPEARANCE_PRESERVED");

    // Out-of-range 99 must become 1, not merely count as on.
    ApplyOutline(99);
    Check(CityGraphics::Outlines() && CityGraphics::Current().outline == 1,
          "OUTLINE_SETTING_CLAMPED");
}

Routine TopDownQuarterSmokeTest::WeatherAndProfiles()
{
    Preview(WorldSeason::Winter, WorldWeather::Snow, 14);
    co_await Seconds(3);
    co_await Shot("snow");
    Preview(WorldSeason::Summer, WorldWeather::Sun, 22);
    co_await Seconds(3);
    co_await Shot("night");

    // Both profiles are sampled under the same season, weather and hour, and from the same place,
    // so the samples can be compared.
    Preview(WorldSeason::Summer, WorldWeather::Sun, 14);
    for (const CityGraphicsMode profile : Profiles) {
        CityGraphics::Select(profile, false);
        co_await Travel(Quarter);
        co_await Seconds(5);
        Check(OutlineEffectOn() == (profile == Beautiful), "OUTLINE_PROFILE_" + NameOf(profile));
        co_await TakeSample(NameOf(profile), 30);
        co_await Shot(NameOf(profile));
    }
}

Routine TopDownQuarterSmokeTest::RenderAudit()
{
    const OnExit settings(CityGraphics::Reload);
    // Every variant starts again from Beautiful and changes one thing at most. The first is
    // repeated last, so a difference between these two shows drift during the run rather than the
    // effect of a setting.
    for (const std::string variant :
         std::array{"Beautiful", "NoOutline", "NoShadows", "NoMSAA", "BeautifulRepeat"}) {
        CityGraphics::Select(Beautiful, false);
        camera->Require<ComicOutlineEffect>().SetEnabled(true);
        if (variant == "NoOutline")
            ApplyOutline(0);
        // This and the antialiasing change bypass CityGraphics, so they rely on the Select at the
        // top of the next round to be undone.
        if (variant == "NoShadows")
            RenderQuality::Current().shadows = ShadowQuality::Off;
        if (variant == "NoMSAA")
            RenderQuality::Current().antialiasing = 0;

        co_await Seconds(8);
        Check(camera->farClip == 260, "AUDIT_SAME_DRAW_DISTANCE_" + variant);
        Check(OutlineEffectOn() == (variant != "NoOutline"), "AUDIT_OUTLINE_" + variant);
        co_await TakeSample(variant, 20);
        co_await Shot("Audit" + variant);
    }
}

Routine TopDownQuarterSmokeTest::LandscapeReview()
{
    std::set<std::shared_ptr<Material>> lawns;
    std::set<std::shared_ptr<Material>> leaves;
    // Pairs each renderer with the mesh it had at the start, for comparison after the weather
    // changes. A renderer with two seasonal materials appears twice, which does the check no harm.
    std::vector<std::pair<Ref<MeshRenderer>, std::shared_ptr<Mesh>>> landscape;
    for (MeshRenderer& renderer : Objects::Each<MeshRenderer>()) {
        for (const auto& material : renderer.materials) {
            if (IsSeasonal(material, "_Ground"))
                lawns.insert(material);
            if (IsSeasonal(material, "_Vegetation"))
                leaves.insert(material);
            if (lawns.contains(material) || leaves.contains(material))
                landscape.emplace_back(renderer, renderer.mesh);
        }
    }
    Check(!lawns.empty() &&
              std::ranges::all_of(lawns,
                                  [](const auto& lawn) { return lawn->GetShader().Supported(); }),
          "LANDSCAPE_LAWN_SHADER_SUPPORTED");
    Check(!leaves.empty(), "LANDSCAPE_SEASONAL_LEAVES_BOUND");

    // Indexed by the enum's numeric value, so the names must keep the order of WorldWeather.
    constexpr std::array WeatherNames = {"Sun", "Rain", "Snow"};
    for (const WorldWeather weather :
         std::array{WorldWeather::Sun, WorldWeather::Rain, WorldWeather::Snow}) {
        const std::string name = WeatherNames[size_t(weather)];
        const bool snow = weather == WorldWeather::Snow;
        Preview(snow ? WorldSeason::Winter : WorldSeason::Summer, weather, 14);
        co_await Seconds(2);
        // Compared exactly, so both globals must have reached 0 or 1 within two seconds: snow
        // gives 1 and 0, rain 0 and 1, sun 0 and 0.
        Check(ShaderGlobals().GetFloat("_ZolvanSnow") == (snow ? 1 : 0), "LANDSCAPE_SNOW_" + name);
        Check(ShaderGlobals().GetFloat("_ZolvanWet") == (weather == WorldWeather::Rain ? 1 : 0),
              "LANDSCAPE_WET_" + name);
        co_await Shot("lawn-" + name);
    }
    Preview(WorldSeason::Summer, WorldWeather::Sun, 23);
    co_await Seconds(2);
    co_await Shot("lawn-night");

    Preview(WorldSeason::Summer, WorldWeather::Sun, 14);
    // An entry fails if its renderer is gone or now points to another mesh.
    const auto kept = [](const auto& entry) {
        return entry.first && entry.first->mesh == entry.second;
    };
    Check(!landscape.empty() && std::ranges::all_of(landscape, kept),
          "LANDSCAPE_WEATHER_PRESERVES_MESHES");

    for (const CityGraphicsMode profile : Profiles) {
        CityGraphics::Select(profile, false);
        co_await Seconds(4);
        co_await TakeSample(NameOf(profile), 15);
        co_await Shot("lawn-" + NameOf(profile));
    }
}

} // namespace Zolvan
