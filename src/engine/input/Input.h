#pragma once

#include "engine/input/InputEvent.h"

#include <span>

/// Keyboard, mouse and fingers as of this frame: every caller reads the same all frame long.
namespace Zolvan::Input {

constexpr int MaximumTouches = 10;

bool Held(Key key);
bool Pressed(Key key);

bool Held(MouseButton button);
bool Pressed(MouseButton button);

/// False until a mouse has reported anything.
bool MousePresent();
/// Screen pixels from the bottom left.
Vec2 MousePosition();
/// This frame's motion as a look axis: a tenth of a unit for each pixel.
Vec2 MouseAxes();

/// Hides the pointer and keeps it in place, so that no edge stops `MouseAxes`. It holds for one
/// frame: the pointer is back where it was once nobody asks any more.
void CapturePointer();
bool PointerCaptured();

/// The fingers on the screen, with those that lifted this frame.
std::span<const Touch> Touches();

/// Everything that happened this frame, in order.
std::span<const InputEvent> Events();

/// Queues an event for the next frame.
void Post(InputEvent event);
/// Queues the release of every key, button and finger, as when the window loses the focus.
void ReleaseAll();
/// Makes the queued events current. The frame loop calls it before any component runs.
void BeginFrame();

} // namespace Zolvan::Input
