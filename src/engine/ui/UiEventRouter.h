#pragma once

#include "engine/core/Ref.h"
#include "engine/input/InputEvent.h"
#include "engine/ui/PointerEvent.h"

#include <span>
#include <vector>

namespace Zolvan {

class SceneObject;

/// Hands the frame's input to the controls: pointer events to what is hit, keys to the focused
/// field. Every finger and mouse button is followed on its own.
class UiEventRouter {
public:
    void Route(std::span<const InputEvent> events);

private:
    /// A pointer that is down.
    struct Contact {
        PointerEvent last;
        Vec2 start;
        Ref<SceneObject> pressed;
        Ref<SceneObject> dragged;
        Ref<SceneObject> over;
        bool dragging = false;
    };

    void Handle(const KeyEvent& event);
    void Handle(const TextEvent& event);
    void Handle(const MouseButtonEvent& event);
    void Handle(const MouseMoveEvent& event);
    void Handle(const WheelEvent& event);
    void Handle(const Touch& event);

    void Press(const PointerEvent& event);
    void Move(Contact& contact, Vec2 position);
    void Release(int pointerId, Vec2 position, bool cancelled);
    Contact* Find(int pointerId);

    std::vector<Contact> contacts;
    Ref<SceneObject> underMouse;
};

} // namespace Zolvan
