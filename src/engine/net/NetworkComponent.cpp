/*
 * Answers a component's questions about its network state by asking the `NetworkObject` cached in
 * `netObject`. `NetObject` fills that cache, while the other queries only read it and fall back to
 * "not spawned" values when it is empty.
 */
#include "engine/net/NetworkComponent.h"

#include "engine/net/NetworkManager.h"

namespace Zolvan {

Ref<NetworkObject> NetworkComponent::NetObject() const
{
    // `NetworkObject::Attach` calls this for its components, so the cache is filled before their
    // start callbacks run.
    if (!netObject)
        netObject = Object().GetInParents<NetworkObject>();
    return netObject;
}

Ref<NetworkManager> NetworkComponent::Network() const
{
    return IsSpawned() ? netObject->Network() : nullptr;
}

int NetworkComponent::ObjectId() const
{
    return netObject ? netObject->Id() : NoObjectId;
}

bool NetworkComponent::IsSpawned() const
{
    return ObjectId() != NoObjectId;
}

bool NetworkComponent::IsServer() const
{
    return netObject && netObject->IsServer();
}

bool NetworkComponent::IsClient() const
{
    return netObject && netObject->IsClient();
}

bool NetworkComponent::IsOwner() const
{
    return netObject && netObject->IsOwner();
}

int NetworkComponent::OwnerId() const
{
    return netObject ? netObject->OwnerId() : NoConnectionId;
}

const ConnectionPtr& NetworkComponent::Owner() const
{
    // The function returns a reference, so the null owner needs a variable that outlives the call.
    static const ConnectionPtr Nobody;
    return netObject ? netObject->Owner() : Nobody;
}

bool NetworkComponent::HasActiveOwner() const
{
    return Owner() && Owner()->IsActive();
}

std::string NetworkComponent::WireLayout() const
{
    std::string text = typeid(*this).name();
    // `+=` yields `text` itself, so the label precedes what is described.
    for (const ReplicatedValue* value : declaredValues)
        value->Describe(text += "\nvalue ");
    for (const RemoteCall* call : declaredCalls)
        call->receiver.describe(text += fmt::format("\ncall {} ", static_cast<int>(call->route)));
    return text;
}

} // namespace Zolvan
