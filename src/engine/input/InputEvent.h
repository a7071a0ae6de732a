#pragma once

#include "engine/core/Vec2.h"
#include "engine/input/Key.h"

#include <string>
#include <variant>

// What a device reports. Positions are screen pixels from the bottom left.

namespace Zolvan {

/// A key that is held sends `down` again at the keyboard's repeat rate.
struct KeyEvent {
    Key key = Key::A;
    bool down = false;
    bool control = false; ///< Pressed with Ctrl, as a shortcut.
};

/// UTF-8 text that was typed or pasted.
struct TextEvent {
    std::string text;
};

struct MouseButtonEvent {
    MouseButton button = MouseButton::Left;
    bool down = false;
    Vec2 position;
};

struct MouseMoveEvent {
    Vec2 position;
    Vec2 delta;
};

/// Wheel notches; y is positive away from the user.
struct WheelEvent {
    Vec2 delta;
};

enum class TouchPhase : uint8_t { Began, Moved, Stationary, Ended, Cancelled };

/// One finger. Its id is 0 to 9 and stays the same from `Began` until it lifts.
struct Touch {
    int id = 0;
    TouchPhase phase = TouchPhase::Began;
    Vec2 position;
};

using InputEvent =
    std::variant<KeyEvent, TextEvent, MouseButtonEvent, MouseMoveEvent, WheelEvent, Touch>;

} // namespace Zolvan
