/*
 * Works the graphics panel as a player would and compares the settings, the stored preferences and
 * the street with what each choice should give. The presets come first, then single options on top
 * of the last preset, then damaged values, then the panel's layout, and finally the streets
 * themselves. The decorations and planters found at the start are the ones the presets are judged
 * by. Since the run writes real preferences, these are recorded before anything is touched and put
 * back at the end.
 */
#include "engine/core/Application.h"
#include "engine/core/Preferences.h"
#include "engine/core/Text.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderQuality.h"
#include "game/world/graphics/CityDecoration.h"
#include "scenarios/work/KeepLook.h"
#include "scenarios/work/WorkScenarios.h"
#include "scenarios/work/city/CityScenario.h"

namespace Zolvan {
namespace {

using CityGraphics::PreferenceKey;
using CityGraphics::SettingsKey;

constexpr Vec3 Avenue{-7, 0.12, -145};
constexpr int OptionCount = 9;
constexpr const char* BalancedButton = "Баланс";

/// When the result ends, both stored keys are as they are now, present or absent.
OnExit KeepStoredGraphics()
{
    // The values are read now, when the guard is made, not when it runs. The two flags tell a
    // missing key from one that holds a default value.
    return OnExit([hadMode = Preferences::Has(PreferenceKey),
                   mode = Preferences::GetInt(PreferenceKey),
                   hadSettings = Preferences::Has(SettingsKey),
                   settings = Preferences::GetString(SettingsKey)] {
        // Both keys are removed first, so a key that was absent before stays absent even if the
        // run has written it.
        Preferences::Remove(PreferenceKey);
        Preferences::Remove(SettingsKey);
        if (hadMode)
            Preferences::SetInt(PreferenceKey, mode);
        if (hadSettings)
            Preferences::SetString(SettingsKey, settings);
        Preferences::Save();
    });
}

const RenderQuality& Quality()
{
    return RenderQuality::Current();
}

/// The graphics panel's presets and options, what they store, and the street under each of them.
class GraphicsSettingsScenario final : public CityScenario {
    Routine Scenario() override
    {
        co_await Review();
        co_await Leave(2);
    }

    Routine Review()
    {
        // Guards end in reverse order: the panel closes, the look returns, and the stored keys are
        // restored last, so that nothing the other two do can overwrite them.
        const OnExit restoreStored = KeepStoredGraphics();
        const OnExit restoreLook = KeepLook();
        const OnExit closePanel([this] {
            // The interface may already be gone when the routine ends.
            if (hud)
                hud->CloseGraphics();
        });

        co_await Travel(Avenue);
        decorations = Objects::FindAll<CityDecoration>();
        Check(decorations.size() > 59, "NEW_STREET_DETAILS_STREAMED");
        planters = AllBeginning<BoxCollider>("PlanterBase");
        Check(planters.size() > 19, "SOLID_PLANTERS_STREAMED");
        // The panel must be open before the presets and options are tried, because they are chosen
        // by clicking its buttons.
        hud->OpenGraphics();
        co_await Seconds(0.6);
        Check(hud->GraphicsOpen() && player->ModalOpen(), "GRAPHICS_BLOCKS_MOVEMENT");

        TryPresets();
        TryOptions();
        TryBadValues();
        co_await CheckPanel();
        co_await CheckStreets();
    }

    void TryPresets()
    {
        // Counted before the first preset and compared after the third, so a collider lost or
        // added by any switch shows up.
        const size_t colliders = Objects::FindAll<Collider>().size();
        const auto optional = [](const CityDecoration& each) { return each.minimumQuality > 0; };

        Click(hud, "Производительность");
        Check(CityGraphics::TargetFps() == 60 && Quality().antialiasing == 0 &&
                  Quality().textureMipLimit == 1,
              "PERFORMANCE_PRESET");
        Check(player->localCamera->farClip == 160, "OWNER_CAMERA_DISTANCE");
        // The decorations are split in two by their minimum quality: those above 0 must vanish at
        // this preset, and those at 0 must stay.
        Check(AllShow(Where(decorations, optional), false), "OPTIONAL_DECOR_HIDDEN");
        Check(AllShow(Where(decorations, std::not_fn(optional)), true),
              "SOLID_BASES_ALWAYS_VISIBLE");

        Click(hud, BalancedButton);
        Check(Quality().antialiasing == 2 && CityGraphics::RoadLightBudget() == 5 &&
                  CityGraphics::Decoration() == 1,
              "BALANCED_PRESET");

        Click(hud, "Красивая графика");
        Check(Quality().antialiasing == 4 && Quality().shadowDistance == 75 &&
                  CityGraphics::DrawDistance() == 1'500,
              "BEAUTIFUL_PRESET");
        // Also proves that what the performance preset hid comes back.
        Check(AllShow(decorations, true), "ALL_DETAIL_VISIBLE");
        Check(Every(planters, std::mem_fn(&Collider::Enabled)) &&
                  Objects::FindAll<Collider>().size() == colliders,
              "QUALITY_PRESERVES_COLLISIONS");
    }

    /// There are some, and each of their renderers is switched that way.
    static bool AllShow(const std::vector<Ref<CityDecoration>>& chosen, bool shown)
    {
        // An empty choice fails, so a check cannot pass merely because no decoration of that kind
        // was found.
        return !chosen.empty() && Every(chosen, [shown](const CityDecoration& decoration) {
            return Every(decoration.Object().GetAllInChildren<Renderer>(),
                         [shown](const Renderer& part) { return part.Enabled() == shown; });
        });
    }

