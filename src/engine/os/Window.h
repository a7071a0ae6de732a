#pragma once

#include "engine/core/Rect.h"

#include <functional>
#include <string>

union SDL_Event;

/// The program's one window and its OpenGL ES 3.0 context.
namespace Zolvan::Window {

/// Opens the window and polls its events at the start of every frame. Throws, with one line that a
/// player can read, when there is no usable display or context.
void Open(const std::string& title, int width, int height);
void Close();
bool IsOpen();
/// Minimised, or not to be seen on a Wayland desktop.
bool IsHidden();

/// In pixels. Without a window, the nominal screen that layout uses.
Vec2 Size();
/// The part of the screen that no notch or system bar covers: all of it on a desktop.
inline Rect SafeArea()
{
    return Rect::Between(Vec2::Zero, Size());
}
/// Also sets the nominal screen.
void Resize(int width, int height);
/// Pixels for one unit of the positions in mouse events.
float PixelScale();

/// The handler gets every event of the system, in order, before the frame's callbacks.
void SetEventHandler(std::function<void(const SDL_Event&)> handler);

void SetVerticalSync(bool enabled);
void Present();

} // namespace Zolvan::Window
