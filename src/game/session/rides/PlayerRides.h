#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/session/player/SuspendedComponents.h"
#include "game/session/rides/BusRideState.h"
#include "game/session/rides/MetroRideState.h"
#include "game/shared/Cooldown.h"

#include <optional>

namespace Zolvan {

class NetworkPlayer;

/// A player as a passenger. The server decides who sits where and when a rider gets off; every peer
/// then places the rider from the shared clock, so a ride sends no positions.
class PlayerRides final : public NetworkComponent {
public:
    static constexpr float DoorReach = 2.6f; ///< From a passenger's chest.
    static constexpr float PortalReach = 3;  ///< From the feet, to get into a metro station or out.

    ServerCall<int> BoardBusServerRpc{*this, &PlayerRides::HandleBoardBus};
    ServerCall<> ExitBusServerRpc{*this, &PlayerRides::HandleExitBus};
    ServerCall<int, bool> MetroPortalServerRpc{*this, &PlayerRides::HandleMetroPortal};
    ServerCall<int> BoardMetroServerRpc{*this, &PlayerRides::HandleBoardMetro};
    ServerCall<> MetroExitServerRpc{*this, &PlayerRides::HandleExitMetro};

    /// Nothing keeps the player from a bus, a train or a station.
    bool CanBoard() const;

    const BusRideState& Bus() const { return busRide.Value(); }
    bool TryBoardBus(int bus);
    bool TryLeaveBus();
    void TickBus();
    void FollowBus();

    const MetroRideState& Metro() const { return metroRide.Value(); }
    bool TryBoardMetro(int train);
    bool TryLeaveMetro();
    void TickMetro();
    void FollowMetro();
    /// Sends the owner between a station's street entrance and its platform.
    bool TryMetroPortal(int station, bool enter);

private:
    enum class Ride : uint8_t { None, Bus, Metro };

    void OnCreated() override;
    void OnClientStarted() override { ApplyRide(); }

    bool MayRide() const { return HasActiveOwner() && CanBoard(); }
    bool WithinReach(Vec3 door) const;
    bool MustGetOff(bool asked) const;
    void ApplyRide();
    void TakeSeat();
    void LeaveSeat(Vec3 exit, Quat rotation);

    void HandleBoardBus(int bus);
    void HandleExitBus();
    void HandleBoardMetro(int train);
    void HandleExitMetro();
    void HandleMetroPortal(int station, bool enter);
    void ShowNotice(std::string text);
    void Transfer(Vec3 point);

    Replicated<BusRideState> busRide{*this, &PlayerRides::ApplyRide};
    Replicated<MetroRideState> metroRide{*this, &PlayerRides::ApplyRide};
    TargetCall<std::string> BusNoticeTargetRpc{*this, &PlayerRides::ShowNotice};
    TargetCall<Vec3> MetroTransferTargetRpc{*this, &PlayerRides::Transfer};

    Ref<NetworkPlayer> player;
    /// The ride that this peer has seated the player for.
    Ride applied = Ride::None;
    SuspendedComponents colliders;
    Cooldown busRequests;
    Cooldown metroRequests;
};

} // namespace Zolvan
