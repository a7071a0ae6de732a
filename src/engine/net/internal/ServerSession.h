#pragma once

#include "engine/net/NetworkManager.h"
#include "engine/net/ServerCalls.h"
#include "engine/net/internal/MotionBatch.h"
#include "engine/net/internal/Protocol.h"
#include "engine/net/internal/UdpHost.h"

#include <list>

namespace Zolvan {

/// A server from its start to its stop.
///
/// At each tick a client gets one reliable packet: new objects, then changed values, then whatever
/// else was queued, in order. That is why a frame's changes arrive together and ahead of its calls.
class ServerSession {
public:
    ServerSession(NetworkManager& network, std::unique_ptr<UdpHost> host);

    uint16_t Port() const { return host->Port(); }

    // Connections and scenes.
    void Poll();
    ConnectionPtr Accept(std::optional<int> slot, bool local);
    void Receive(const ConnectionPtr& sender, ByteSpan packet);
    void Authenticate(const ConnectionPtr& connection, bool passed);
    void LoadGlobalScene(std::string name);
    /// Drops every client and despawns every object.
    void Close();

    // Objects.
    void Spawn(NetworkObject& object, const ConnectionPtr& owner);
    /// Stops the object on every peer; what becomes of it here is up to the caller.
    void Withdraw(NetworkObject& object);
    void SetOwner(NetworkObject& object, const ConnectionPtr& owner);
    static std::vector<ServerCalls::Declared> CallsOf(const NetworkObject& object);

    // Sending.
    void QueueValues(NetworkObject& object);
    void QueueBroadcast(const ConnectionPtr& target, uint8_t id, ByteSpan message);
    /// A null target stands for every observer.
    void QueueCall(const ConnectionPtr& target, const NetworkObject& object, const RemoteCall& call,
                   ByteSpan arguments);
    /// A reliable sample goes to everyone; the others go at a rate that falls with distance.
    void QueuePose(NetworkObject& object, const PoseSample& sample, Channel channel);
    void SendQueued(bool tick);

private:
    struct Peer {
        ConnectionPtr connection;
        std::optional<int> slot; ///< None for a detached connection, and once the socket is lost.
        Outbox outbox;
        /// It has loaded a scene, and is owed every spawned object.
        bool needsWorld = false;
        std::optional<double> pingSentAt; ///< Of a ping that is still to be answered.
        int posesThisTick = 0;
    };

    Peer* FindPeer(const ConnectionPtr& connection);
    Peer* FindPeer(int slot);
    void HandleArrival(const UdpHost::Arrival& arrival);
    /// A connection holds a place only once it is authenticated.
    bool IsFull() const;
    void DropClosing();
    void Drop(Peer& peer);
    void PollScenes();
    void OnSceneLoaded(Peer& peer, WireReader& body);
    void AdmitWhenLoaded(Peer& peer);
    void RunCall(const ConnectionPtr& sender, WireReader& body);
    void TakePose(Peer& sender, WireReader& body);
    void Handle(Peer& peer, Message kind, WireReader& body);

    std::optional<int> FreeObjectId();
    void AssignOwner(NetworkObject& object, const ConnectionPtr& owner);
    void WriteSpawn(WireWriter& packet, NetworkObject& object, const ConnectionPtr& reader);
    void WriteDueValues(WireWriter& packet, const ConnectionPtr& reader);
    void WriteMovingPoses(Peer& peer);
    void SendTick(Peer& peer);
    void ForgetSentValues();
    void Transmit(Peer& peer, Channel channel, WireWriter& packet);

    NetworkManager& network;
    NetworkServer& server;
    UdpTransport& transport;
    std::unique_ptr<UdpHost> host;
    /// A list, since callbacks may add a peer while another is being handled.
    std::list<Peer> peers;
    Channel receivingOn = Channel::Reliable;
    std::vector<std::string> loadingScenes;
    std::vector<std::string> loadedScenes;
    int lastObjectId = -1;
    uint32_t sentTicks = 0;

    std::vector<Ref<NetworkObject>> newlySpawned;
    std::vector<Ref<NetworkObject>> changed;
    struct Mover {
        int id;
        Ref<NetworkObject> object;
        uint32_t movedAt; ///< The count of sent ticks when it last moved.
    };
    std::vector<Mover> movers; ///< By id.
    MotionBatch::Writer motion;
    WireWriter packet;
    WireWriter body;
};

} // namespace Zolvan
