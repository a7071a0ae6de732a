/*
 * Turns a left click into `Clicked` while the button is active and interactable, and looks up its
 * caption and background anew on each call rather than keeping them.
 */
#include "engine/ui/UiButton.h"

#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"

namespace Zolvan {

void UiButton::Click()
{
    Clicked.Raise();
}

UiText& UiButton::Caption() const
{
    return *Object().GetInChildren<UiText>(Inactive::Include);
}

void UiButton::SetCaption(std::string_view caption) const
{
    Caption().text = caption;
}

UiImage& UiButton::Background() const
{
    return Require<UiImage>();
}

void UiButton::OnPointerClick(const PointerEvent& event)
{
    if (event.button == MouseButton::Left && ActiveAndEnabled() && IsInteractable())
        Click();
}

} // namespace Zolvan
