#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/characters/vehicles/VehicleSeatState.h"
#include "game/session/interaction/IInteractable.h"
#include "game/session/interaction/IPlayerContextInteractable.h"
#include "game/shared/Cooldown.h"
#include "game/shared/LateStage.h"
#include <optional>
#include <string>
#include <vector>

namespace Zolvan {

class NetworkPlayer;
class NetworkVehicle;

/// A vehicle's one seat. The server decides who gets in and where a driver is put down; every peer
/// seats that player and shows a figure in the player's clothes.
class VehicleSeat final : public NetworkComponent,
                          public IInteractable,
                          public IPlayerContextInteractable {
public:
    std::string vehicleName = "Zolvan Sedan";
    std::string enterAction = "Сесть за руль";
    std::string exitAction = "Выйти из автомобиля";
    /// Where the driver's object is held.
    Ref<SceneObject> driverSeat;
    Ref<SceneObject> interactionPoint;
    Ref<SceneObject> cameraTarget;
    /// Tried in order.
    std::vector<Ref<SceneObject>> exitPoints;
    /// Shown while someone drives. Its first child is a humanoid rig.
    Ref<SceneObject> occupiedVisual;
    float enterDistance = 2.5f;
    float maximumEnterKph = 2;
    float maximumExitKph = 3;

    const Ref<NetworkVehicle>& Vehicle() const { return vehicle; }
    /// The seated player's object.
    Ref<NetworkObject> Driver() const { return state->Driver; }
    /// The driver, when it is this client's player.
    Ref<NetworkPlayer> LocalDriver() const;
    /// There is a driver, conscious and with sound limbs.
    bool DriverIsFit() const;
    /// Server: the connection is live and its player is the driver.
    bool IsDrivenBy(const ConnectionPtr& connection) const;

    /// At the driver's door.
    Vec3 InteractionPosition() const override { return interactionPoint->Position(); }
    /// There, or where a driver would get out instead when there is too little room at the door.
    Vec3 InteractionPositionFrom(Vec3 origin) const override;
    std::string ActionText() const override { return Driver() ? exitAction : enterAction; }
    bool IsAvailable() const override { return IsSpawned(); }
    bool IsAvailableFor(const PlayerInteractor& player) const override;
    std::string ActionTextFor(const PlayerInteractor& player) const override;
    /// Seats the player, or lets the driver out.
    bool TryInteractOnServer(PlayerInteractor& player) override;

    /// Does nothing unless this client drives.
    void RequestExit();
    bool TryExitOnServer(const ConnectionPtr& sender);
    /// From the server, into the driver's status box.
    void TellDriver(const std::string& text);
    /// Where the driver would be put down now.
    std::optional<Vec3> TryExitPosition() const;

    /// Frees the seat of a driver who has gone, or can drive no longer.
    void ServerTick();

    int AcceptedEntries() const { return acceptedEntries; }
    int RejectedEntries() const { return rejectedEntries; }
    int RejectedExits() const { return rejectedExits; }

private:
    friend struct TestAccess;

    struct WayOut {
        size_t exit = 0; ///< In `exitPoints`.
        Vec3 footing;
    };

    void OnCreated() override;
    void OnClientStarted() override { ApplyState(); }
    void OnClientStopped() override { Unbind(); }
    void OnNetworkStopped() override { Unbind(); }
    void OnDestroyed() override { Unbind(); }
    void OnLate() override;
    int LateOrder() const override { return LateStage::Placement; }

    bool MayEnter(const PlayerInteractor& player) const;
    /// People count as obstacles only on request.
    std::optional<WayOut> FindWayOut(bool amongPeople) const;
    std::optional<Vec3> FootingAt(Vec3 point, float lowest, bool maySwim) const;
    bool HasRoomAt(Vec3 footing, float radius, bool amongPeople) const;
    void SetState(VehicleSeatState next);
    void Changed();
    void ApplyState();
    void PutDown(SceneObject& player) const;
    void DressFigure(const NetworkObject& driver) const;
    void Unbind();
    void HandleExit(const ConnectionPtr& sender);
    void ShowNotice(std::string text);

    Replicated<VehicleSeatState> state{*this, &VehicleSeat::Changed};
    OpenServerCall<> ExitServerRpc{*this, &VehicleSeat::HandleExit};
    TargetCall<std::string> NoticeTargetRpc{*this, &VehicleSeat::ShowNotice};

    Ref<NetworkVehicle> vehicle;
    Ref<NetworkObject> displayedDriver;
    /// Server: the state names a driver, though that object may be gone by now.
    bool taken = false;
    Cooldown exits;
    Cooldown ejections;
    int acceptedEntries = 0;
    int rejectedEntries = 0;
    int rejectedExits = 0;
};

} // namespace Zolvan
