/*
 * Runs the tabs and action buttons for panels that supply just the texts and actions. Refresh asks
 * the derived class for the current tab's content and spreads it over a fixed set of slots, which
 * are reused from tab to tab.
 */
#include "hud/panels/TabbedActionsPanel.h"

namespace Zolvan {

void TabbedActionsPanel::OpenTab(int newTab)
{
    currentTab = newTab;
    Open();
}

void TabbedActionsPanel::AddTabs(std::initializer_list<const char*> captions, float y,
                                 float spacing, Vec2 size)
{
    for (const char* caption : captions) {
        const int tab = int(tabs.size());
        // Centres the row on x = 0: three captions with a spacing of 352 land at -352, 0 and 352.
        // The index counts tabs from earlier calls too, so the centring holds for a single call.
        const float x = (float(tab) - float(captions.size() - 1) / 2) * spacing;
        tabs.emplace_back(UiKit::Button(View(), caption, {x, y}, size, [this, tab] {
            currentTab = tab;
            Refresh();
        }));
    }
}

void TabbedActionsPanel::AddSlot(Vec2 position, Vec2 size)
{
    slots.emplace_back(UiKit::Button(View(), {}, position, size, [this, slot = slots.size()] {
        // The list is built again at the press and may have become shorter since the last Refresh,
        // hence the bounds check. The local copy also keeps `run` alive while it executes.
        if (const auto actions = ActionsOf(currentTab); slot < actions.size())
            actions[slot].run();
    }));
}

void TabbedActionsPanel::Refresh()
{
    for (size_t i = 0; i < tabs.size(); ++i)
        UiKit::Select(*tabs[i], int(i) == currentTab);
    text->text = TextOf(currentTab);

    const std::vector<Action> actions = ActionsOf(currentTab);
    for (size_t i = 0; i < slots.size(); ++i) {
        // Slots without an action are hidden; actions beyond the last slot get no button.
        UiKit::SetActive(slots[i], i < actions.size());
        if (i >= actions.size())
            continue;
        slots[i]->SetCaption(actions[i].caption);
        slots[i]->interactable = actions[i].enabled;
    }
}

} // namespace Zolvan
