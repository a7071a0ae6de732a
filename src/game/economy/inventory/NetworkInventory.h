#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/economy/inventory/InventorySlot.h"
#include "game/economy/inventory/ItemCatalog.h"
#include "game/session/persistence/StoredItem.h"
#include "game/shared/RequestPace.h"

#include <memory>
#include <optional>
#include <vector>

namespace Zolvan {

class NetworkHealth;

/// A player's backpack. Only the server changes it and only its owner sees it. Every operation
/// "on server" returns false, and changes nothing, when it is refused.
class NetworkInventory final : public NetworkComponent {
public:
    static constexpr int Capacity = 12;

    std::shared_ptr<const ItemCatalog> catalog;
    Ref<NetworkHealth> health;
    static constexpr float useInterval = 0.35f;
    RequestPace uses{useInterval};

    /// On the server and on the owner.
    Event<> Changed;

    /// 0 before the start, and on peers that may not see the backpack.
    int SlotCount() const { return slots.Count(); }
    /// Empty for an index outside the backpack.
    InventorySlot GetSlot(int index) const;
    bool Contains(int itemId) const;
    bool HasFreeSlot() const;

    bool CanUseLocally(int index) const;
    void RequestUse(int index);
    int AcceptedUses() const { return acceptedUses; }
    int RejectedUses() const { return rejectedUses; }

    /// For any item but a quest item.
    bool TryAddOnServer(int itemId, int quantity);

    /// A quest item is bound to its order. The backpack holds one at most, and never saves it.
    bool TryAddQuestOnServer(int itemId, uint64_t orderId);
    bool HasQuestOnServer(int itemId, uint64_t orderId) const;
    bool RemoveQuestOnServer(int itemId, uint64_t orderId);
    bool HasQuestItemsOnServer() const { return IsServer() && quest.has_value(); }

    /// Keeps the saved items for the coming start. False when one of them could not be held.
    [[nodiscard]] bool InitializePersistentItems(const std::vector<StoredItem>& items);
    /// The slots that are saved with the character.
    std::vector<StoredItem> PersistentItems() const;

private:
    friend struct TestAccess;

    struct QuestBinding {
        int slot;
        uint64_t order;
    };

    void OnCreated() override;
    void OnServerStarted() override;
    void OnServerStopped() override;

    void OnSlotsChanged();
    void HandleUse(int32_t index);
    /// The medical item in that slot if the player needs it; else null.
    const ItemDefinition* UsableItem(int index) const;

    ReplicatedList<InventorySlot> slots{*this, &NetworkInventory::OnSlotsChanged, Readers::Owner};
    ServerCall<int32_t> UseServerRpc{*this, &NetworkInventory::HandleUse};

    std::vector<StoredItem> initialItems;
    std::optional<QuestBinding> quest;
    int acceptedUses = 0;
    int rejectedUses = 0;
};

} // namespace Zolvan
