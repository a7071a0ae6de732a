/*
 * Opens, closes and maintains one modal view, registering it with `ModalViews` while it is shown.
 */
#include "hud/HudPanel.h"

#include "hud/ModalViews.h"

namespace Zolvan {

void HudPanel::Open()
{
    if (!view || !hud.AcceptsCommands())
        return;
    // Entered before showing, so other views make way first.
    ModalViews::Enter(Player(), *this);
    view->SetAsLastSibling();
    view->SetActive(true);
    UiKit::FitToParent(*window, rules.screenMargin);
    OnOpened();
    Refresh();
    nextRefresh.Start(rules.refreshSeconds.value_or(0));
}

void HudPanel::Close()
{
    if (!IsOpen())
        return;
    // Hidden first, so a nested `Close` finds the panel closed and returns.
    view->SetActive(false);
    if (hud.player)
        ModalViews::Leave(Player(), *this);
    OnClosed();
}

void HudPanel::ApplyRules(bool escapePressed)
{
    // Death wins over Escape, so `OnEscape` cannot keep such a panel open.
    if (rules.closesOnDeath && !PlayerAlive())
        return Close();
    if (escapePressed)
        return OnEscape();

    // Fitted again each frame, because the screen size may change while the panel is open.
    UiKit::FitToParent(*window, rules.screenMargin);
    if (rules.refreshSeconds && nextRefresh.TryStart(*rules.refreshSeconds))
        Refresh();
}

SceneObject& HudPanel::BuildWindow(std::string name, Vec2 size)
{
    UiRect& card = UiKit::Card(hud, std::move(name), {}, size).Frame();
    SetView(card.Object(), card);
    return card.Object();
}

void HudPanel::SetView(SceneObject& newView, UiRect& newWindow)
{
    view = newView;
    window = newWindow;
    view->SetActive(false);
}

} // namespace Zolvan
