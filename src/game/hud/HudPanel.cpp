/*
 * Runs the life of a HUD window: a subclass builds it hidden, `Open` shows and fills it,
 * `ApplyRules` keeps it fitted and refreshed, and `Close` hides it. The player's inventory flag
 * follows the window.
 */
#include "game/hud/HudPanel.h"

#include "game/session/player/NetworkPlayer.h"

namespace Zolvan {

void HudPanel::Open()
{
    if (!view || !hud.AcceptsCommands())
        return;
    // Comes before the flag is set below, since `Close` on another panel clears it.
    hud.CloseAllViews();
    view->SetAsLastSibling();
    view->SetActive(true);
    UiKit::FitToParent(*window, rules.screenMargin);
    Player().SetInventoryOpen(true);
    OnOpened();
    Refresh();
    nextRefresh = Clock::Unscaled() + rules.refreshSeconds.value_or(0);
}

void HudPanel::Close()
{
    if (!IsOpen())
        return;
    view->SetActive(false);
    // The player may already be gone while the window is still up.
    if (hud.player)
        Player().SetInventoryOpen(false);
    OnClosed();
}

void HudPanel::ApplyRules(bool escapePressed)
{
    if (rules.closesOnDeath && !PlayerAlive())
        return Close();
    if (escapePressed)
        return OnEscape();

    UiKit::FitToParent(*window, rules.screenMargin);
    if (rules.refreshSeconds && Clock::Unscaled() >= nextRefresh) {
        // Counts from now, so a long frame causes one refresh and not a burst.
        nextRefresh = Clock::Unscaled() + *rules.refreshSeconds;
        Refresh();
    }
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
