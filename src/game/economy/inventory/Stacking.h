#pragma once

#include "game/economy/inventory/InventorySlot.h"
#include "game/economy/inventory/ItemDefinition.h"

#include <span>

namespace Zolvan::Stacking {

/// Tops up the item's stacks, then fills empty slots, both from the front. All or nothing.
[[nodiscard]] bool Add(std::span<InventorySlot> slots, const ItemDefinition& item, int quantity);

/// The slot with one item fewer.
InventorySlot TakeOne(InventorySlot slot);

} // namespace Zolvan::Stacking
