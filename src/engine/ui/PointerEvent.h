#pragma once

#include "engine/core/Vec2.h"
#include "engine/input/Key.h"

namespace Zolvan {

/// What a finger or the mouse did. Tests make their own and hand them straight to a control.
struct PointerEvent {
    /// The mouse's left button; the right and middle ones are -2 and -3. Fingers count from 0.
    static constexpr int MouseId = -1;

    int pointerId = MouseId;
    Vec2 position{0, 0};                    ///< Screen pixels from the bottom left.
    MouseButton button = MouseButton::Left; ///< A finger counts as the left button.
    Vec2 delta{0, 0};                       ///< Since this pointer's previous event.
    Vec2 scroll{0, 0};                      ///< Wheel notches.
};

// An event goes to the hit object or else its nearest parent with an enabled component of the
// right kind, and there to every such component.

class IPressHandler {
public:
    virtual void OnPointerDown(const PointerEvent&) {}
    /// Sent to whatever took the press, wherever the pointer is by now.
    virtual void OnPointerUp(const PointerEvent&) {}
    /// Follows the release when it happens over what took the press.
    virtual void OnPointerClick(const PointerEvent&) {}
    virtual void OnPointerEnter(const PointerEvent&) {}
    virtual void OnPointerExit(const PointerEvent&) {}

protected:
    ~IPressHandler() = default;
};

class IDragHandler {
public:
    /// False makes the drag begin with the very first movement.
    virtual bool UsesDragThreshold() const { return true; }
    virtual void OnBeginDrag(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent&) = 0;
    virtual void OnEndDrag(const PointerEvent&) {}

protected:
    ~IDragHandler() = default;
};

class IScrollHandler {
public:
    virtual void OnScroll(const PointerEvent&) = 0;

protected:
    ~IScrollHandler() = default;
};

} // namespace Zolvan
