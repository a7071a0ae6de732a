/*
 * Ties a scene object to the network while it is spawned. `Attach` gathers the components and
 * numbers their values and calls, the start and stop methods raise the callbacks, and `Detach`
 * undoes the numbering. Stops must be notified before `Detach`, because `Notify` does nothing once
 * the id is gone. `ValueAt` and `CallAt` turn the numbers back into members.
 */
#include "engine/net/NetworkObject.h"

#include "engine/net/NetworkTransform.h"
#include "engine/net/internal/ClientSession.h"
#include "engine/net/internal/ServerSession.h"

namespace Zolvan {

bool NetworkObject::IsObservedBy(const ConnectionPtr& connection) const
{
    return serverStarted && connection && connection->IsActive() && connection->LoadedStartScenes();
}

Ref<NetworkManager> NetworkObject::Network() const
{
    return network;
}

void NetworkObject::Despawn()
{
    if (network)
        network->Server().Despawn(*this);
}

void NetworkObject::OnDestroyed()
{
    // On a host both sides share the object, so each running session has to let go of it.
    if (ServerSession* server = network ? network->RunningServer() : nullptr)
        server->Withdraw(*this);
    if (ClientSession* client = network ? network->RunningClient() : nullptr)
        client->Withdraw(*this);
}

void NetworkObject::Attach(NetworkManager& manager, int newId)
{
    network = manager;
    id = newId;
    transform = Get<NetworkTransform>();
    // `Detach` empties the values and calls but leaves this list, so it is cleared here.
    components.clear();
    // Inactive components count too; skipping them would shift the numbers of those that follow.
    for (const auto& component : Object().GetAllInChildren<NetworkComponent>(Inactive::Include)) {
        // A component below a nested `NetworkObject` belongs to that one.
        if (component->NetObject() != this)
            continue;
        components.push_back(component);
        for (ReplicatedValue* value : component->declaredValues) {
            // Numbers run on across components: if the first declares two values they get 0 and 1,
            // and the next component starts at 2. Calls are counted separately.
            value->index = static_cast<uint32_t>(values.size());
            values.push_back({component, value});
        }
        for (RemoteCall* call : component->declaredCalls) {
            call->index = static_cast<uint32_t>(calls.size());
            calls.push_back({component, call});
        }
    }
}

void NetworkObject::Detach()
{
    for (const auto& [component, value] : values) {
        // The member lived inside the component, so its pointer must not be touched once the
        // component is gone.
        if (!component)
            continue;
        value->queued = false;
        // An object of a scene stays, and must begin its next session like a fresh one.
        if (sceneKey != 0)
            value->Reset();
    }
    values.clear();
    calls.clear();
    id = NoObjectId;
    ownerId = NoConnectionId;
    network = nullptr;
}

void NetworkObject::Discard()
{
    Object().SetActive(false);
    if (sceneKey == 0)
        Object().Destroy();
}

void NetworkObject::StartServer()
{
    serverStarted = true;
    Notify(&NetworkComponent::OnNetworkStarted);
    Notify(&NetworkComponent::OnServerStarted);
}

void NetworkObject::StartClient(bool owned)
{
    clientStarted = true;
    ownedLocally = owned;
    // On a host `StartServer` has already raised this callback.
    if (!serverStarted)
        Notify(&NetworkComponent::OnNetworkStarted);
    Notify(&NetworkComponent::OnClientStarted);
}

void NetworkObject::StopClient()
{
    if (!clientStarted)
        return;
    // The flag drops only afterwards, so `IsClient` still holds inside the callback.
    Notify(&NetworkComponent::OnClientStopped);
    clientStarted = false;
    if (!serverStarted)
        Notify(&NetworkComponent::OnNetworkStopped);
}

// On a host `StopClient` must come first. It then leaves `OnNetworkStopped` to this method; in the
// other order the components would hear it twice.
void NetworkObject::StopServer()
{
    Notify(&NetworkComponent::OnServerStopped);
    serverStarted = false;
    Notify(&NetworkComponent::OnNetworkStopped);
}

void NetworkObject::Notify(void (NetworkComponent::*callback)())
{
    // A callback may despawn the object, after which the rest must not hear that it started.
    for (size_t i = 0; i < components.size() && IsSpawned(); ++i) {
        if (NetworkComponent* component = components[i].Get())
            Guarded([&] { (component->*callback)(); });
    }
}

ReplicatedValue* NetworkObject::ValueAt(uint64_t index) const
{
    // An index past the end, or one whose component has been destroyed, gives null.
    return index < values.size() && values[index].component ? values[index].member : nullptr;
}

RemoteCall* NetworkObject::CallAt(uint64_t index) const
{
    return index < calls.size() && calls[index].component ? calls[index].member : nullptr;
}

} // namespace Zolvan
