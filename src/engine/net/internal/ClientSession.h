#pragma once

#include "engine/net/NetworkManager.h"
#include "engine/net/internal/PoseSample.h"
#include "engine/net/internal/Protocol.h"
#include "engine/net/internal/UdpHost.h"

namespace Zolvan {

/// A client from its start to its stop.
class ClientSession {
public:
    /// Null when the address is unusable or there is no socket to be had.
    static std::unique_ptr<ClientSession> Connect(NetworkManager& network,
                                                  const std::string& address, uint16_t port);

    ClientSession(NetworkManager& network, std::unique_ptr<UdpHost> host, uint32_t token);

    /// Given to the server on connecting, so that a host can tell its own client.
    uint32_t Token() const { return token; }
    int ConnectionId() const { return connectionId; }
    double RoundTripSeconds() const { return roundTrip; }
    /// What the manager's clock offset should be; nothing before the server has told its time.
    std::optional<double> ServerClockOffset() const { return serverClockOffset; }

    void Poll();
    /// Stops every object, and destroys those that this client made.
    void Close();
    /// Stops the client side of an object and takes it out of the table.
    void Withdraw(NetworkObject& object);

    void QueueBroadcast(uint8_t id, ByteSpan message);
    void QueueCall(const NetworkObject& object, const RemoteCall& call, ByteSpan arguments);
    void QueuePose(const NetworkObject& object, const PoseSample& sample, Channel channel);
    void SendQueued();

private:
    void HandleArrival(const UdpHost::Arrival& arrival);
    void Handle(Message kind, WireReader& message);
    void OnWelcome(WireReader& message);
    void OnPong(WireReader& message);
    void OnSpawn(WireReader& message);
    void OnOwner(WireReader& message);
    void OnPose(WireReader& message);
    void OnMotion(WireReader& message);
    void TakePose(int objectId, const PoseSample& sample);
    void RunCall(WireReader& message);
    /// Steps over the value when the object is not known.
    void ReadValue(const Ref<NetworkObject>& object, WireReader& message);
    Ref<NetworkObject> Materialise(const std::string& templateName, uint64_t sceneKey,
                                   const Pose& pose);
    void Despawn(NetworkObject& object);
    /// Starts the objects and raises the changes that have been read so far.
    void Settle();
    void PollScenes();
    void Ping();

    NetworkManager& network;
    NetworkClient& client;
    UdpTransport& transport;
    std::unique_ptr<UdpHost> host;
    uint32_t token;
    int connectionId = NoConnectionId;
    Outbox outbox;
    std::vector<std::string> loadingScenes;
    std::vector<std::string> loadedScenes;

    std::vector<Ref<NetworkObject>> starting;
    struct Change {
        Ref<NetworkObject> object;
        uint32_t index;
    };
    std::vector<Change> changes;

    int pings = 0;
    double nextPingAt = 0;
    double roundTrip = 0;
    /// The quickest recent round trip. Slower ones are lopsided, and tell the time badly.
    std::optional<double> bestRoundTrip;
    std::optional<double> serverClockOffset;
};

} // namespace Zolvan
