/*
 * Follows each finger and mouse button from press to release as a contact, and sends its events to
 * the objects found under it. A press picks two targets, the nearest press handler and the nearest
 * drag handler at or above the hit, which may differ, as with a button inside a scrolled list.
 * Moves turn into a drag once they go far enough, and the release ends the drag and may click.
 * Hover is kept per finger in its contact, but once for the mouse, whatever its buttons do.
 */
#include "engine/ui/UiEventRouter.h"

#include "engine/input/Input.h"
#include "engine/os/Window.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInputField.h"

#include <algorithm>

namespace Zolvan {
namespace {

/// How far the mouse moves before it drags, in pixels, and a finger, which rolls as it taps, in
/// shares of the screen's shorter side.
constexpr float MouseDragPixels = 10;
constexpr float FingerDragShare = 0.02f;

float DragThreshold(int pointerId)
{
    const Vec2 screen = Window::Size();
    // Mouse buttons have ids from `MouseId` downwards and fingers above it. On a 1920x1080 screen
    // a finger has to travel 0.02 * 1080 = 21.6 pixels.
    return pointerId <= PointerEvent::MouseId ? MouseDragPixels
                                              : FingerDragShare * std::min(screen.x, screen.y);
}

template <class Handler>
Handler* AsRunning(Component* component)
{
    return component->ActiveAndEnabled() ? dynamic_cast<Handler*>(component) : nullptr;
}

/// The object itself or its nearest parent that handles this kind of event.
template <class Handler>
Ref<SceneObject> HandlerOf(Ref<SceneObject> object)
{
    // A handler that is disabled does not count, so the event goes on to a parent that has one
    // running.
    while (object && std::ranges::none_of(object->Components(), AsRunning<Handler>))
        object = object->Parent();
    return object;
}

template <class Handler>
void Send(const Ref<SceneObject>& target, void (Handler::*method)(const PointerEvent&),
          const PointerEvent& event)
{
    // A handler may add components or destroy its object, so the list is read anew each time.
    for (size_t index = 0; target && index < target->Components().size(); ++index)
        if (Handler* handler = AsRunning<Handler>(target->Components()[index]))
            Guarded([&] { (handler->*method)(event); });
}

Ref<SceneObject> TopHit(Vec2 position)
{
    const auto hits = Ui::HitsAt(position);
    return hits.empty() ? nullptr : hits.front();
}

void ChangeHover(Ref<SceneObject>& over, const Ref<SceneObject>& now, const PointerEvent& event)
{
    if (over == now)
        return;
    // The new object is stored before the exit handlers run, so `over` is already up to date while
    // they do.
    Send(std::exchange(over, now), &IPressHandler::OnPointerExit, event);
    Send(now, &IPressHandler::OnPointerEnter, event);
}

int MousePointerId(MouseButton button)
{
    return PointerEvent::MouseId - int(button);
}

} // namespace

void UiEventRouter::Route(std::span<const InputEvent> events)
{
    bool mouseActed = false;
    for (const InputEvent& event : events) {
        std::visit([this](const auto& what) { Handle(what); }, event);
        mouseActed |= std::holds_alternative<MouseMoveEvent>(event) ||
                      std::holds_alternative<MouseButtonEvent>(event);
    }
    // Hover is settled once, after all events, at the mouse's final position. Without a mouse
    // event it stays as it was, even if the scene moved under the pointer.
    if (mouseActed) {
        const PointerEvent mouse{.position = Input::MousePosition()};
        ChangeHover(underMouse, HandlerOf<IPressHandler>(TopHit(mouse.position)), mouse);
    }
}

void UiEventRouter::Handle(const KeyEvent& event)
{
    // The focus is asked for at each event, so after a Tab the rest of the frame's keys and text
    // go to the next field.
    if (const auto field = UiInputField::Focused(); field && event.down)
        field->HandleKey(event.key, event.control);
}

void UiEventRouter::Handle(const TextEvent& event)
{
    if (const auto field = UiInputField::Focused())
        field->Type(event.text);
}

void UiEventRouter::Handle(const MouseButtonEvent& event)
{
    if (event.down)
        Press({MousePointerId(event.button), event.position, event.button});
    else
        Release(MousePointerId(event.button), event.position, false);
}

void UiEventRouter::Handle(const MouseMoveEvent& event)
{
    for (Contact& contact : contacts)
        if (contact.last.pointerId <= PointerEvent::MouseId)
            Move(contact, event.position);
}

void UiEventRouter::Handle(const WheelEvent& event)
{
    const PointerEvent wheel{.position = Input::MousePosition(), .scroll = event.delta};
    Send(HandlerOf<IScrollHandler>(TopHit(wheel.position)), &IScrollHandler::OnScroll, wheel);
}

void UiEventRouter::Handle(const Touch& event)
{
    if (event.phase == TouchPhase::Began) {
        Press({event.id, event.position});
    } else if (event.phase == TouchPhase::Ended || event.phase == TouchPhase::Cancelled) {
        Release(event.id, event.position, event.phase == TouchPhase::Cancelled);
    } else if (Contact* contact = Find(event.id)) {
        Move(*contact, event.position);
        ChangeHover(contact->over, HandlerOf<IPressHandler>(TopHit(event.position)), contact->last);
    }
}

void UiEventRouter::Press(const PointerEvent& event)
{
    // Ends a contact whose release never came, without a click, so that an id is never in the list
    // twice.
    Release(event.pointerId, event.position, true);
    const auto hit = TopHit(event.position);
    const auto pressed = HandlerOf<IPressHandler>(hit);
    contacts.push_back({event, event.position, pressed, HandlerOf<IDragHandler>(hit)});
    // Must come before the down event: pressing another field focuses it there, and a later blur
    // would take that focus away again.
    if (const auto field = UiInputField::Focused(); field && pressed != &field->Object())
        field->Blur();
    // Only fingers, since the mouse's hover is kept in `underMouse`.
    if (event.pointerId > PointerEvent::MouseId)
        ChangeHover(contacts.back().over, pressed, event);
    Send(pressed, &IPressHandler::OnPointerDown, event);
}

void UiEventRouter::Move(Contact& contact, Vec2 position)
{
    if (position == contact.last.position)
        return;
    contact.last.delta = position - contact.last.position;
    contact.last.position = position;
    if (!contact.dragged)
        return;

    if (!contact.dragging) {
        const auto handler = contact.dragged->Get<IDragHandler>();
        // Measured from where the press began, not from the last move, so many small steps add up
        // to a drag.
        if (!handler || (handler->UsesDragThreshold() &&
                         Distance(position, contact.start) < DragThreshold(contact.last.pointerId)))
            return;
        contact.dragging = true;
        Send(contact.dragged, &IDragHandler::OnBeginDrag, contact.last);
        // Scrolling a list by one of its buttons must not click that button.
        if (contact.pressed != contact.dragged)
            Send(std::exchange(contact.pressed, nullptr), &IPressHandler::OnPointerUp,
                 contact.last);
    }
    Send(contact.dragged, &IDragHandler::OnDrag, contact.last);
}

void UiEventRouter::Release(int pointerId, Vec2 position, bool cancelled)
{
    const Contact* found = Find(pointerId);
    if (!found)
        return;
    // A copy, because the erase below ends the contact that `found` points to.
    Contact contact = *found;
    contacts.erase(contacts.begin() + (found - contacts.data()));
    contact.last.position = position;

    Send(contact.pressed, &IPressHandler::OnPointerUp, contact.last);
    if (contact.dragging)
        Send(contact.dragged, &IDragHandler::OnEndDrag, contact.last);
    // A click needs the release to land on the same handler as the press. Where a drag took the
    // press away, `pressed` is null; that equals a miss, but `Send` does nothing for a null
    // target.
    if (!cancelled && contact.pressed == HandlerOf<IPressHandler>(TopHit(position)))
        Send(contact.pressed, &IPressHandler::OnPointerClick, contact.last);
    ChangeHover(contact.over, nullptr, contact.last);
}

UiEventRouter::Contact* UiEventRouter::Find(int pointerId)
{
    const auto found = std::ranges::find(
        contacts, pointerId, [](const Contact& contact) { return contact.last.pointerId; });
    return found == contacts.end() ? nullptr : &*found;
}

} // namespace Zolvan
