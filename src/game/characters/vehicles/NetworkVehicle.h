#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/characters/vehicles/DriverInputGate.h"
#include "game/characters/vehicles/VehicleDents.h"
#include "game/characters/vehicles/VehicleMotion.h"
#include "game/shared/Cooldown.h"
#include <optional>
#include <string>

namespace Zolvan {

class NetworkPlayer;
class VehicleDeformation;
class VehiclePhysics;
class VehicleSeat;
class VehicleSpawnPoint;
struct Collision;

/// The root of anything drivable. Nobody owns a vehicle: the server simulates it, takes input from
/// whoever sits in its seat, and tells everyone how it moves and how it is dented.
class NetworkVehicle final : public NetworkComponent {
public:
    const Ref<VehiclePhysics>& Physics() const { return physics; }
    const Ref<VehicleSeat>& Seat() const { return seat; }

    const VehicleDents& Dents() const { return dents.Value(); }
    const VehicleMotion& Motion() const { return motion.Value(); }
    bool PrivateCar() const { return privateCar.Value(); }
    Ref<NetworkObject> RegisteredOwner() const { return registeredOwner.Value(); }
    /// A personal car allows only its owner.
    bool AllowsDriver(const Ref<NetworkObject>& driver) const;

    // Where a reset returns it to. Known on the server only.
    Vec3 SpawnPosition() const { return spawnPose.position; }
    Quat SpawnRotation() const { return spawnPose.rotation; }
    /// Empty for a vehicle that cannot be reset.
    const std::string& SpawnId() const { return spawnId; }
    void InitializeSpawn(const VehicleSpawnPoint& marker);
    void InitializePrivateCar(const Ref<NetworkObject>& owner);
    /// Server: puts it back there, unless it is a personal car or somebody uses it or stands by it.
    void ReturnIfLeft();
    /// Empty, and too deep under water for anyone to get in.
    bool LostInWater() const;

    /// Asks the server to return the vehicle to its spawn place. It tells a driver why it refuses.
    void RequestDevelopmentReset();

    /// Server: takes an input from the connection of a driver who is fit to drive.
    bool AcceptInput(const ConnectionPtr& sender, VehicleInputState input, uint32_t sequence);
    VehicleInputState AcceptedInput() const { return gate.Latest(); }
    /// Server: stops the vehicle until the next input.
    void ClearInput();

    /// Server: dents the zone nearest a world point by up to 1. Only cars and hover cars dent.
    bool ApplyDentOnServer(Vec3 point, float severity);

    /// Server: clients jump to where the body has just been put.
    void AnnounceTeleport();

    int AcceptedInputs() const { return acceptedInputs; }
    int RejectedInputs() const { return rejectedInputs; }
    int SentInputs() const { return sentInputs; }
    int MotionUpdates() const { return motionUpdates; }
    /// Clients predict nothing, so there is never anything to correct.
    int CorrectionCount() const { return 0; }
    /// From pressing the throttle at rest to seeing the vehicle move, on the driver's client.
    float LastResponseMs() const { return lastResponseMs; }

private:
    friend struct TestAccess;

    void OnCreated() override;
    void OnServerStarted() override;
    void OnClientStarted() override;
    void OnNetworkTick() override;
    void OnNetworkStopped() override;

    void SendInput();
    void PublishMotion();
    void MeasureResponse();
    void ShowDents();
    void DentFrom(const Collision& collision);
    bool Dentable() const;
    void HandleReset(const ConnectionPtr& sender);
    bool MayReset(const NetworkPlayer& requester) const;
    /// Whoever asks for the reset is not in its way.
    bool SpawnPlaceFree(const Ref<NetworkPlayer>& requester) const;
    void ReturnToSpawn();

    Replicated<VehicleDents> dents{*this, &NetworkVehicle::ShowDents, {.interval = 0.15f}};
    Replicated<VehicleMotion> motion{*this, &NetworkVehicle::MeasureResponse, {.interval = 0.1f}};
    Replicated<bool> privateCar{*this};
    Replicated<NetworkRef> registeredOwner{*this};
    OpenServerCall<VehicleInputState, uint32_t> SubmitInputServerRpc{
        *this, &NetworkVehicle::AcceptInput, Channel::Unreliable};
    OpenServerCall<> ResetServerRpc{*this, &NetworkVehicle::HandleReset};

    Ref<VehiclePhysics> physics;
    Ref<VehicleSeat> seat;
    Ref<VehicleDeformation> deformation;
    Pose spawnPose;
    std::string spawnId;

    // On the server.
    DriverInputGate gate;
    Cooldown motionReports;
    Cooldown newDents;
    Cooldown resets;
    int acceptedInputs = 0;
    int rejectedInputs = 0;
    int motionUpdates = 0;

    // On the driver's client.
    std::optional<VehicleInputState> lastSent;
    uint32_t lastSendTick = 0;
    std::optional<double> responseStarted;
    float lastResponseMs = 0;
    int sentInputs = 0;
};

} // namespace Zolvan
