#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/economy/courier/CourierPointKind.h"
#include "game/session/interaction/IInteractable.h"
#include "game/session/interaction/IPlayerContextInteractable.h"

#include <string>

namespace Zolvan {

/// The dispatcher, the parcel pickup or a delivery point of a courier route.
class CourierPoint final : public NetworkComponent,
                           public IInteractable,
                           public IPlayerContextInteractable {
public:
    CourierPointKind kind = CourierPointKind::Terminal;
    uint16_t pointId = 0; ///< Of a delivery point: unique in its route, and never 0.
    std::string displayName;

    Vec3 InteractionPosition() const override;
    std::string ActionText() const override;
    bool IsAvailable() const override { return IsSpawned() && ActiveAndEnabled(); }
    bool TryInteractOnServer(PlayerInteractor& player) override;

    bool IsAvailableFor(const PlayerInteractor& player) const override;
    std::string ActionTextFor(const PlayerInteractor& player) const override;
};

} // namespace Zolvan
