/*
 * Exposes a networked stand to the interaction code, with a general answer and one that depends on
 * the player asking.
 */
#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/session/interaction/IInteractable.h"
#include "game/session/interaction/IPlayerContextInteractable.h"

namespace Zolvan {

/// Sells the burgundy jacket, and lets its owners change jackets for free.
class ClothingStand final : public NetworkComponent,
                            public IInteractable,
                            public IPlayerContextInteractable {
public:
    // Lifted 1.1 above the origin: a stand at height 2 is used at 3.1.
    Vec3 InteractionPosition() const override { return Position() + Vec3::Up * 1.1f; }
    std::string ActionText() const override;
    // A disabled stand refuses players even while it is spawned.
    bool IsAvailable() const override { return IsSpawned() && ActiveAndEnabled(); }
    bool TryInteractOnServer(PlayerInteractor& player) override;

    bool IsAvailableFor(const PlayerInteractor& player) const override;
    std::string ActionTextFor(const PlayerInteractor& player) const override;
};

} // namespace Zolvan
