#pragma once

#include "game/shared/Cooldown.h"
#include "hud/HudElement.h"
#include "hud/ModalRules.h"

namespace Zolvan {

/// A modal view of the HUD. Its constructor calls `BuildWindow` and fills the card; the shell then
/// applies the `ModalRules` of its row in the table, and calls `Update` for prompts and markers.
class HudPanel : public HudElement {
public:
    /// Closes every other view, shows this one and refreshes it. Nothing happens for a panel that
    /// built no window, or while the HUD accepts no commands.
    void Open();
    void Close();
    bool IsOpen() const { return view && view->ActiveSelf(); }

    /// The panel's object; empty when it built none.
    Ref<SceneObject> View() const { return view; }
    /// The card inside the view, which is usually the view itself.
    Ref<UiRect> Window() const { return window; }

    /// Rewrites the texts and button states from the replicated state.
    virtual void Refresh() {}

    void SetRules(const ModalRules& newRules) { rules = newRules; }
    /// Escape, death, fitting and the periodic refresh of an open panel.
    void ApplyRules(bool escapePressed);

protected:
    using HudElement::HudElement;

    /// A hidden, centred card directly under the HUD.
    SceneObject& BuildWindow(std::string name, Vec2 size);
    /// For a card inside a larger view, such as one that dims the screen.
    void SetView(SceneObject& newView, UiRect& newWindow);

    /// The panel has been shown and is about to be refreshed.
    virtual void OnOpened() {}
    virtual void OnClosed() {}
    virtual void OnEscape() { Close(); }

private:
    Ref<SceneObject> view;
    Ref<UiRect> window;
    ModalRules rules;
    Cooldown nextRefresh;
};

} // namespace Zolvan
