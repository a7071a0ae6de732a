/*
 * Registers each call with its component and, when it is made, checks that this peer may make it
 * before queueing it on a session. Send fills the buffer from EmptyArguments, then passes its
 * bytes to Dispatch.
 */
#include "engine/net/RemoteCall.h"

#include "engine/core/Log.h"
#include "engine/net/NetworkComponent.h"
#include "engine/net/internal/ClientSession.h"
#include "engine/net/internal/ServerSession.h"

namespace Zolvan {

RemoteCall::RemoteCall(NetworkComponent& component, Route route, Channel channel, Receiver receiver)
    : component(component), route(route), channel(channel), receiver(std::move(receiver))
{
    component.declaredCalls.push_back(this);
}

WireWriter& RemoteCall::EmptyArguments()
{
    // One buffer serves all calls, so its bytes hold only until the next call starts encoding.
    static WireWriter arguments;
    arguments.Clear();
    return arguments;
}

void RemoteCall::Dispatch(const ConnectionPtr& target, ByteSpan arguments) const
{
    const bool allowed = route == Route::OwnerToServer    ? component.IsOwner()
                         : route == Route::AnyoneToServer ? component.IsClient()
                                                          : component.IsServer();
    if (!allowed)
        return Log::Warning("A call of {} is not sent: this peer may not make it.",
                            component.Name());

    const NetworkManager& network = *component.Network();
    if (GoesToServer())
        network.RunningClient()->QueueCall(*component.NetObject(), *this, arguments);
    else if (target || route == Route::ToObservers)
        network.RunningServer()->QueueCall(target, *component.NetObject(), *this, arguments);
}

} // namespace Zolvan
