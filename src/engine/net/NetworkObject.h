#pragma once

#include "engine/net/NetworkTypes.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

namespace Zolvan {

class NetworkComponent;
class NetworkManager;
class NetworkTransform;
class RemoteCall;
class ReplicatedValue;

/// Makes its scene object, with the `NetworkComponent`s on it and below it, exist on every peer.
/// One that lies in a global scene is spawned with the scene; any other is made from a template
/// and handed to `NetworkServer::Spawn`.
class NetworkObject final : public Component {
public:
    /// The resource name of the `ObjectTemplate` from which clients make their copy. Every
    /// spawnable template sets it; it is empty on an object that belongs to a scene.
    std::string templateName;

    /// `NoObjectId` while not spawned.
    int Id() const { return id; }
    bool IsSpawned() const { return id != NoObjectId; }
    /// Started on the server of this process. On a host an object is both server and client.
    bool IsServer() const { return serverStarted; }
    bool IsClient() const { return clientStarted; }
    /// Owned by the client of this process.
    bool IsOwner() const { return clientStarted && ownedLocally; }

    /// Known on every peer; `NoConnectionId` when the server owns the object.
    int OwnerId() const { return ownerId; }
    bool HasOwner() const { return ownerId != NoConnectionId; }
    /// Server only; null elsewhere and without an owner.
    const ConnectionPtr& Owner() const { return owner; }
    /// Server only.
    bool IsObservedBy(const ConnectionPtr& connection) const;

    /// The manager that spawned it; empty while not spawned.
    Ref<NetworkManager> Network() const;

    /// Server only: takes the object off every peer and destroys it.
    void Despawn();

private:
    friend class ClientSession;
    friend class ServerSession;
    friend class GlobalScenes;
    friend class NetworkManager;
    friend class NetworkServer;
    friend class RemoteCall;
    friend class ReplicatedValue;

    void OnDestroyed() override;

    /// Takes an id, and numbers the values and calls of its components in declaration order.
    void Attach(NetworkManager& manager, int newId);
    void Detach();
    /// Destroys an instance of a template; deactivates an object that belongs to a scene.
    void Discard();
    void StartServer();
    void StartClient(bool owned);
    void StopClient();
    void StopServer();
    void Notify(void (NetworkComponent::*callback)());
    ReplicatedValue* ValueAt(uint64_t index) const;
    RemoteCall* CallAt(uint64_t index) const;

    int id = NoObjectId;
    int ownerId = NoConnectionId;
    ConnectionPtr owner;
    /// Names a scene object the same way on every peer.
    uint64_t sceneKey = 0;
    bool serverStarted = false;
    bool clientStarted = false;
    bool ownedLocally = false;
    Ref<NetworkManager> network;
    Ref<NetworkTransform> transform;
    std::vector<Ref<NetworkComponent>> components;

    /// A member of a component, valid for as long as that component lives.
    template <class Member>
    struct Slot {
        Ref<NetworkComponent> component;
        Member* member;
    };
    std::vector<Slot<ReplicatedValue>> values;
    std::vector<Slot<RemoteCall>> calls;
};

} // namespace Zolvan
