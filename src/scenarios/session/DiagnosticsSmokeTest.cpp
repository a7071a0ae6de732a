/*
 * Runs one scripted host session that checks frame statistics, safe area maths, the development
 * overlay and which finger owns which touch control. The checks that need no session come first;
 * StartHost then fills stick and look from the player, and CheckOverlay fills overlay.
 * CheckTwoPointers prepares the two pointer events and leaves both fingers down, a state that
 * CheckInteractionButton and CheckResets build on, so those calls must keep their order. At the
 * end the host is stopped and started again to see that the frame rate target holds.
 */
#include "engine/core/Application.h"
#include "engine/core/Text.h"
#include "engine/os/Window.h"
#include "engine/render/RenderQuality.h"
#include "engine/ui/Ui.h"
#include "game/characters/input/MobileJoystick.h"
#include "game/characters/input/TouchLookArea.h"
#include "game/session/interaction/InteractionView.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/shared/SafeAreaPanel.h"
#include "hud/devtools/DevelopmentDiagnostics.h"
#include "hud/views/InventoryView.h"
#include "scenarios/harness/SmokeTest.h"
#include "scenarios/harness/TestAccess.h"

namespace Zolvan {
namespace {

// The ids differ so that a check can tell which finger a control is holding.
constexpr int LeftFinger = 101;
constexpr int RightFinger = 202;
constexpr int ActionFinger = 303;

/// The development tools, and the rules of touch input that they observe, on a host.
class DiagnosticsSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        // These two use local values and static functions, so they can run before there is a
        // player.
        CheckFrameWindow();
        CheckSafeAreaRules();

        co_await StartHost();
        co_await NextFrame();
        co_await CheckOverlay();
        CheckTwoPointers();
        co_await CheckInteractionButton();
        CheckResets();

        overlay->SetRecording(true);
        co_await RealSeconds(1.2);
        overlay->SetRecording(false);

        // Both ends must report Stopped before the host button is pressed again.
        network->Client().Stop();
        network->Server().Stop();
        co_await Until([this] {
            return network->Client().State() == ConnectionState::Stopped &&
                   network->Server().State() == ConnectionState::Stopped;
        });
        // Also replaces stick and look with those of the new player.
        co_await StartHost();
        // CheckOverlay left the target at 60, its last accepted value.
        Check(Application::TargetFrameRate() == 60, "TARGET_SURVIVES_HOST_RECONNECT");
    }

    // Feeds a slow run and then a fast one, so that old frames must leave the window completely.
    void CheckFrameWindow()
    {
        FrameWindow window;
        for (int i = 0; i < 400; ++i)
            window.Add(1.0f / 30);
        Check(std::abs(window.Fps() - 30) < 0.01f &&
                  std::abs(window.Milliseconds() - 33.333f) < 0.01f,
              "FRAME_WINDOW_30");
        // These 300 frames last 5 seconds. Were a single 1/30 frame still counted, 301 frames in
        // 5.033 seconds would give about 59.8, well outside the tolerance of 0.01.
        for (int i = 0; i < 300; ++i)
            window.Add(1.0f / 60);
        Check(std::abs(window.Fps() - 60) < 0.01f, "FRAME_WINDOW_ROLLOVER_60");
    }

    void CheckSafeAreaRules()
    {
        // In order: the full screen, an area larger than the screen, an empty one, one with NaN,
        // one with negative size and one wholly to the right of the screen. Each must still give a
        // part of positive size within 0..1.
        const Rect areas[] = {{0, 0, 1920, 1080}, {-100, -100, 5000, 5000},
                              {0, 0, 0, 0},       {std::nanf(""), 0, 1, 1},
                              {10, 10, -2, -3},   {3000, 0, 1, 1080}};
        for (const Rect& area : areas) {
            const Rect part = SafeAreaPanel::Normalize(1920, 1080, area);
            // Comparisons with NaN are false, so a NaN that came through in x would fail here too.
            Check(part.x >= 0 && part.y >= 0 && part.Max().x <= 1 && part.Max().y <= 1 &&
                      part.width > 0 && part.height > 0,
                  "SAFE_AREA_VALID");
        }

        const auto simulated = [](SafeAreaPanel::Simulation phone) {
            return SafeAreaPanel::Normalize(2400, 1080,
                                            SafeAreaPanel::Simulate(2400, 1080, phone, {}));
        };
        // On a width of 2400 the expected edges leave 192 pixels free on the left (0.08) and 72 on
        // the right (0.03).
        const Rect side = simulated(SafeAreaPanel::Simulation::SideCutout);
        Check(std::abs(side.x - 0.08f) < 0.001f && std::abs(side.Max().x - 0.97f) < 0.001f,
              "SAFE_AREA_SIDE");
        Check(simulated(SafeAreaPanel::Simulation::NoCutout) == Rect{0, 0, 1, 1},
              "SAFE_AREA_NO_CUTOUT");
    }

