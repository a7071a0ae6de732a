#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/session/interaction/IInteractable.h"
#include "game/shared/Cooldown.h"

namespace Zolvan {

/// A door that anyone may open or close. The server owns the flag; every peer swings the leaf.
class NetworkDoor final : public NetworkComponent, public IInteractable {
public:
    Ref<SceneObject> hinge;
    Ref<SceneObject> interactionPoint;
    float openAngle = 90; ///< Degrees about the hinge's up axis.
    float degreesPerSecond = 180;
    float cooldown = 0.3f; ///< Seconds between toggles, whoever asks.

    bool IsOpen() const { return isOpen.Value(); }

    Vec3 InteractionPosition() const override { return interactionPoint->Position(); }
    std::string ActionText() const override { return IsOpen() ? "Закрыть" : "Открыть"; }
    bool IsAvailable() const override { return IsSpawned() && ActiveAndEnabled(); }
    bool TryInteractOnServer(PlayerInteractor& player) override;

private:
    void OnCreated() override;
    void OnFrame() override;
    void OnServerStarted() override;
    void OnClientStarted() override;
    void OnNetworkStopped() override;

    void OnOpenChanged() { StateChanged.Raise(); }
    Quat TargetRotation() const;
    void Snap();

    Replicated<bool> isOpen{*this, &NetworkDoor::OnOpenChanged};
    Quat closedRotation;
    Cooldown toggles;
};

} // namespace Zolvan
