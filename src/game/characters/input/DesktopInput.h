#pragma once

#include "engine/core/Vec2.h"
#include "engine/input/Key.h"

namespace Zolvan {

/// The gateway for every keyboard shortcut. It reports nothing while the player types.
namespace DesktopInput {

/// An input field has the keyboard, or the game does not.
bool Typing();

bool Held(Key key);
bool Pressed(Key key);

/// W, A, S and D as a stick: x right, y forward, of length 1 at most.
Vec2 Movement();

/// The same with the arrow keys too, for views that do not need those for looking.
Vec2 MovementWithArrows();

/// This frame's turn from the arrow keys and the mouse with its right button held, in the look
/// area's unit. The pointer is captured while that button turns the view.
Vec2 Look();

} // namespace DesktopInput

} // namespace Zolvan
