/*
 * Feeds pointer events straight to the floating stick and the look area, so their overlap on the
 * canvas plays no part. Both hold the id of the finger that pressed them. The stick reports its
 * current value, while the look area gathers movement until it is read.
 */
#include "engine/core/Application.h"
#include "engine/os/Window.h"
#include "game/characters/input/MobileJoystick.h"
#include "game/characters/input/TouchLookArea.h"
#include "game/shared/UiKit.h"
#include "support/EngineTest.h"

namespace Zolvan {
namespace {

class TouchInputTest : public EngineTest {
protected:
    TouchInputTest()
    {
        const ActivationHold hold;
        SceneObject& canvas = SceneObject::Create("Canvas");
        UiKit::Canvas(canvas, 0).referenceSize = {};
        stick = UiKit::Box(canvas, "Stick", {}, {200, 200}).Object().Add<MobileJoystick>();
        stick->handle = UiKit::Box(stick, "Knob", {}, {80, 80});
        look = UiKit::Cover(canvas, "Look").Object().Add<TouchLookArea>();
    }

    static constexpr Vec2 Thumb{150, 200};
    Ref<MobileJoystick> stick;
    Ref<TouchLookArea> look;
};

TEST_F(TouchInputTest, TheStickFloatsToTheThumbAndHasADeadZone)
{
    stick->OnPointerDown({1, Window::Size() * 0.75f});
    EXPECT_FALSE(stick->VisualVisible()) << "the right half is not the stick's";

    stick->OnPointerDown({1, Thumb});
    EXPECT_LT(Distance(stick->handle->ScreenCenter(), Thumb), 0.01f);
    // The values fit a travel of 60, half of 200 - 80, with a dead zone of 0.12: 7 / 60 is below
    // it, and 33.6 / 60 = 0.56 gives (0.56 - 0.12) / 0.88 = 0.5. Past the travel the value stays
    // at 1.
    for (const auto& [drag, value] : {std::pair(7.0f, 0.0f), {33.6f, 0.5f}, {500.0f, 1.0f}}) {
        stick->OnDrag({1, Thumb + Vec2{0, drag}});
        EXPECT_NEAR(stick->Value().y, value, 1e-4);
    }

    stick->OnPointerDown({2, Thumb / 2});
    stick->OnDrag({2, {}});
    stick->OnPointerUp({2, {}});
    EXPECT_NEAR(stick->Value().y, 1, 1e-4) << "a second finger changes nothing";
    stick->OnPointerUp({1, {}});
    EXPECT_EQ(stick->Value(), Vec2::Zero);
}

TEST_F(TouchInputTest, ALookDragIsMeasuredInTheShorterSideAndHandedOverOnce)
{
    look->OnPointerDown({1, Thumb});
    // Half the window's height, dragged sideways, reads as 0.5, so the width is not the measure.
    // Reading empties the delta.
    look->OnDrag({1, Thumb + Vec2{Window::Size().y / 2, 0}});
    EXPECT_EQ(look->ConsumeDelta(), Vec2(0.5, 0));
    EXPECT_EQ(look->ConsumeDelta(), Vec2::Zero);
}

TEST_F(TouchInputTest, LosingTheFocusLetsGoOfBothThumbs)
{
    stick->OnPointerDown({1, Thumb});
    look->OnPointerDown({2, Thumb});
    // Not SetFocused: a smoke script that ran earlier in this process holds the focus for good.
    Application::FocusChanged().Raise(false);
    EXPECT_FALSE(stick->ActivePointerId() || look->ActivePointerId());
}

} // namespace
} // namespace Zolvan
