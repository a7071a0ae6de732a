/*
 * Takes one contract as the host's or client's own player, checks that the HUD names its current
 * step, follows the route button to the journal, and then proves that the work board is drawn as a
 * screen overlay. The order matters: the contract must be held before its step is read, and the
 * board must be open before its canvas is examined. The last picture is taken while the camera
 * draws no world, so what it shows comes from the overlay.
 */
#include "engine/core/Text.h"
#include "engine/os/Window.h"
#include "engine/render/Camera.h"
#include "engine/ui/UiCanvas.h"
#include "hud/journal/QuestJournal.h"
#include "hud/map/CityNavigation.h"
#include "scenarios/work/WorkScenarios.h"
#include "scenarios/work/exchange/ExchangeScenario.h"

namespace Zolvan {
namespace {

constexpr int Job = WorkRoutes::Technician;

/// The canvas that takes an object's graphics to the overlay pass, which has no depth test.
Ref<UiCanvas> RootCanvasOf(const SceneObject& object)
{
    Ref<UiCanvas> canvas = object.GetInParents<UiCanvas>();
    // Each round starts above the canvas just found, so nested canvases are climbed one by one.
    // The result is null when no canvas encloses the object.
    while (canvas && !canvas->IsRoot())
        canvas = canvas->Object().Parent()->GetInParents<UiCanvas>();
    return canvas;
}

/// The work board and the task line of a running contract, drawn over the world and without it.
class WorkOverlayScenario final : public ExchangeScenario {
    Routine Scenario() override
    {
        co_await Travel(WorkRoutes::Destination(WorkRoutes::Courier));
        co_await Granted(
            AskForCityContract(Job), [this] { return Holds(Job); }, "PREVIEW_TECHNICIAN");
        co_await BoardShot("work-overlay");
        co_await Seconds(0.5);
        // Kept as text because the journal check below compares the tracked title with this same
        // step.
        const std::string step = WorkRoutes::Step(&Contract());
        Check(Text::Contains(hud->CompactGoal(), step), "HUD_SHOWS_CURRENT_WORK_STEP");

        hud->OpenWork();
        const Ref<SceneObject> board = hud->WorkView();
        WorkButton("Маршрут").Click();
        co_await Seconds(0.6);
        const QuestJournal& journal = Own<QuestJournal>();
        Check(journal.TrackedTitle() == step && journal.Tracked() &&
                  Distance(journal.Tracked()->Position(), WorkRoutes::Pickup(Job)) < 0.1f,
              "WORK_ROUTE_IS_NOT_PERSONAL_CARGO_ROUTE");
        hud->Navigation()->Close();

        CheckOverlay(*board);
        co_await ShotWithoutWorld();
        co_await Leave(2);
    }

    void CheckOverlay(SceneObject& board)
    {
        const Ref<UiCanvas> canvas = RootCanvasOf(hud->Object());
        Check(canvas && Distance(ScreenRect(canvas).Size(), Window::Size()) < 1 && OnScreen(canvas),
              "HUD_USES_SCREEN_OVERLAY");
        CheckQuietly(AllBelow<Renderer>(board).empty(), "HUD_TEXT_HAS_NO_WORLD_DEPTH_TEST");
        for (const Ref<UiText>& text : AllBelow<UiText>(board))
            Check(RootCanvasOf(text->Object()) == canvas, "HUD_TEXT_HAS_NO_WORLD_DEPTH_TEST");
    }

    Routine ShotWithoutWorld()
    {
        const Ref<Camera> camera = player->localCamera;
        // The exchanges in the capture list store the old settings and blank the camera in one go.
        // The guard lives in the coroutine's frame, so the world comes back only after the picture
        // is done.
        const OnExit restore([camera, layers = std::exchange(camera->layerMask, 0),
                              clear = std::exchange(camera->clear, CameraClear::SolidColor)] {
            camera->layerMask = layers;
            camera->clear = clear;
        });
        co_await BoardShot("work-ui-only");
    }
};

} // namespace

WorkSmokeTest& WorkScenarios::AddWorkOverlay(SceneObject& object)
{
    return object.Add<WorkOverlayScenario>();
}

} // namespace Zolvan
