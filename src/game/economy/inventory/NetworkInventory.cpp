/*
 * Holds a player's item slots on the server and replicates them to the owner.
 * InitializePersistentItems checks and keeps the saved items, and OnServerStarted turns them into
 * slots, so it has to be called before the start. A use runs from RequestUse on the owner to
 * HandleUse on the server, and both sides ask UsableItem. A quest item also has a binding of slot
 * and order, which the quest methods change together with the slot.
 */
#include "game/economy/inventory/NetworkInventory.h"

#include "game/conflict/health/NetworkHealth.h"
#include "game/economy/inventory/Stacking.h"

#include <algorithm>

namespace Zolvan {

void NetworkInventory::OnCreated()
{
    catalog->ValidateCatalog();
}

void NetworkInventory::OnServerStarted()
{
    // The list has all 12 slots from the start, empty ones included. The indexes and narrowing
    // casts stay in range because InitializePersistentItems refuses other values.
    std::vector<InventorySlot> stored(Capacity);
    for (const StoredItem& item : initialItems)
        stored[item.slot] = {static_cast<uint16_t>(item.itemId),
                             static_cast<uint16_t>(item.quantity)};
    slots.Set(std::move(stored));
    quest.reset();
    acceptedUses = 0;
    rejectedUses = 0;
}

void NetworkInventory::OnServerStopped()
{
    quest.reset();
}

void NetworkInventory::OnSlotsChanged()
{
    Changed.Raise();
}

InventorySlot NetworkInventory::GetSlot(int index) const
{
    return index >= 0 && index < SlotCount() ? slots[index] : InventorySlot{};
}

bool NetworkInventory::Contains(int itemId) const
{
    return std::ranges::any_of(
        slots, [&](InventorySlot slot) { return !slot.IsEmpty() && slot.ItemId == itemId; });
}

bool NetworkInventory::HasFreeSlot() const
{
    return std::ranges::any_of(slots, &InventorySlot::IsEmpty);
}

bool NetworkInventory::CanUseLocally(int index) const
{
    return IsOwner() && UsableItem(index);
}

void NetworkInventory::RequestUse(int index)
{
    if (CanUseLocally(index))
        uses.Send(UseServerRpc, index);
}

void NetworkInventory::HandleUse(int32_t index)
{
    const ItemDefinition* item = uses.TryTake() ? UsableItem(index) : nullptr;
    // Healing goes first and the item is taken only if it succeeds, so a refused heal costs the
    // player nothing. A request that the pace turns down counts as rejected too.
    if (!item || !health->HealOnServer(item->healing)) {
        ++rejectedUses;
        return;
    }
    ++acceptedUses;
    slots.SetAt(index, Stacking::TakeOne(slots[index]));
}

const ItemDefinition* NetworkInventory::UsableItem(int index) const
{
    const InventorySlot slot = GetSlot(index);
    // At full health nothing is usable, so no item is spent for no effect.
    if (slot.IsEmpty() || !health->IsAlive() || health->CurrentHealth() >= health->MaximumHealth())
        return nullptr;
    const ItemDefinition* item = catalog->TryGet(slot.ItemId);
    return item && item->type == ItemType::Medical ? item : nullptr;
}

bool NetworkInventory::TryAddOnServer(int itemId, int quantity)
{
    const ItemDefinition* item = catalog->TryGet(itemId);
    if (!IsServer() || !item || item->type == ItemType::Quest)
        return false;

    // Stacking works on a copy, so a refusal leaves the replicated slots alone and a success
    // replaces them in a single Set.
    std::vector<InventorySlot> next = slots.Value();
    if (!Stacking::Add(next, *item, quantity))
        return false;
    slots.Set(std::move(next));
    return true;
}

bool NetworkInventory::TryAddQuestOnServer(int itemId, uint64_t orderId)
{
    const ItemDefinition* item = catalog->TryGet(itemId);
    // Order 0 is refused, and so is a second quest item while one is still bound.
    if (!IsServer() || orderId == 0 || quest || !item || item->type != ItemType::Quest)
        return false;
    const auto empty = std::ranges::find_if(slots, &InventorySlot::IsEmpty);
    if (empty == slots.end())
        return false;

    quest = {static_cast<int>(empty - slots.begin()), orderId};
    slots.SetAt(quest->slot, {item->id, 1});
    return true;
}

bool NetworkInventory::HasQuestOnServer(int itemId, uint64_t orderId) const
{
    return HasQuestItemsOnServer() && quest->order == orderId &&
           GetSlot(quest->slot).ItemId == itemId;
}

bool NetworkInventory::RemoveQuestOnServer(int itemId, uint64_t orderId)
{
    if (!HasQuestOnServer(itemId, orderId))
        return false;
    // The exchange clears the binding and yields its slot in one step, so no binding is left
    // pointing at an emptied slot.
    slots.SetAt(std::exchange(quest, std::nullopt)->slot, {});
    return true;
}

bool NetworkInventory::InitializePersistentItems(const std::vector<StoredItem>& items)
{
    const auto fits = [this](const StoredItem& stored) {
        const ItemDefinition* item = catalog->TryGet(stored.itemId);
        return item && item->type != ItemType::Quest && stored.slot >= 0 &&
               stored.slot < Capacity && stored.quantity > 0 &&
               stored.quantity <= item->maximumStack;
    };
    // One bad entry refuses the whole list and keeps the items that were set before.
    if (!std::ranges::all_of(items, fits))
        return false;
    initialItems = items;
    return true;
}

std::vector<StoredItem> NetworkInventory::PersistentItems() const
{
    std::vector<StoredItem> stored;
    for (int index = 0; index < SlotCount(); ++index) {
        const InventorySlot slot = slots[index];
        const ItemDefinition* item = slot.IsEmpty() ? nullptr : catalog->TryGet(slot.ItemId);
        // Quest items are left out because a stored item has no field for the order that they are
        // bound to.
        if (item && item->type != ItemType::Quest)
            stored.push_back({index, slot.ItemId, slot.Quantity});
    }
    return stored;
}

} // namespace Zolvan
