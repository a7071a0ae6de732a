/*
 * Builds a joystick, a look area and a button on a canvas of its own and feeds them pointer events
 * directly, with no session running. CheckFrom and CheckResets use made-up fingers and let go at
 * the end, so that the next check starts from rest. On a phone the script then asks for two real
 * fingers and watches the same controls react. BuildControls must come first, and a frame has to
 * pass before the controls are hit-tested.
 */
#include "engine/input/Input.h"
#include "engine/os/Device.h"
#include "engine/os/Window.h"
#include "engine/ui/Ui.h"
#include "game/characters/input/MobileJoystick.h"
#include "game/characters/input/TouchLookArea.h"
#include "scenarios/harness/SmokeTest.h"
#include "scenarios/harness/TestAccess.h"

namespace Zolvan {
namespace {

// The front object at the point, or null where nothing is hit.
Ref<SceneObject> Hit(Vec2 point)
{
    const auto hits = Ui::HitsAt(point);
    return hits.empty() ? nullptr : hits.front();
}

/// The floating joystick and the look area, on a canvas of their own and without a game.
class FloatingInputSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        BuildControls();
        co_await NextFrame();
        Check(AtRest(), "HIDDEN_AT_REST");
        // Two origins far apart show that the stick works from wherever the finger lands.
        CheckFrom(Point(0.2f, 0.25f));
        CheckFrom(Point(0.7f, 0.65f));
        Check(Hit(button->ScreenCenter()) == &button->Object(), "BUTTON_ABOVE_MOVEMENT");

        // Sent straight to the stick, past hit testing, so the stick itself has to refuse a press
        // at three quarters of the width.
        stick->OnPointerDown({20, Window::Size() * Vec2{0.75, 0.4}});
        Check(!stick->ActivePointerId(), "RIGHT_SIDE_RESERVED_FOR_CAMERA");
        co_await CheckResets();
        if (Device::IsPhone())
            co_await CheckRealTouches();
    }

    void BuildControls()
    {
        // Lives to the end of the function, so the stick has its handle before the hold is
        // released.
        const ActivationHold hold;
        SceneObject& canvas = UiKit::Canvas(SceneObject::Create("InputTestCanvas"), 5000).Object();

        UiRect& lookRect = UiKit::Cover(canvas, "Look");
        // Covers the right half of the canvas.
        lookRect.Span({0.5, 0}, {1, 1});
        UiKit::Fill(lookRect, {0, 0.1f, 0.15f, 0.15f});
        look = lookRect.Object().Add<TouchLookArea>();

        area = UiKit::Box(canvas, "Movement", {}, {240, 240});
        UiKit::Fill(area, {0.1f, 0.2f, 0.25f, 0.6f});
        stick = area->Object().Add<MobileJoystick>();
        stick->handle = UiKit::Box(area, "Handle", {}, {88, 88});
        // Otherwise the handle could be the front hit in place of the movement area.
        UiKit::Fill(stick->handle, Color::White).takesHits = false;

        // Created after the movement area, in front of which Script expects to hit it.
        button =
            UiKit::Button(canvas, "TestButton", {}, {150, 65}, {}, {0.2, 0.9}).Require<UiRect>();
    }

    void CheckFrom(Vec2 origin)
    {
        Check(Hit(origin) == &area->Object(), "FREE_LEFT_AREA_RAYCAST");
        stick->OnPointerDown({11, origin});
        // The press point becomes the centre, so touching down alone must not move the player.
        Check(NearZero(stick->Value()) && stick->VisualVisible(), "DOWN_WITHOUT_JUMP");
        // The drags are measured from the press point: 2 canvas units are still ignored, 40 give a
        // partial value.
        stick->OnDrag({11, origin + Delta(2, 0)});
        Check(NearZero(stick->Value()), "DEAD_ZONE");
        stick->OnDrag({11, origin + Delta(40, 0)});
        Check(stick->Value().x > 0.2f && stick->Value().x < 0.8f, "ANALOG_SPEED");
        // The length is limited and not each axis by itself, which would give about 1.41 on this
        // diagonal.
        stick->OnDrag({11, origin + Delta(500, 500)});
        Check(std::abs(stick->Value().Length() - 1) < 0.001f, "DIAGONAL_CLAMP");

        // Finger 12 presses and lifts while 11 holds the stick; neither event may change the
        // owner.
        stick->OnPointerDown({12, Point(0.4f, 0.4f)});
        stick->OnPointerUp({12, origin});
        Check(stick->ActivePointerId() == 11, "SECOND_FINGER_CANNOT_STEAL_OR_RELEASE");

        const Vec2 lookPoint = Window::Size() * Vec2{0.75, 0.5};
        look->OnPointerDown({13, lookPoint});
        look->OnDrag({13, lookPoint + Vec2{40, 25}});
        // The stick is still fully pushed by the diagonal drag, so the square of its length is
        // near 1 while the other finger turns the view.
        Check(!NearZero(look->ConsumeDelta()) && stick->Value().LengthSquared() > 0.9f,
              "MOVE_AND_LOOK_TOGETHER");

        look->OnPointerUp({13, lookPoint});
        stick->OnPointerUp({11, origin});
        Check(AtRest() && !stick->ActivePointerId(), "RELEASE_RESETS");
    }

