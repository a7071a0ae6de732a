/*
 * Spreads items over slots. Add first sums the room in all slots and refuses before it writes
 * anything, which makes it all or nothing.
 */
#include "game/economy/inventory/Stacking.h"

#include <algorithm>

namespace Zolvan::Stacking {
namespace {

int Room(InventorySlot slot, const ItemDefinition& item)
{
    if (slot.IsEmpty())
        return item.maximumStack;
    return slot.ItemId == item.id ? std::max(0, item.maximumStack - slot.Quantity) : 0;
}

} // namespace

bool Add(std::span<InventorySlot> slots, const ItemDefinition& item, int quantity)
{
    int room = 0;
    for (const InventorySlot slot : slots)
        room += Room(slot, item);
    if (quantity <= 0 || quantity > room)
        return false;

    for (const bool intoEmpty : {false, true}) {
        for (InventorySlot& slot : slots) {
            // With a maximum of 5, adding 4 to a stack of 3 puts 2 there in the first pass, and
            // the other 2 go into an empty slot in the second.
            const int taken = std::min(quantity, Room(slot, item));
            if (slot.IsEmpty() != intoEmpty || taken == 0)
                continue;
            slot = {item.id, static_cast<uint16_t>(taken + (intoEmpty ? 0 : slot.Quantity))};
            quantity -= taken;
        }
    }
    return true;
}

InventorySlot TakeOne(InventorySlot slot)
{
    if (slot.Quantity <= 1)
        return {};
    --slot.Quantity;
    return slot;
}

} // namespace Zolvan::Stacking
