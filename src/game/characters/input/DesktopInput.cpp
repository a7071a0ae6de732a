/*
 * Turns polled keys and the mouse into sticks and look deltas, with key queries passing through
 * Typing so that text entry does not move the player.
 */
#include "game/characters/input/DesktopInput.h"

#include "engine/core/Application.h"
#include "engine/core/Clock.h"
#include "engine/input/Input.h"
#include "engine/os/Device.h"
#include "engine/ui/Ui.h"

namespace Zolvan {

namespace {

constexpr float KeyLookSpeed = 0.65f;
constexpr float MouseLookScale = 0.009f;

Vec2 Stick(Key left, Key right, Key back, Key forward)
{
    using DesktopInput::Held;
    // Each difference is -1, 0 or 1, so opposite keys held together cancel out.
    return {Held(right) - Held(left), Held(forward) - Held(back)};
}

Vec2 Arrows()
{
    return Stick(Key::Left, Key::Right, Key::Down, Key::Up);
}

} // namespace

bool DesktopInput::Typing()
{
    return !Application::IsFocused() || Ui::IsTyping();
}

bool DesktopInput::Held(Key key)
{
    return Input::Held(key) && !Typing();
}

bool DesktopInput::Pressed(Key key)
{
    return Input::Pressed(key) && !Typing();
}

Vec2 DesktopInput::Movement()
{
    // A diagonal (1, 1) is about 1.41 long and becomes roughly (0.71, 0.71), no faster than a
    // straight line.
    return ClampLength(Stick(Key::A, Key::D, Key::S, Key::W), 1);
}

Vec2 DesktopInput::MovementWithArrows()
{
    return ClampLength(Movement() + Arrows(), 1);
}

Vec2 DesktopInput::Look()
{
    // Held arrows give a rate, hence the frame time; the mouse axes below are added without it.
    Vec2 look = Arrows() * KeyLookSpeed * Clock::UnscaledDelta();
    if (Input::Held(MouseButton::Right) && !Device::IsPhone() && Input::Touches().empty() &&
        !Typing()) {
        Input::CapturePointer();
        look += Input::MouseAxes() * MouseLookScale;
    }
    return look;
}

} // namespace Zolvan
