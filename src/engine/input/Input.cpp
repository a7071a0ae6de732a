/*
 * Turns a queue of device events into one steady picture of the input per frame. Post only appends
 * to the queue; BeginFrame clears what belonged to the last frame, makes the queue current and
 * applies its events in order to the single shared state. The query functions just read that
 * state, so their answers about keys, mouse and fingers change only in BeginFrame.
 */
#include "engine/input/Input.h"

#include <algorithm>
#include <array>
#include <vector>

namespace Zolvan::Input {
namespace {

constexpr float AxisUnitsPerPixel = 0.1f;

/// A tap shorter than a frame still reads as pressed.
struct Switch {
    bool held = false;
    bool pressed = false;

    void Set(bool down)
    {
        // A repeated down of a held key is no new press, and the |= keeps an earlier press when
        // the release follows in the same frame: down then up leaves pressed true, held false.
        pressed |= down && !held;
        held = down;
    }
};

struct State {
    std::array<Switch, size_t(Key::Count)> keys;
    std::array<Switch, size_t(MouseButton::Count)> buttons;
    bool mousePresent = false;
    bool pointerCaptured = false;
    Vec2 mousePosition{0, 0};
    Vec2 mouseDelta{0, 0};
    std::vector<Touch> touches;
    std::vector<InputEvent> queued;
    std::vector<InputEvent> current;
};

State state;

void Apply(const KeyEvent& event)
{
    state.keys[size_t(event.key)].Set(event.down);
}

void Apply(const MouseButtonEvent& event)
{
    state.buttons[size_t(event.button)].Set(event.down);
    state.mousePresent = true;
    state.mousePosition = event.position;
}

void Apply(const MouseMoveEvent& event)
{
    state.mousePresent = true;
    state.mousePosition = event.position;
    state.mouseDelta += event.delta;
}

void Apply(const Touch& event)
{
    // Of several events for one finger in a frame the last wins here, while Events still lists
    // them all. An unknown finger is added only by Began, so the later moves of one that found the
    // list full are ignored.
    const auto known = std::ranges::find(state.touches, event.id, &Touch::id);
    if (known != state.touches.end())
        *known = event;
    else if (event.phase == TouchPhase::Began && state.touches.size() < MaximumTouches)
        state.touches.push_back(event);
}

// Text and the wheel leave no state behind: their readers go through `Events`.
void Apply(const TextEvent&) {}
void Apply(const WheelEvent&) {}

void ForgetLastFrame()
{
    for (Switch& key : state.keys)
        key = {.held = key.held};
    for (Switch& button : state.buttons)
        button = {.held = button.held};
    state.mouseDelta = {0, 0};
    state.pointerCaptured = false;
    // Lifted fingers stay listed for the frame in which they ended and go only now. The rest
    // become Stationary until an event of the new frame says otherwise, so this must run before
    // the events are applied.
    std::erase_if(state.touches, [](const Touch& touch) {
        return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled;
    });
    for (Touch& touch : state.touches)
        touch.phase = TouchPhase::Stationary;
}

} // namespace

bool Held(Key key)
{
    return state.keys[size_t(key)].held;
}

bool Pressed(Key key)
{
    return state.keys[size_t(key)].pressed;
}

bool Held(MouseButton button)
{
    return state.buttons[size_t(button)].held;
}

bool Pressed(MouseButton button)
{
    return state.buttons[size_t(button)].pressed;
}

bool MousePresent()
{
    return state.mousePresent;
}

Vec2 MousePosition()
{
    return state.mousePosition;
}

Vec2 MouseAxes()
{
    return state.mouseDelta * AxisUnitsPerPixel;
}

void CapturePointer()
{
    state.pointerCaptured = true;
}

bool PointerCaptured()
{
    return state.pointerCaptured;
}

std::span<const Touch> Touches()
{
    return state.touches;
}

std::span<const InputEvent> Events()
{
    return state.current;
}

void Post(InputEvent event)
{
    state.queued.push_back(std::move(event));
}

// Changes nothing at once: Held stays true until the next BeginFrame applies these releases.
void ReleaseAll()
{
    for (size_t key = 0; key < state.keys.size(); ++key)
        if (state.keys[key].held)
            Post(KeyEvent{Key(key), false});
    for (size_t button = 0; button < state.buttons.size(); ++button)
        if (state.buttons[button].held)
            Post(MouseButtonEvent{MouseButton(button), false, state.mousePosition});
    for (const Touch& touch : state.touches)
        Post(Touch{touch.id, TouchPhase::Cancelled, touch.position});
}

void BeginFrame()
{
    ForgetLastFrame();
    state.current.clear();
    // Swapping with the emptied list reuses both buffers. An event posted from now on waits for
    // the next call, and a span from Events should not be kept beyond the frame.
    state.current.swap(state.queued);
    for (const InputEvent& event : state.current)
        std::visit([](const auto& what) { Apply(what); }, event);
}

} // namespace Zolvan::Input
