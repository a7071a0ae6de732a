/*
 * Shows and hides the interaction button with its caption, and passes its clicks on as `Pressed`.
 * The button starts hidden, and disabling the view hides it again.
 */
#include "game/session/interaction/InteractionView.h"

#include "engine/ui/UiButton.h"
#include "engine/ui/UiText.h"

namespace Zolvan {

void InteractionView::Show(std::string_view caption)
{
    // Tolerates unset parts, whereas `IsShown` and `Caption` need theirs.
    if (actionRoot)
        actionRoot->SetActive(!caption.empty());
    if (actionText)
        actionText->text = caption;
}

bool InteractionView::IsShown() const
{
    return actionRoot->ActiveSelf();
}

const std::string& InteractionView::Caption() const
{
    return actionText->text;
}

void InteractionView::OnCreated()
{
    actionButton->Clicked.Subscribe(*this, [this] { Pressed.Raise(); });
    Show({});
}

void InteractionView::OnDisabled()
{
    Show({});
}

} // namespace Zolvan