    // Used for the first start and for the restart. The controls are read after the player has
    // arrived, because they are taken from it.
    Routine StartHost()
    {
        Press("HostButton");
        co_await AwaitPlayers(1);
        stick = player->joystick;
        look = player->lookArea;
    }

    Routine CheckOverlay()
    {
        for (const SafeAreaPanel& panel : Objects::Each<SafeAreaPanel>()) {
            // The search begins at the parent, so a panel does not find itself. Its parent must be
            // the canvas, with no second panel further up.
            const SceneObject& parent = *panel.Object().Parent();
            Check(!parent.GetInParents<SafeAreaPanel>() && parent.Get<UiCanvas>(),
                  "SAFE_AREA_NOT_NESTED");
        }
        overlay = DevelopmentDiagnostics::Instance();
        Check(overlay, "DEVELOPMENT_UI_PRESENT");
        Check(DevelopmentDiagnostics::SetTarget(30) && Application::TargetFrameRate() == 30 &&
                  !RenderQuality::Current().verticalSync,
              "TARGET_30");
        Check(DevelopmentDiagnostics::SetTarget(60) && Application::TargetFrameRate() == 60,
              "TARGET_60");
        // A refused value must leave the previous target in force, here the 60 set just before.
        Check(!DevelopmentDiagnostics::SetTarget(45) && Application::TargetFrameRate() == 60,
              "TARGET_REJECT_INVALID");

        overlay->SetPanel(true);
        // Counted from after the panel is opened, so that updates made while opening are left out.
        const int before = overlay->TextUpdates();
        co_await RealSeconds(1.1);
        const int updates = overlay->TextUpdates() - before;
        // Four updates a second make 4.4 in 1.1 seconds; the range of 3 to 5 leaves room for
        // uneven frames.
        Check(updates >= 3 && updates <= 5 && overlay->AverageFps() > 0, "TEXT_4HZ");
        overlay->SetPanel(false);
    }

    // Makes the same press with the observer off and then on, and expects the same stick value
    // both times. Ends with LeftFinger on the stick and RightFinger on the look area.
    void CheckTwoPointers()
    {
        left = {.pointerId = LeftFinger,
                .position = stick->Require<UiRect>().ScreenCenter() + Vec2{45, 0}};
        right = {.pointerId = RightFinger, .position = Window::Size() * Vec2{0.75, 0.5}};

        DevelopmentTouchState::SetEnabled(false);
        stick->OnPointerDown(left);
        const Vec2 unobserved = stick->Value();
        // Lets go of the unobserved press, so that PressBoth starts from a released stick.
        stick->ResetInput();
        DevelopmentTouchState::SetEnabled(true);
        PressBoth();
        DragLook({40, 10});
        Check(NearZero(stick->Value() - unobserved) && !NearZero(look->ConsumeDelta()) &&
                  DevelopmentTouchState::Count() == 2,
              "INDEPENDENT_TWO_POINTERS_OBSERVER_ONLY");

        // The releases are crossed on purpose: each control gets the finger that the other one
        // holds and must keep its own.
        stick->OnPointerUp(right);
        look->OnPointerUp(left);
        Check(stick->ActivePointerId() == LeftFinger && look->ActivePointerId() == RightFinger,
              "FOREIGN_POINTER_IGNORED");
    }

