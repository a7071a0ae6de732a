/*
 * Opens and closes the backpack panel and keeps its slots, item name and use button in step with
 * the inventory and health. Toggle and Close are the only ways to change the open state after
 * creation, and both tell ModalViews and raise OpenChanged. Slot clicks come back through
 * SelectSlot, and Use sends the request for the selected index.
 */
#include "hud/views/InventoryView.h"

#include "engine/ui/UiButton.h"
#include "engine/ui/UiText.h"
#include "game/characters/input/DesktopInput.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/economy/inventory/NetworkInventory.h"
#include "game/session/player/NetworkPlayer.h"
#include "hud/ModalViews.h"
#include "hud/views/InventorySlotView.h"

namespace Zolvan {

void InventoryView::OnCreated()
{
    bagButton->Clicked.Subscribe(*this, &InventoryView::Toggle);
    closeButton->Clicked.Subscribe(*this, &InventoryView::Close);
    useButton->Clicked.Subscribe(*this, &InventoryView::Use);
    player->DrivingChanged.Subscribe(*this, &InventoryView::SetDriving);
    for (int index = 0; index < std::ssize(slots); ++index)
        slots[index]->Bind(index, [this](int chosen) { SelectSlot(chosen); });
    ShowPanel(false);
}

void InventoryView::OnEnabled()
{
    inventory->Changed.Subscribe(*this, &InventoryView::Refresh);
    health->Changed.Subscribe(*this, [this](auto&&...) { OnHealthChanged(); });
    Refresh();
}

void InventoryView::OnDisabled()
{
    if (inventory)
        inventory->Changed.Unsubscribe(*this);
    if (health)
        health->Changed.Unsubscribe(*this);
    // Leaves the modal state too, so a disabled backpack does not stay registered as open.
    Close();
}

void InventoryView::OnFrame()
{
    if (DesktopInput::Pressed(Key::I))
        Toggle();
    // The cooldown on uses runs out with time and not with an inventory change, so the button is
    // checked in each frame while visible.
    if (IsOpen())
        RefreshUse();
}

void InventoryView::Toggle()
{
    if (IsOpen()) {
        Close();
        return;
    }
    // Only opening is refused here; an open panel can be closed in any state.
    if (!inventory->IsOwner() || !health->IsAlive() || player->InTransport())
        return;

    ModalViews::Enter(*player, *this);
    ShowPanel(true);
    OpenChanged.Raise(true);
    Refresh();
}

void InventoryView::Close()
{
    if (!IsOpen())
        return;
    // Hidden before the event is raised, so listeners that ask IsOpen already get false. The early
    // return above keeps the event to real changes.
    ShowPanel(false);
    if (player)
        ModalViews::Leave(*player, *this);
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
    // The view at position i shows inventory slot i, so the inventory must answer for as many
    // slots as there are views.
    for (int index = 0; index < std::ssize(slots); ++index)
        slots[index]->Show(inventory->GetSlot(index), *inventory->catalog, index == selected);

    const InventorySlot slot = inventory->GetSlot(selected);
    const ItemDefinition* item = slot.IsEmpty() ? nullptr : inventory->catalog->TryGet(slot.ItemId);
    selectedName->text = item ? item->displayName : "Выберите предмет";
    RefreshUse();
    bagButton->interactable = health->IsAlive();
}

void InventoryView::RefreshUse()
{
    useButton->interactable = inventory->CanUseLocally(selected) && inventory->uses.Ready();
}

} // namespace Zolvan
