#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/economy/inventory/InventorySlot.h"
#include "game/session/interaction/IInteractable.h"

#include <memory>

namespace Zolvan {

struct ItemCatalog;

/// One stack of an item lying in the world. It is taken whole or not at all.
class NetworkPickup final : public NetworkComponent, public IInteractable {
public:
    std::shared_ptr<const ItemCatalog> catalog;
    uint16_t itemId = 1;
    int initialQuantity = 1;

    int Quantity() const { return contents->Quantity; }

    Vec3 InteractionPosition() const override { return Position() + Vec3::Up * 0.7f; }
    std::string ActionText() const override;
    bool IsAvailable() const override;
    bool TryInteractOnServer(PlayerInteractor& player) override;

private:
    void OnCreated() override;
    void OnServerStarted() override;
    void OnContentsChanged() { StateChanged.Raise(); }

    Replicated<InventorySlot> contents{*this, &NetworkPickup::OnContentsChanged};
};

} // namespace Zolvan
