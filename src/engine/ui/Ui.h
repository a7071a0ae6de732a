#pragma once

#include "engine/core/Ref.h"
#include "engine/core/Vec2.h"

#include <vector>

namespace Zolvan {

class SceneObject;

/// The interface as a whole.
namespace Ui {

/// Hooks input, pointer events and drawing into the frame loop. Call it at start-up, after
/// the window has opened, so that its events are read in the frame they arrive in.
void Install();

/// The objects whose graphics a pointer at `screenPoint` would hit, the topmost first.
std::vector<Ref<SceneObject>> HitsAt(Vec2 screenPoint);

/// Whether an input field has the keyboard, or had it when this frame's keys came: the Escape that
/// leaves a field does nothing else.
bool IsTyping();

} // namespace Ui
} // namespace Zolvan
