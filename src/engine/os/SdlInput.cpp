/*
 * Turns SDL's events into the engine's own and posts them to Input. Translate picks a helper by
 * the type of event; the helpers map scan codes to keys, turn positions into pixels with y
 * upwards, and give each finger a small touch id. Three things outlast an event: the finger slots,
 * the place of a captured pointer, and whether the last key event pressed a shortcut. Losing the
 * focus empties the slots and ends the capture before Input is told to release everything.
 */
#include "engine/os/SdlInput.h"

#include "engine/input/Input.h"
#include "engine/os/Window.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <memory>
#include <optional>

namespace Zolvan::SdlInput {
namespace {

/// A run of scan codes that maps onto a run of keys.
struct KeyRun {
    SDL_Scancode firstCode;
    Key firstKey;
    int length = 1;
};

// Within a run, both enumerations must count in the same order, since only the offset is carried
// over. SDL puts 0 after 9, so it has an entry of its own.
constexpr KeyRun KeyRuns[] = {
    {SDL_SCANCODE_A, Key::A, 26},
    {SDL_SCANCODE_1, Key::Digit1, 9},
    {SDL_SCANCODE_0, Key::Digit0},
    {SDL_SCANCODE_F1, Key::F1, 12},
    {SDL_SCANCODE_LEFT, Key::Left},
    {SDL_SCANCODE_RIGHT, Key::Right},
    {SDL_SCANCODE_UP, Key::Up},
    {SDL_SCANCODE_DOWN, Key::Down},
    {SDL_SCANCODE_HOME, Key::Home},
    {SDL_SCANCODE_END, Key::End},
    {SDL_SCANCODE_PAGEUP, Key::PageUp},
    {SDL_SCANCODE_PAGEDOWN, Key::PageDown},
    {SDL_SCANCODE_SPACE, Key::Space},
    {SDL_SCANCODE_RETURN, Key::Enter},
    {SDL_SCANCODE_KP_ENTER, Key::KeypadEnter},
    {SDL_SCANCODE_ESCAPE, Key::Escape},
    {SDL_SCANCODE_AC_BACK, Key::Escape},
    {SDL_SCANCODE_TAB, Key::Tab},
    {SDL_SCANCODE_BACKSPACE, Key::Backspace},
    {SDL_SCANCODE_DELETE, Key::Delete},
    {SDL_SCANCODE_LSHIFT, Key::LeftShift},
    {SDL_SCANCODE_RSHIFT, Key::RightShift},
    {SDL_SCANCODE_LCTRL, Key::LeftControl},
    {SDL_SCANCODE_RCTRL, Key::RightControl},
    {SDL_SCANCODE_LALT, Key::LeftAlt},
    {SDL_SCANCODE_RALT, Key::RightAlt},
};

/// The system's finger behind each touch id.
std::array<std::optional<SDL_FingerID>, Input::MaximumTouches> fingers;

/// Where the pointer stays while it is captured.
struct Capture {
    SDL_Window* window;
    // In SDL's window units, not pixels, because the pointer is warped back to it.
    SDL_Point place;
};
std::optional<Capture> capture;

/// The last key event pressed a shortcut. Some layouts then report the key's letter as well.
bool shortcutPressed = false;

/// Ctrl itself is none yet, and AltGr, which types letters, is often reported as Ctrl and Alt.
bool IsShortcut(const SDL_Keysym& key)
{
    // The modifiers' scan codes begin at SDL_SCANCODE_LCTRL and the media keys follow, so neither
    // count.
    return key.scancode < SDL_SCANCODE_LCTRL && (key.mod & KMOD_CTRL) && !(key.mod & KMOD_ALT);
}

void TranslateKey(const SDL_KeyboardEvent& event)
{
    const bool down = event.type == SDL_KEYDOWN;
    const SDL_Scancode code = event.keysym.scancode;
    // Set anew by each key event, releases included, so that a shortcut does not hold back text
    // typed after it.
    shortcutPressed = down && IsShortcut(event.keysym);
    // SDL_SCANCODE_C lies 2 past A, so it posts the key 2 past Key::A. A code outside the runs
    // posts nothing.
    for (const KeyRun& run : KeyRuns)
        if (code >= run.firstCode && code < run.firstCode + run.length)
            Input::Post(
                KeyEvent{Key(int(run.firstKey) + code - run.firstCode), down, shortcutPressed});

    // Pasted text is posted from here, since Translate drops text events that follow a shortcut.
    // SDL allocates the clipboard's copy, so SDL_free has to release it.
    if (shortcutPressed && code == SDL_SCANCODE_V) {
        const std::unique_ptr<char, decltype(&SDL_free)> pasted(SDL_GetClipboardText(), SDL_free);
        Input::Post(TextEvent{pasted.get()});
    }
}

// SDL counts from the top left, the result from the bottom left. With 720 pixels of height and a
// density of 2, a y of 100 becomes 720 - 200 = 520.
Vec2 ToScreen(int x, int y)
{
    const SDL_Point place = capture ? capture->place : SDL_Point{x, y};
    const float density = Window::PixelScale();
    return {float(place.x) * density, Window::Size().y - float(place.y) * density};
}

void TranslateButton(const SDL_MouseButtonEvent& event)
{
    // SDL also makes mouse events out of touches, which would be counted twice beside the finger
    // events. Buttons beyond the right one are ignored.
    if (event.which == SDL_TOUCH_MOUSEID || event.button > SDL_BUTTON_RIGHT)
        return;
    const MouseButton button = event.button == SDL_BUTTON_LEFT    ? MouseButton::Left
                               : event.button == SDL_BUTTON_RIGHT ? MouseButton::Right
                                                                  : MouseButton::Middle;
    Input::Post(
        MouseButtonEvent{button, event.type == SDL_MOUSEBUTTONDOWN, ToScreen(event.x, event.y)});
}

void TranslateMotion(const SDL_MouseMotionEvent& event)
{
    if (event.which == SDL_TOUCH_MOUSEID)
        return;
    // The movement is sent beside the position because the latter stands still during a capture.
    // SDL's yrel grows downwards, hence the sign.
    Input::Post(
        MouseMoveEvent{ToScreen(event.x, event.y), Vec2{float(event.xrel), float(-event.yrel)}});
}

void TranslateFinger(const SDL_TouchFingerEvent& event, TouchPhase phase)
{
    if (event.touchId == SDL_MOUSE_TOUCHID)
        return;
    // A new finger looks for an empty slot, the others for the one that holds their id. When the
    // finger in slot 0 lifts while slot 1 is held, the next to land becomes touch 0 again.
    const auto wanted = phase == TouchPhase::Began ? std::nullopt : std::optional(event.fingerId);
    const auto slot = std::ranges::find(fingers, wanted);
    // Either the slots are full, or this finger never got one or lost it with the focus. It is
    // ignored until it lands anew.
    if (slot == fingers.end())
        return;
    *slot = phase == TouchPhase::Ended ? std::nullopt : std::optional(event.fingerId);
    // SDL gives fingers as fractions of the window, so the size in pixels is enough and the
    // density plays no part.
    const Vec2 position{event.x * Window::Size().x, (1 - event.y) * Window::Size().y};
    Input::Post(Touch{int(slot - fingers.begin()), phase, position});
}

} // namespace

void Translate(const SDL_Event& event)
{
    switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        return TranslateKey(event.key);
    case SDL_TEXTINPUT:
        if (!shortcutPressed)
            Input::Post(TextEvent{event.text.text});
        return;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        return TranslateButton(event.button);
    case SDL_MOUSEMOTION:
        return TranslateMotion(event.motion);
    case SDL_MOUSEWHEEL:
        return Input::Post(WheelEvent{Vec2{event.wheel.preciseX, event.wheel.preciseY}});
    case SDL_FINGERDOWN:
        return TranslateFinger(event.tfinger, TouchPhase::Began);
    case SDL_FINGERMOTION:
        return TranslateFinger(event.tfinger, TouchPhase::Moved);
    case SDL_FINGERUP:
        return TranslateFinger(event.tfinger, TouchPhase::Ended);
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
            fingers.fill(std::nullopt);
            SetPointerCaptured(false);
            Input::ReleaseAll();
        }
        return;
    }
}

void SetPointerCaptured(bool wanted)
{
    // Repeating a call must change nothing: a second capture would overwrite the place to return
    // to, and a second release would read an empty one.
    if (wanted == capture.has_value())
        return;
    if (!wanted) {
        // In this order: a window that has lost the focus moves no pointer while it holds it.
        SDL_SetRelativeMouseMode(SDL_FALSE);
        SDL_WarpMouseInWindow(capture->window, capture->place.x, capture->place.y);
        return capture.reset();
    }

    Capture next{SDL_GetMouseFocus(), {}};
    SDL_GetMouseState(&next.place.x, &next.place.y);
    // With no window under the pointer, or when SDL refuses, capture stays empty and a later call
    // can try again.
    if (next.window && SDL_SetRelativeMouseMode(SDL_TRUE) == 0)
        capture = next;
}

void SetTextEntry(bool wanted)
{
    if (!SDL_WasInit(SDL_INIT_VIDEO))
        return;
    if (wanted)
        SDL_StartTextInput();
    else
        SDL_StopTextInput();
}

} // namespace Zolvan::SdlInput
