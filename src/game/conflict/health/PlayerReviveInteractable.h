/*
 * Makes a fallen body an interaction target whose availability follows its health.
 * `interactionPoint` sets where help is offered, apart from the component's own position.
 */
#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/session/interaction/IInteractable.h"

namespace Zolvan {

class NetworkHealth;

/// Lets any other player bring an unconscious one round.
class PlayerReviveInteractable final : public NetworkComponent, public IInteractable {
public:
    // The patient's health, not the helper's.
    Ref<NetworkHealth> health;
    Ref<SceneObject> interactionPoint;

    Vec3 InteractionPosition() const override { return interactionPoint->Position(); }
    std::string ActionText() const override { return "Оказать помощь"; }
    bool IsAvailable() const override;
    bool TryInteractOnServer(PlayerInteractor& player) override;

private:
    void OnCreated() override;
};

} // namespace Zolvan
