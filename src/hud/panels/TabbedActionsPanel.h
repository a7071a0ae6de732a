#pragma once

#include "hud/HudPanel.h"

namespace Zolvan {

/// A panel with a row of tabs, a block of text and a list of buttons that differ from tab to tab.
class TabbedActionsPanel : public HudPanel {
public:
    void OpenTab(int newTab);
    void Refresh() final;

protected:
    struct Action {
        std::string caption;
        std::function<void()> run;
        bool enabled = true;
    };

    using HudPanel::HudPanel;

    /// Side by side, centred on the card.
    void AddTabs(std::initializer_list<const char*> captions, float y, float spacing, Vec2 size);
    void AddSlot(Vec2 position, Vec2 size);

    virtual std::string TextOf(int tab) const = 0;
    /// They fill the slots in order.
    virtual std::vector<Action> ActionsOf(int tab) = 0;

    Ref<UiText> text;

private:
    std::vector<Ref<UiButton>> tabs;
    std::vector<Ref<UiButton>> slots;
    int currentTab = 0;
};

} // namespace Zolvan
