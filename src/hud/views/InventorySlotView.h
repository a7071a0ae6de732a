/*
 * Declares a view that holds no inventory data: contents arrive through Show, and a click leaves
 * through the callback given to Bind.
 */
#pragma once

#include "engine/scene/Component.h"
#include "game/economy/inventory/InventorySlot.h"

#include <functional>

namespace Zolvan {

class UiButton;
class UiImage;
class UiText;
struct ItemCatalog;

/// One slot's button in the backpack panel.
class InventorySlotView final : public Component {
public:
    Ref<UiButton> button;
    Ref<UiImage> icon;
    Ref<UiText> quantity;
    Ref<UiImage> background;

    void Bind(int slotIndex, std::function<void(int)> onSelect);
    void Show(InventorySlot slot, const ItemCatalog& catalog, bool selected);
    void Select();

private:
    // Handed back to the callback; it matters only after Bind.
    int index = 0;
    std::function<void(int)> select;
};

} // namespace Zolvan
