#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/session/player/SuspendedComponents.h"

namespace Zolvan {

class CapsuleCollider;
class NetworkPlayer;
class VehicleSeat;

/// Decides which of a player's local parts run: none on an avatar, and on the owner's client those
/// that the player's state allows. `NetworkPlayer` holds the parts and documents the states.
class PlayerControls final : public NetworkComponent {
public:
    /// The owner is on foot, conscious, at liberty, and not held by a panel or the streamer.
    bool MayAct() const { return MayWalk() && !roleDetained; }
    bool ModalOpen() const { return inventoryOpen; }
    bool DebugViewing() const { return debugViewing; }
    const Ref<VehicleSeat>& Seat() const { return seat; }

    void SetInventoryOpen(bool open);
    void SetDebugViewing(bool viewing);
    void SetRoleDetained(bool detained);
    void SetStreamingBlocked(bool blocked);
    void SetSeat(const Ref<VehicleSeat>& next);

    /// Call it when the player has got on or off any transport.
    void OnTransportChanged();

private:
    void OnCreated() override;
    void OnDestroyed() override;
    void OnServerStarted() override;
    void OnServerStopped() override;
    void OnClientStarted() override { SetLocalState(IsOwner()); }
    void OnOwnershipChanged() override { SetLocalState(IsOwner()); }
    void OnClientStopped() override { SetLocalState(false); }

    bool IsConfigured() const;
    bool MayWalk() const;
    void SetLocalState(bool active);
    void SwitchCamera();
    void SwitchToSeat();
    void RefreshFigure();
    void RefreshBodies();
    void RefreshLookArea();
    void RefreshActions();

    Ref<NetworkPlayer> player;
    Ref<VehicleSeat> seat;
    SuspendedComponents collidersWhileSeated;
    Ref<SceneObject> cameraParent;
    /// What the server's vehicles hit where the walking body is off.
    Ref<CapsuleCollider> serverVehicleCollision;
    bool localOwnerActive = false;
    bool inventoryOpen = false;
    bool streamingBlocked = false;
    bool roleDetained = false;
    bool debugViewing = false;
    bool seated = false; ///< Outlasts `seat` when the vehicle is destroyed under its driver.
};

} // namespace Zolvan