    Routine CheckInteractionButton()
    {
        InteractionView& view = Own<InteractionView>();
        // The prompt is shown by hand below, with the interactor out of play. This script does not
        // switch it on again.
        player->interactor->SetEnabled(false);
        view.Show("Тест");
        // A frame passes before the button's centre is read, which gives the layout time to place
        // it.
        co_await NextFrame();

        SceneObject& button = view.ActionButton()->Object();
        const PointerEvent press{.pointerId = ActionFinger,
                                 .position = button.Require<UiRect>().ScreenCenter()};
        const auto hits = Ui::HitsAt(press.position);
        std::vector<std::string> names;
        for (const Ref<SceneObject>& hit : hits)
            names.push_back(hit->Name());
        Mark(fmt::format("RAYCAST {} at {}", Text::Join(names, ","), press.position));
        // The front hit may be a child of the button, such as its caption. What counts is that the
        // nearest press handler at or above it is the button's own.
        Check(!hits.empty() &&
                  hits.front()->GetInParents<IPressHandler>() == button.Get<IPressHandler>(),
              "INTERACTION_RAYCAST_BLOCKS_LOOK");

        // The handlers are called directly, so each one on the button has to be given the press.
        // The count of 3 below is this finger plus the two still held.
        for (const Ref<IPressHandler>& handler : button.GetAll<IPressHandler>())
            handler->OnPointerDown(press);
        Check(look->ActivePointerId() == RightFinger && DevelopmentTouchState::Count() == 3,
              "INTERACTION_DOES_NOT_TAKE_CAMERA_TOUCH");
        // An indicator that took hits could stand between the finger and the control beneath it.
        Check(!Objects::FindFirst<UiText>([](const UiText& text) {
            return text.Name().starts_with("TouchIndicator") && text.takesHits;
        }),
              "INDICATORS_NO_RAYCAST");
    }

    // Enters with both fingers still down, which is what gives the first check something to reset.
    void CheckResets()
    {
        InventoryView& bag = Own<InventoryView>();
        // Opened first, so that its closing by the bag can be seen.
        overlay->SetPanel(true);
        bag.Toggle();
        Check(bag.IsOpen() && NearZero(stick->Value()) && NoPointerHeld() &&
                  !overlay->PanelVisible(),
              "BAG_RESETS_INPUT_CLOSES_DIAGNOSTICS");
        bag.Close();

        // Opening the bag released the fingers, so they are pressed again before each further
        // reset.
        PressBoth();
        TestAccess::Focus(false, *stick, *look, *overlay);
        Check(NoPointerHeld() && DevelopmentTouchState::Count() == 0 && NearZero(stick->Value()),
              "FOCUS_RESET");

        PressBoth();
        TestAccess::Pause(true, *stick, *look, *overlay);
        Check(NoPointerHeld() && DevelopmentTouchState::Count() == 0 &&
                  NearZero(look->ConsumeDelta()),
              "PAUSE_RESET");

        // Input has to work again after the resets, not merely be cleared.
        TestAccess::Focus(true, *stick, *look);
        PressBoth();
        DragLook({20, 0});
        Check(!NearZero(look->ConsumeDelta()), "INPUT_RESUMES");
        stick->ResetInput();
        look->ResetInput();
    }

    void PressBoth()
    {
        stick->OnPointerDown(left);
        look->OnPointerDown(right);
    }

    // Moves the stored event itself, so drags add up and a later PressBoth puts the finger down
    // where the last drag ended.
    void DragLook(Vec2 pixels)
    {
        right.position += pixels;
        look->OnDrag(right);
    }

    bool NoPointerHeld() const { return !stick->ActivePointerId() && !look->ActivePointerId(); }

    Ref<DevelopmentDiagnostics> overlay;
    // Both belong to the current player and are read again by StartHost.
    Ref<MobileJoystick> stick;
    Ref<TouchLookArea> look;
    PointerEvent left;
    PointerEvent right;
};

// The initializer does the registering; the constant's value is not read here.
const bool registered =
    SmokeRegistry::Add<DiagnosticsSmokeTest>({.flag = "-zolvan-diagnostics-smoke",
                                              .modeWord = ModeWord::None,
                                              .objectName = "DiagnosticsSmokeTest",
                                              .word = "DIAGNOSTICS",
                                              .deadline = 35,
                                              .deadlineFormat = "ZOLVAN_DIAGNOSTICS_TIMEOUT",
                                              .checkFormat = "ZOLVAN_DIAGNOSTICS_OK {}",
                                              .failureFormat = "ZOLVAN_DIAGNOSTICS_FAIL {}"});

} // namespace
} // namespace Zolvan
