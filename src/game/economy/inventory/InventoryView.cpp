#include "game/economy/inventory/InventoryView.h"

#include "engine/scene/Objects.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiText.h"
#include "game/characters/input/DesktopInput.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/economy/OwnerViews.h"
#include "game/economy/inventory/InventorySlotView.h"
#include "game/economy/inventory/NetworkInventory.h"
#include "game/economy/journal/QuestJournal.h"
#include "game/hud/CompactCityHud.h"
#include "game/hud/devtools/DevelopmentDiagnostics.h"
#include "game/hud/map/CityNavigation.h"
#include "game/session/connection/NetworkConnectionUI.h"
#include "game/session/player/NetworkPlayer.h"

namespace Zolvan {

void InventoryView::OnCreated()
{
    bagButton->Clicked.Subscribe(*this, &InventoryView::Toggle);
    closeButton->Clicked.Subscribe(*this, &InventoryView::Close);
    useButton->Clicked.Subscribe(*this, &InventoryView::Use);
    for (int index = 0; index < std::ssize(slots); ++index)
        slots[index]->Bind(index, [this](int chosen) { SelectSlot(chosen); });
    // Hides the panel without going through Close, so no OpenChanged is raised for a window that
    // was never opened.
    ShowPanel(false);
}

void InventoryView::OnEnabled()
{
    inventory->Changed.Subscribe(*this, &InventoryView::Refresh);
    health->Changed.Subscribe(*this, [this](auto&&...) { OnHealthChanged(); });
    menu = Objects::FindFirst<NetworkConnectionUI>();
    if (menu)
        menu->PanelOpened.Subscribe(*this, &InventoryView::Close);
    // Catches up with changes that were made while the view was not subscribed.
    Refresh();
}

void InventoryView::OnDisabled()
{
    if (inventory)
        inventory->Changed.Unsubscribe(*this);
    if (health)
        health->Changed.Unsubscribe(*this);
    if (menu)
        menu->PanelOpened.Unsubscribe(*this);
    menu = nullptr;
    // Close also resets the player's inventory flag, which would otherwise stay set after the view
    // is gone.
    if (IsOpen())
        Close();
}

void InventoryView::OnFrame()
{
    if (DesktopInput::Pressed(Key::I))
        Toggle();
}

void InventoryView::Toggle()
{
    // Closing comes before the checks below, which restrict only opening: a player who is dead or
    // in transport can still shut the window.
    if (IsOpen()) {
        Close();
        return;
    }
    if (!inventory->IsOwner() || !health->IsAlive() || player->InTransport())
        return;

    CloseViews<CompactCityHud, CityNavigation, QuestJournal>(player->Object());
    if (menu)
        menu->ClosePanel();
    DevelopmentDiagnostics::CloseForModal();

    ShowPanel(true);
    player->SetInventoryOpen(true);
    OpenChanged.Raise(true);
    Refresh();
}

void InventoryView::Close()
{
    // Taken before the panel is hidden. Close also runs on death, driving and menu openings when
    // the window may already be shut, and listeners should hear only of a real closing.
    const bool wasOpen = IsOpen();
    ShowPanel(false);
    if (player)
        player->SetInventoryOpen(false);
    if (wasOpen)
        OpenChanged.Raise(false);
}

void InventoryView::SetDriving(bool driving)
{
    if (driving)
        Close();
    ShowPanel(IsOpen());
    bagButton->Object().SetActive(!driving);
}

void InventoryView::SelectSlot(int index)
{
    selected = index;
    Refresh();
}

void InventoryView::Use()
{
    inventory->RequestUse(selected);
}

void InventoryView::OnHealthChanged()
{
    if (!health->IsAlive())
        Close();
    Refresh();
}

void InventoryView::ShowPanel(bool shown)
{
    if (panel)
        panel->SetActive(shown);
    if (reticle)
        reticle->SetActive(false);
}

void InventoryView::Refresh()
{
    ++refreshCount;
    for (int index = 0; index < std::ssize(slots); ++index)
        slots[index]->Show(inventory->GetSlot(index), *inventory->catalog, index == selected);

    // GetSlot returns an empty slot for an index outside the backpack, so such a selection shows
    // the prompt text.
    const InventorySlot slot = inventory->GetSlot(selected);
    const ItemDefinition* item = slot.IsEmpty() ? nullptr : inventory->catalog->TryGet(slot.ItemId);
    selectedName->text = item ? item->displayName : "Выберите предмет";
    useButton->interactable = inventory->CanUseLocally(selected);
    bagButton->interactable = health->IsAlive();
}

} // namespace Zolvan
