#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/session/chat/CityChatLine.h"

#include <string>
#include <vector>

namespace Zolvan {

class AudioListener;
class Camera;
class CityBusVisual;
class CityTopDownView;
class MobileJoystick;
class NetworkHealth;
class PlayerChat;
class PlayerControls;
class PlayerInteractor;
class PlayerMotor;
class PlayerRides;
class ThirdPersonCamera;
class TouchLookArea;
class VehicleSeat;
class Walker;

/// The root of a player's object, on every peer. On the owner's client it runs the camera, the
/// interface and the input; everywhere else the object is an avatar. It is the face of three parts
/// that it adds beside itself: `PlayerControls`, `PlayerRides` and `PlayerChat`.
class NetworkPlayer final : public NetworkComponent {
public:
    // Without any of these eight the object stays an avatar.
    Ref<PlayerMotor> motor;
    Ref<Walker> characterController;
    Ref<ThirdPersonCamera> cameraController;
    Ref<Camera> localCamera;
    Ref<AudioListener> localAudioListener;
    Ref<SceneObject> localUI;
    Ref<MobileJoystick> joystick;
    Ref<TouchLookArea> lookArea;

    Ref<PlayerInteractor> interactor;
    Ref<NetworkHealth> health;
    /// When set, it stands in for the walking and driving cameras.
    Ref<CityTopDownView> topDownView;

    /// The player is about to be carried off, by a transfer or on a ride.
    Event<> Departing;
    /// On the owner's client: the player has taken a driver's seat, or left it.
    Event<bool> DrivingChanged;

    /// The player of this process's client; empty when it has none.
    static Ref<NetworkPlayer> Local();

    /// The gate that every action of the owner passes. False on every other peer.
    bool CanUseActions() const;
    /// In a vehicle, on a bus or on the metro.
    bool InTransport() const;
    /// A panel of the owner's interface holds the input.
    bool ModalOpen() const;
    bool DebugViewing() const;
    bool TopDownEnabled() const;
    const Ref<Camera>& OwnerCamera() const { return localCamera; }
    /// The seat of the vehicle driven.
    const Ref<Zolvan::VehicleSeat>& VehicleSeat() const;

    // Each state is set by the subsystem that owns it.
    void SetInventoryOpen(bool open);
    void SetDebugViewing(bool viewing);
    void SetRoleDetained(bool detained);
    void SetStreamingBlocked(bool blocked);
    /// On every peer. Taking a seat is ignored during a bus or metro ride.
    void SetVehicleSeat(const Ref<Zolvan::VehicleSeat>& seat);

    // Rides. Buses and trains are numbered from 1.

    bool InBus() const { return BusNumber() > 0; }
    int BusNumber() const;
    int BusSeatIndex() const;
    bool BusExitRequested() const;
    Ref<CityBusVisual> PassengerBus() const;
    static int BusOccupants(int bus);
    bool InMetroRide() const { return MetroTrain() > 0; }
    int MetroTrain() const;
    int MetroSeat() const;
    bool MetroExitRequested() const;

    /// The owner's requests; elsewhere they do nothing.
    void RequestBus(int bus);
    void RequestBusExit();
    void RequestMetro(int train);
    void RequestMetroExit();
    void RequestMetroPortal(int station, bool enter);

    bool TryBoardBusOnServer(int bus);
    bool TryLeaveBusOnServer();
    bool TryBoardMetroOnServer(int train);
    bool TryLeaveMetroOnServer();
    bool TryMetroPortalOnServer(int station, bool enter);

    /// Each frame: the ticks put off a rider who has to leave, the others keep a rider on the seat.
    void ServerBusTick();
    void FollowBus();
    void ServerMetroTick();
    void FollowMetro();

    // Chat, on the owner's client.

    /// Runs a local command or sends a line. When it returns false, `ChatStatus` says why.
    bool TrySendChat(std::string_view input);
    void SendChat(std::string_view input) { TrySendChat(input); }
    /// Gives up on a line that the server has not confirmed in time.
    void PollChatTimeout();
    /// Adds a system line to the local history.
    void ChatNotice(std::string text);
    /// Oldest first.
    const std::vector<CityChatLine>& ChatLines() const;
    const std::string& ChatStatus() const;
    bool ChatBusy() const;
    /// Grows with each change of the history.
    int ChatRevision() const;
    /// Grows with each input that was accepted, and can leave the input field.
    int ChatAcceptedRevision() const;

private:
    friend struct TestAccess;

    void OnCreated() override;

    Ref<PlayerControls> controls;
    Ref<PlayerRides> rides;
    Ref<PlayerChat> chat;
};

} // namespace Zolvan
