#pragma once

#include "engine/net/NetworkClient.h"
#include "engine/net/NetworkServer.h"
#include "engine/net/UdpTransport.h"
#include "engine/scene/Component.h"

namespace Zolvan {

class GlobalScenes;
class NetworkAuthenticator;

/// A server, a client, or both (a host, whose two sides share their objects). Its object also
/// carries the `UdpTransport` and, when clients must sign in, a `NetworkAuthenticator`.
class NetworkManager final : public Component {
public:
    /// The oldest living manager; empty when there is none. The game has exactly one.
    static Ref<NetworkManager> Active();

    NetworkManager();
    ~NetworkManager() override;

    /// 30 times a second, in the frame's network step, while either side runs.
    Event<> Ticked;

    NetworkServer& Server() { return server; }
    NetworkClient& Client() { return client; }
    const NetworkServer& Server() const { return server; }
    const NetworkClient& Client() const { return client; }
    /// Adds one to the object when it has none.
    UdpTransport& Transport();

    /// The server's table where the server runs, else the client's.
    const SpawnedObjects& Objects() const;

    /// See `NetworkClock`.
    double Time() const { return time; }
    uint32_t LocalTick() const { return localTick; }

private:
    friend class ClientSession;
    friend class NetworkClient;
    friend class NetworkObject;
    friend class NetworkServer;
    friend class NetworkTransform;
    friend class RemoteCall;
    friend class ReplicatedValue;
    friend class ServerSession;

    void OnCreated() override;
    void OnStarted() override;
    void OnDestroyed() override;

    void PrepareAuthenticator();
    void ReceiveAndTick();
    void AdvanceClock();
    void RunTick();
    void FollowPoses();
    void SendQueued();
    ServerSession* RunningServer() const { return server.session.get(); }
    ClientSession* RunningClient() const { return client.session.get(); }

    NetworkServer server{*this};
    NetworkClient client{*this};
    std::unique_ptr<GlobalScenes> scenes;
    Ref<NetworkAuthenticator> authenticator;
    double time = 0;
    /// Shared time minus real time.
    double clockOffset = 0;
    double nextTickAt = 0;
    uint32_t localTick = 0;
    bool tickedThisFrame = false;
    std::vector<Ref<NetworkObject>> walk; ///< The table, copied for callbacks that may change it.
};

} // namespace Zolvan
