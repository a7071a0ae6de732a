#pragma once

#include "engine/net/NetworkConnection.h"
#include "engine/net/NetworkObject.h"
#include "engine/net/RemoteCall.h"
#include "engine/net/Replicated.h"
#include "engine/scene/Component.h"

#include <vector>

namespace Zolvan {

/// A component with replicated values and remote calls, each declared in one line:
///
///     Replicated<int64_t> balance{*this, Readers::Owner};
///     Replicated<Motion> motion{*this, &Car::OnMotionChanged, {.interval = 0.1f}};
///     ReplicatedList<Slot> slots{*this, &Bag::OnSlotsChanged, Readers::Owner};
///     ServerCall<int, bool> PortalServerRpc{*this, &Rider::HandlePortal};
///     OpenServerCall<Input> InputServerRpc{*this, &Car::HandleInput, Channel::Unreliable};
///     ObserversCall<Vec3> KickObserversRpc{*this, &Ball::ShowKick};
///     TargetCall<std::string> NoticeTargetRpc{*this, &Rider::ShowNotice};
///
/// Invoking a call sends it: `PortalServerRpc(3, true)`, `NoticeTargetRpc(Owner(), text)`.
/// Declaration order is the id on the wire. A disabled component still receives.
class NetworkComponent : public Component {
public:
    /// The `NetworkObject` on this scene object or above it; empty when there is none.
    Ref<NetworkObject> NetObject() const;
    /// The manager that spawned the object; empty while not spawned.
    Ref<NetworkManager> Network() const;

    int ObjectId() const;
    bool IsSpawned() const;
    /// Started on the server of this process. On a host a component is both server and client.
    bool IsServer() const;
    bool IsClient() const;
    /// On a dedicated server, where nobody sees it.
    bool IsServerOnly() const { return IsServer() && !IsClient(); }
    /// Owned by the client of this process.
    bool IsOwner() const;
    int OwnerId() const;
    /// Server only; null elsewhere and without an owner.
    const ConnectionPtr& Owner() const;
    /// Server only: there is an owner and it is still connected.
    bool HasActiveOwner() const;

    /// The class and what it declares, in words that every build has for the same bytes.
    std::string WireLayout() const;

protected:
    /// Before the first of the server and client starts.
    virtual void OnNetworkStarted() {}
    virtual void OnServerStarted() {}
    /// Replicated values are in place. The callbacks of those that differ from their declared
    /// value follow. On a host this comes after the server start.
    virtual void OnClientStarted() {}
    /// On clients, when a started object gets another owner.
    virtual void OnOwnershipChanged() {}
    /// 30 times a second while spawned, once only on a host.
    virtual void OnNetworkTick() {}
    virtual void OnClientStopped() {}
    virtual void OnServerStopped() {}
    /// After the last of the client and server stops.
    virtual void OnNetworkStopped() {}

private:
    friend class ClientSession;
    friend class NetworkManager;
    friend class NetworkObject;
    friend class RemoteCall;
    friend class ReplicatedValue;

    mutable Ref<NetworkObject> netObject;
    std::vector<ReplicatedValue*> declaredValues;
    std::vector<RemoteCall*> declaredCalls;
};

} // namespace Zolvan
