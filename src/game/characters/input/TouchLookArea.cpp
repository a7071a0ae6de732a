/*
 * Sums one finger's movement between camera reads. Pointer-down claims the finger, drags add to
 * pendingDelta as shares of the screen, and ConsumeDelta hands over the sum and empties it, so a
 * movement is spent once. Other fingers are ignored until a reset frees the area.
 */
#include "game/characters/input/TouchLookArea.h"

#include "engine/os/Window.h"
#include "game/characters/input/DesktopInput.h"
#include "game/characters/input/DevelopmentTouchState.h"
#include <algorithm>

namespace Zolvan {

Vec2 TouchLookArea::ConsumeDelta()
{
    return std::exchange(pendingDelta, {}) + (ActiveAndEnabled() ? DesktopInput::Look() : Vec2{});
}

void TouchLookArea::ResetInput()
{
    DevelopmentTouchState::ReleaseSource(this);
    activePointerId.reset();
    pendingDelta = {};
}

void TouchLookArea::OnPointerDown(const PointerEvent& event)
{
    // With no finger held, value_or compares the new id with itself, so any finger passes.
    if (!ActiveAndEnabled() || event.button != MouseButton::Left ||
        activePointerId.value_or(event.pointerId) != event.pointerId)
        return;

    activePointerId = event.pointerId;
    previousPosition = event.position;
    screenSize = Window::Size();
    pendingDelta = {};
    DevelopmentTouchState::Record(event.pointerId, event.position,
                                  DevelopmentTouchState::Purpose::Look, this);
}

void TouchLookArea::OnDrag(const PointerEvent& event)
{
    if (activePointerId != event.pointerId)
        return;
    // The previous position belongs to the old screen size, so a difference across a resize would
    // be meaningless.
    if (screenSize != Window::Size())
        return ResetInput();

    DevelopmentTouchState::Record(event.pointerId, event.position,
                                  DevelopmentTouchState::Purpose::Look, this);
    // On a 2400 by 1080 screen a drag of 540 pixels adds 0.5. The lower bound of 1 prevents
    // division by zero.
    const float shorterSide = std::max(1.0f, std::min(screenSize.x, screenSize.y));
    pendingDelta += (event.position - previousPosition) / shorterSide;
    previousPosition = event.position;
}

void TouchLookArea::OnPointerUp(const PointerEvent& event)
{
    if (activePointerId == event.pointerId)
        ResetInput();
}

} // namespace Zolvan