    void TryOptions()
    {
        for (int option = 0; option < OptionCount; ++option) {
            // Each click starts from the result of the one before, so the nine changes add up. A
            // click must alter the settings and also turn the preset into a custom one.
            const CityGraphics::Settings before = CityGraphics::Current();
            Click(hud, fmt::format("GraphicsOption{}", option));
            Check(CityGraphics::Current() != before && IsCustom(),
                  fmt::format("OPTION_WORKS_{}", option));
        }

        const CityGraphics::Settings chosen = CityGraphics::Current();
        // Moves away from the custom settings in memory and then reloads. The custom choice can
        // only return if it was stored by the clicks and this selection left the stored copy
        // alone.
        CityGraphics::Select(CityGraphicsMode::Performance, false);
        CityGraphics::Reload();
        Check(IsCustom() && CityGraphics::Current() == chosen, "CUSTOM_PREFERENCES_RELOAD");
        // Follows from one click on each option, starting from the beautiful preset; another
        // starting preset or a different number of clicks would end elsewhere.
        Check(Quality().shadows == ShadowQuality::Off && Application::TargetFrameRate() == 30,
              "CUSTOM_SHADOWS_OFF_AND_30FPS");
    }

    void TryBadValues()
    {
        // Starts from the current settings and spoils two fields: 999 must come down to 2, and -10
        // must come up to 0.
        CityGraphics::Settings wild = CityGraphics::Current();
        wild.aa = 999;
        wild.fps = -10;
        CityGraphics::ApplyCustom(wild, false);
        Check(CityGraphics::Current().aa == 2 && CityGraphics::Current().fps == 0,
              "CUSTOM_VALUES_CLAMPED");

        // The stored mode is valid but its settings cannot be parsed. Reloading has to survive
        // this and fall back to a mode other than custom.
        Preferences::SetInt(PreferenceKey, int(CityGraphicsMode::Custom));
        Preferences::SetString(SettingsKey, "broken json");
        CityGraphics::Reload();
        Check(!IsCustom(), "CORRUPT_PREFS_RECOVER");
    }

    Routine CheckPanel()
    {
        // Leaves the state after the broken preferences behind, so the panel is measured and
        // pictured with a known preset.
        Click(hud, BalancedButton);
        hud->CloseGraphics();
        hud->OpenGraphics();
        co_await Seconds(0.5);
        const Ref<SceneObject> panel = Objects::FindByName("GraphicsPanel");
        Check(OnScreen(panel), "SETTINGS_FIT_LANDSCAPE");
        CheckTexts(
            panel, [](const UiText& text) { return FitsBothWays(text, 1); },
            [](const UiText&) { return "SETTINGS_TEXT_FITS"; });
        co_await Picture("graphics-expanded", 0, 1);
        hud->CloseGraphics();
        // Closing the panel has to release the player as well, since the steps that follow travel
        // and walk.
        Check(!player->ModalOpen(), "CLOSE_RESTORES_INPUT");
    }

    Routine CheckStreets()
    {
        CityGraphics::Select(CityGraphicsMode::Beautiful, false);
        co_await Travel(FacadeStreet);
        CheckDetailMaterials();
        co_await Travel(Avenue);
        co_await PictureAvenue();

        co_await WalkTo({-7, 0.12, -175});
        // Searched again, because the planters found at the start date from before the trip to the
        // other street and back.
        const auto loaded = AllBeginning<BoxCollider>("PlanterBase");
        Check(!loaded.empty() && Every(loaded, std::mem_fn(&Collider::Enabled)),
              "DETAIL_COLLIDERS_PERSIST");
    }

    void CheckDetailMaterials()
    {
        // Gathers the materials of renderers that were visible, and of these only the ones with
        // both the weather name and the detail keyword. If none is found, the check below fails.
        MaterialList detailed;
        for (const auto& renderer :
             Where(Objects::FindAll<MeshRenderer>(), std::mem_fn(&MeshRenderer::WasVisible)))
            for (const auto& material : ShownMaterials(*renderer))
                if (Text::Contains(material->Name(), "weather runtime") &&
                    material->HasKeyword("ZOLVAN_WORLD_DETAIL"))
                    detailed.push_back(material);
        const auto textured = [](const auto& material) {
            return material->GetTexture("_DetailTex") && material->GetShader().Supported();
        };
        Check(!detailed.empty() && std::ranges::all_of(detailed, textured),
              "TEXTURED_EXTERIOR_MATERIALS");
    }

    Routine PictureAvenue()
    {
        // Ends with this picture, so the midday light does not last into the walk that follows.
        // The camera is released before it, being declared later.
        const OnExit restore = KeepLook();
        Daylight(13);
        const OnExit framed = Frame({6, 2.2, -134}, {10.8, 0.6, -141});
        co_await Picture("urban-street", 1, 1);
    }

    static bool IsCustom() { return CityGraphics::Mode() == CityGraphicsMode::Custom; }

    std::vector<Ref<CityDecoration>> decorations;
    std::vector<Ref<BoxCollider>> planters;
};

} // namespace

WorkSmokeTest& WorkScenarios::AddGraphicsSettings(SceneObject& object)
{
    return object.Add<GraphicsSettingsScenario>();
}

} // namespace Zolvan
