/*
 * Draws one inventory slot on a button and reports clicks on it by index. The owner calls Bind
 * once to set the index and callback, then Show whenever the contents or the selection change.
 */
#include "hud/views/InventorySlotView.h"

#include "engine/ui/UiButton.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "game/economy/inventory/ItemCatalog.h"

namespace Zolvan {
namespace {

constexpr Color SelectedColor{0.18f, 0.52f, 0.54f, 1};
constexpr Color PlainColor{0.12f, 0.18f, 0.25f, 1};

} // namespace

void InventorySlotView::Bind(int slotIndex, std::function<void(int)> onSelect)
{
    index = slotIndex;
    select = std::move(onSelect);
    // Dropped first, so that a second Bind does not make one click select twice.
    button->Clicked.Unsubscribe(*this);
    button->Clicked.Subscribe(*this, &InventorySlotView::Select);
}

void InventorySlotView::Show(InventorySlot slot, const ItemCatalog& catalog, bool selected)
{
    // An id that the catalog does not know is drawn like an empty slot.
    const ItemDefinition* item = slot.IsEmpty() ? nullptr : catalog.TryGet(slot.ItemId);
    icon->SetEnabled(item != nullptr);
    icon->texture = item ? item->icon : nullptr;
    quantity->text = item ? std::to_string(slot.Quantity) : "";
    background->color = selected ? SelectedColor : PlainColor;
}

void InventorySlotView::Select()
{
    if (select)
        select(index);
}

} // namespace Zolvan
