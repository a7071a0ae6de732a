/*
 * Works the graphics menu by its button captions and the other panels by direct calls, then checks
 * the render settings, the stored choice and the player's controls. ChooseGraphics goes from the
 * performance mode to the beautiful one and expects the latter to outlive both a reload and a
 * world load. Mode and preference outlast the routine, so a guard restores them at the end.
 */
#include "engine/core/Application.h"
#include "engine/core/Preferences.h"
#include "engine/os/Device.h"
#include "engine/render/RenderQuality.h"
#include "engine/scene/Scenes.h"
#include "game/world/WorldMap.h"
#include "game/world/graphics/CityGraphics.h"
#include "hud/map/CityNavigation.h"
#include "hud/views/InventoryView.h"
#include "scenarios/characters/motion/MotionSmokeTest.h"

namespace Zolvan {
namespace {

using CityGraphics::PreferenceKey;
using enum CityGraphicsMode;

/// Puts back the mode in force, and the stored one or its absence.
OnExit RestoringGraphicsMode()
{
    // Everything is captured by value when the guard is made, before any click. Presence is kept
    // apart from the number, because the number alone can't tell a stored value from a missing
    // key.
    return OnExit([mode = CityGraphics::Mode(), wasStored = Preferences::Has(PreferenceKey),
                   stored = Preferences::GetInt(PreferenceKey)] {
        CityGraphics::Select(mode, false);
        if (wasStored)
            Preferences::SetInt(PreferenceKey, stored);
        else
            Preferences::Remove(PreferenceKey);
        Preferences::Save();
    });
}

} // namespace

Routine MotionSmokeTest::ChooseGraphics()
{
    // Guards run in reverse order of declaration: the menu closes first, then the earlier mode and
    // preference return, even if the routine ends early.
    const OnExit restore = RestoringGraphicsMode();
    const OnExit close([this] { hud->CloseGraphics(); });
    // A reference, so each check below reads the settings as the latest click left them.
    const RenderQuality& quality = RenderQuality::Current();

    hud->Open();
    Click(hud, "Графика");
    Check(hud->GraphicsOpen() && player->ModalOpen(), "GRAPHICS_MENU_LOCKS_GAMEPLAY_INPUT");

    Click(hud, "Производительность");
    Check(CityGraphics::Mode() == Performance && quality.textureMipLimit == 1 &&
              quality.pixelLights == 2 && quality.antialiasing == 0,
          "PERFORMANCE_RENDER_BUDGET");
    Check(Application::TargetFrameRate() == (Device::IsPhone() ? 30 : 60), "PERFORMANCE_PACER_FPS");
    Check(OnScreen(Objects::FindByName("GraphicsPanel")), "GRAPHICS_PANEL_FITS_SCREEN");
    co_await Shot("graphics-performance");

    Click(hud, "Красивая графика");
    Check(CityGraphics::Beautiful() && quality.antialiasing == 4 && quality.shadowDistance == 75 &&
              quality.textureMipLimit == 0,
          "BEAUTIFUL_RENDER_BUDGET");
    Check(quality.detailBias > 1.5f && quality.finestDetailLevel == 0 &&
              quality.shadows == ShadowQuality::Soft,
          "DETAILED_PEOPLE_AND_SOFT_SHADOWS");

    // Passing false changes the mode in force but not the stored one. Reload must therefore bring
    // back the beautiful mode saved by the click; without this switch the check would pass even if
    // Reload did nothing.
    CityGraphics::Select(Performance, false);
    CityGraphics::Reload();
    Check(CityGraphics::Beautiful(), "SAVED_GRAPHICS_RELOADED");
    co_await LoadEmptyWorld();
    Check(CityGraphics::Beautiful() && quality.detailBias > 1.5f,
          "WORLD_LOAD_DOES_NOT_RESET_GRAPHICS");
    co_await Shot("graphics-beautiful");

    Click(hud, "Готово");
    Check(!hud->GraphicsOpen() && !player->ModalOpen(), "GRAPHICS_CLOSE_RESTORES_CONTROLS");
}

// Brings a scene with its own WorldMap to life and waits until it is unloaded, so the caller
// checks the settings after both events.
Routine MotionSmokeTest::LoadEmptyWorld()
{
    Scene& scene = Scenes::Create("GraphicsSettingsRegression");
    scene.CreateObject("GraphicsWorldMap").Add<WorldMap>().kulSharif = true;
    co_await Scenes::Unload(scene);
}

void MotionSmokeTest::CheckPanelsLeaveNoTrace()
{
    Check(CentreDotHidden(), "NO_CENTER_DOT");

    auto& inventory = Own<InventoryView>();
    inventory.Toggle();
    inventory.Close();
    Check(CentreDotHidden(), "DOT_STAYS_HIDDEN_AFTER_INVENTORY");
    // Entering and leaving the driving layout is a full round trip; the dot must not come back
    // with the walking layout.
    inventory.SetDriving(true);
    inventory.SetDriving(false);
    Check(CentreDotHidden(), "DOT_STAYS_HIDDEN_AFTER_DRIVING_UI");

    Own<CityNavigation>().Open();
    Own<CityNavigation>().Close();
    Check(!player->ModalOpen() && player->CanUseActions(), "MAP_CONTROLS_RESTORED");
}

// A missing reticle counts as hidden, and so does one whose parent is inactive.
bool MotionSmokeTest::CentreDotHidden() const
{
    const Ref<SceneObject> reticle = player->Object().Find("LocalUI/Reticle");
    return !reticle || !reticle->ActiveInHierarchy();
}

} // namespace Zolvan