    Routine CheckResets()
    {
        const Vec2 point = Point(0.3f, 0.4f);
        stick->OnPointerDown({21, point});
        // Pushed away from the centre first, so that disabling has a value to clear.
        stick->OnDrag({21, point + Delta(80, 0)});
        stick->SetEnabled(false);
        Check(AtRest(), "DISABLE_MODAL_RESETS");
        // Hitting nothing at all passes too; the area just must not be what is hit.
        Check(Hit(point) != &area->Object(), "DISABLED_CONTROL_DOES_NOT_CAPTURE");

        stick->SetEnabled(true);
        stick->OnPointerDown({22, point});
        TestAccess::Focus(false, *stick);
        Check(AtRest(), "FOCUS_LOSS_RESETS");

        stick->OnPointerDown({23, point});
        // Moves one edge by 10 units under a held finger. The stick must then let go, as its area
        // is no longer the one the press was made in.
        area->SetOffsets(area->OffsetMin(), {-10, 0});
        co_await NextFrame();
        co_await NextFrame();
        Check(!stick->ActivePointerId(), "SAFE_AREA_CHANGE_RESETS");
        // Takes the 10 units back, because CheckRealTouches places its point by this area.
        area->SetOffsets(area->OffsetMin(), {0, 0});
        co_await NextFrame();
    }

    Routine CheckRealTouches()
    {
        const Vec2 screen = Window::Size();
        const Vec2 walkPoint = Point(0.35f, 0.35f);
        // Heights are given from the top here, while the window counts from the bottom: in a
        // window 1000 high, 350 becomes 650.
        Mark(fmt::format("TOUCH {:.0f} {:.0f} {:.0f} {:.0f}", walkPoint.x, screen.y - walkPoint.y,
                         screen.x * 0.75f, screen.y * 0.6f));
        for (const double end = Clock::Real() + 45; Input::Touches().size() < 2;) {
            CheckQuietly(Clock::Real() <= end, "Real multitouch not received");
            co_await NextFrame();
        }

        // Gathered over the frames, since walking and turning need not show in the same one.
        bool moved = false;
        bool turned = false;
        for (const double end = Clock::Real() + 8; !Input::Touches().empty();) {
            CheckQuietly(Clock::Real() <= end, "Touch release timeout");
            // A squared length of 0.2 is a push of about 0.45.
            moved |= stick->Value().LengthSquared() > 0.2f;
            turned |= look->ConsumeDelta().LengthSquared() > 1e-6f;
            co_await NextFrame();
        }
        Check(moved && turned, "REAL_ANDROID_MULTITOUCH_MOVE_AND_LOOK");
        Check(AtRest(), "REAL_ANDROID_RELEASE");
    }

    // Says nothing about the finger held; callers that care check ActivePointerId as well.
    bool AtRest() const { return NearZero(stick->Value()) && !stick->VisualVisible(); }

    /// The screen point at those fractions of the movement area.
    Vec2 Point(float x, float y) const
    {
        // Fractions count from the area's minimum corner: in an area of 500 by 400, (0.2, 0.25)
        // lies 100 units from it on both axes.
        return area->ToScreen(area->LocalRect().Min() + area->LocalRect().Size() * Vec2{x, y});
    }

    /// Canvas units as pixels.
    Vec2 Delta(float x, float y) const { return area->ToScreen({x, y}) - area->ToScreen({}); }

    Ref<MobileJoystick> stick;
    Ref<TouchLookArea> look;
    Ref<UiRect> area;
    Ref<UiRect> button;
};

const bool registered =
    SmokeRegistry::Add<FloatingInputSmokeTest>({.flag = "-zolvan-floating-input-smoke",
                                                .modeWord = ModeWord::None,
                                                .objectName = "FloatingInputSmoke",
                                                .word = "FLOATING"});

} // namespace
} // namespace Zolvan
