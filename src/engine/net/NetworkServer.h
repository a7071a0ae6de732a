#pragma once

#include "engine/core/Event.h"
#include "engine/net/Broadcast.h"
#include "engine/net/NetworkConnection.h"
#include "engine/net/SpawnedObjects.h"

#include <memory>
#include <string>
#include <vector>

namespace Zolvan {

class ServerSession;

/// The server side of a `NetworkManager`. Its state changes are raised from the frame's network
/// step, never from inside `Start` or `Stop`.
class NetworkServer {
public:
    explicit NetworkServer(NetworkManager& network);
    ~NetworkServer();

    Event<ConnectionState> StateChanged;
    /// A client connected (`Started`) or is gone (`Stopped`, raised before its objects despawn).
    Event<ConnectionPtr, ConnectionState> RemoteStateChanged;
    /// An authenticated client has loaded every global scene; raised once for each connection.
    Event<ConnectionPtr> ClientLoadedStartScenes;

    /// False when the server is not stopped or the port cannot be opened.
    bool Start(uint16_t port);
    /// Tells the clients, and despawns everything.
    void Stop();
    ConnectionState State() const { return state; }
    bool Started() const { return state == ConnectionState::Started; }
    /// The port it listens on, which the system chose when `Start` was given 0.
    uint16_t Port() const;

    const std::vector<ConnectionPtr>& Connections() const { return connections; }
    const SpawnedObjects& Objects() const { return objects; }

    /// Loads a scene here, unless it is loaded, and on every present and future client. It becomes
    /// the active scene and its network objects are spawned.
    void LoadGlobalScene(std::string name);

    /// Starts an instance of a spawnable template here at once, and on the clients at the next
    /// tick. An owned object is despawned when its owner leaves.
    void Spawn(SceneObject& object, const ConnectionPtr& owner = nullptr);
    /// Destroys an instance of a template; deactivates an object that belongs to a scene.
    void Despawn(NetworkObject& object);
    /// A null owner hands the object to the server.
    void SetOwner(NetworkObject& object, const ConnectionPtr& owner);

    /// `handler` takes `(const ConnectionPtr& sender, const T& message)`.
    template <class T, class Handler>
    void Listen(Broadcast<T> kind, Component& subscriber, Handler handler)
    {
        broadcasts.Set(kind.id, kind.senders, subscriber,
                       [handler](WireReader& reader, const ConnectionPtr& sender) {
                           const T message = WireCodec::Read<T>(reader);
                           if (!reader.Failed())
                               handler(sender, message);
                       });
    }

    template <class T>
    void Send(const ConnectionPtr& target, Broadcast<T> kind, const T& message)
    {
        WireWriter writer;
        WireCodec::Write(writer, message);
        SendBroadcast(target, kind.id, writer.Bytes());
    }

    /// Admits a connection with no socket behind it; what is sent to it is discarded. With
    /// `Receive` this lets a fuzzer stand in for the transport.
    ConnectionPtr AcceptDetached();
    /// Handles one packet from a client.
    void Receive(const ConnectionPtr& sender, ByteSpan packet);

private:
    friend class NetworkManager;
    friend class ServerSession;

    void SendBroadcast(const ConnectionPtr& target, uint8_t id, ByteSpan message);
    void Poll();
    void Announce(ConnectionState next);
    void EndSession();

    NetworkManager& network;
    ConnectionState state = ConnectionState::Stopped;
    ConnectionState announced = ConnectionState::Stopped;
    std::vector<ConnectionPtr> connections;
    SpawnedObjects objects;
    BroadcastHandlers broadcasts;
    /// Everything that lasts from one start to its stop.
    std::unique_ptr<ServerSession> session;
};

} // namespace Zolvan
