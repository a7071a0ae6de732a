#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/session/interaction/IInteractable.h"
#include "game/shared/Cooldown.h"
#include "game/shared/Layers.h"

namespace Zolvan {

class Camera;
class InteractionView;
class NetworkHealth;
class NetworkPlayer;

/// On the owner's client, picks the usable object in front of the player and asks to use it. The
/// request names only the object: the server repeats every test.
class PlayerInteractor final : public NetworkComponent {
public:
    Ref<Camera> localCamera;
    Ref<InteractionView> view;
    Ref<NetworkHealth> health;
    uint32_t interactableMask = Layers::Mask(Layers::Interactable, Layers::Vehicle);
    uint32_t obstructionMask = Layers::Mask(Layers::Environment);
    float interactionDistance = 2.5f;
    float scanInterval = 0.1f;
    /// Seconds between requests, on the client and on the server.
    float requestInterval = 0.3f;

    /// Spawned, conscious, free and on foot.
    bool CanAct() const;
    /// Chest height, where every reach test starts.
    Vec3 InteractionOrigin() const { return Position() + Vec3::Up * 1.2f; }
    const Ref<IInteractable>& Current() const { return current; }
    const Ref<InteractionView>& View() const { return view; }

    /// What the button and the E key do.
    void RequestInteraction();
    /// For a usable object that wants to repeat the reach test.
    bool CanReachOnServer(const IInteractable& target) const;

    int ServerAcceptedRequests() const { return acceptedRequests; }
    int ServerRejectedRequests() const { return rejectedRequests; }

private:
    friend struct TestAccess;

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;
    void OnServerStarted() override;

    bool IsAvailable(const IInteractable& target) const;
    bool Reaches(const IInteractable& target) const;
    Ref<IInteractable> PickAimedAt() const;
    Ref<IInteractable> PickNearest(bool seatsOnly) const;
    void Scan();
    void SetCurrent(Ref<IInteractable> target);
    void RefreshCaption();
    void HandleRequest(NetworkRef target);
    bool TryUse(NetworkObject* target);

    ServerCall<NetworkRef> RequestServerRpc{*this, &PlayerInteractor::HandleRequest};
    Ref<NetworkPlayer> networkPlayer;
    Ref<IInteractable> current;
    Cooldown scans;
    Cooldown localRequests;
    Cooldown serverRequests;
    int acceptedRequests = 0;
    int rejectedRequests = 0;
};

} // namespace Zolvan
