/*
 * Fills a replicated stack from the configured item when the server starts, then moves it whole
 * into the backpack of the player who uses it and despawns.
 */
#include "game/session/interaction/NetworkPickup.h"

#include "game/economy/inventory/ItemCatalog.h"
#include "game/economy/inventory/NetworkInventory.h"
#include "game/session/interaction/PlayerInteractor.h"

#include <stdexcept>

namespace Zolvan {

std::string NetworkPickup::ActionText() const
{
    const ItemDefinition* item = catalog->TryGet(contents->ItemId);
    // An item unknown to the catalog gives an empty caption, which hides the button.
    return item ? "Подобрать: " + item->displayName : "";
}

bool NetworkPickup::IsAvailable() const
{
    return IsSpawned() && ActiveAndEnabled() && !contents->IsEmpty();
}

bool NetworkPickup::TryInteractOnServer(PlayerInteractor& player)
{
    if (!IsServer() || !player.CanReachOnServer(*this))
        return false;
    const Ref<NetworkInventory> backpack = player.Get<NetworkInventory>();
    // Adding comes before clearing: if the backpack refuses, the stack stays in the world
    // untouched.
    if (!backpack || !backpack->TryAddOnServer(contents->ItemId, Quantity()))
        return false;

    contents.Set({});
    NetObject()->Despawn();
    return true;
}

void NetworkPickup::OnCreated()
{
    catalog->ValidateCatalog();
}

void NetworkPickup::OnServerStarted()
{
    const ItemDefinition* item = catalog->TryGet(itemId);
    // The range test keeps the cast below from truncating: 65535 passes, 65536 throws.
    if (!item || item->type == ItemType::Quest || initialQuantity < 1 ||
        !std::in_range<uint16_t>(initialQuantity))
        throw std::logic_error("NetworkPickup: некорректный предмет.");
    contents.Set({itemId, static_cast<uint16_t>(initialQuantity)});
}

} // namespace Zolvan
