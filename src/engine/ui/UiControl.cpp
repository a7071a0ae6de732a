/*
 * Keeps the held and hovered state that pointer events bring, and turns it into a tint.
 */
#include "engine/ui/UiControl.h"

#include "engine/ui/UiGroup.h"

namespace Zolvan {
namespace {

constexpr float HeldShade = 0.75f;
constexpr float HoveredShade = 1.25f;

} // namespace

bool UiControl::IsInteractable() const
{
    // Starts at the control's own object, so a group beside it counts like those above.
    for (Ref<SceneObject> object = Object(); object; object = object->Parent())
        if (const auto group = object->Get<UiGroup>(); group && !group->interactable)
            return false;
    return interactable;
}

Color UiControl::StateTint() const
{
    if (interactable && held)
        return Color::Grey(HeldShade);
    return interactable && hovered ? Color::Grey(HoveredShade) : Color::White;
}

void UiControl::OnPointerDown(const PointerEvent& event)
{
    held = event.button == MouseButton::Left;
}

void UiControl::OnPointerUp(const PointerEvent&)
{
    held = false;
}

void UiControl::OnPointerEnter(const PointerEvent&)
{
    hovered = true;
}

void UiControl::OnPointerExit(const PointerEvent&)
{
    hovered = false;
}

void UiControl::OnDisabled()
{
    // Pointer events pass over a disabled control, so a state kept here would still show once it
    // is enabled again.
    held = hovered = false;
}

} // namespace Zolvan
