/*
 * Runs the server's life as a small state machine around one `ServerSession`. `Start` and `Stop`
 * only set the state, and `Poll` later announces it, runs the session and finally closes it. Most
 * other calls pass through to the session and do nothing without one. `state` is what holds now,
 * while `announced` is what listeners last heard.
 */
#include "engine/net/NetworkServer.h"

#include "engine/core/Log.h"
#include "engine/net/internal/ServerSession.h"

namespace Zolvan {

NetworkServer::NetworkServer(NetworkManager& network) : network(network) {}

NetworkServer::~NetworkServer() = default;

bool NetworkServer::Start(uint16_t port)
{
    if (state != ConnectionState::Stopped)
        return false;
    // The port is opened before anything changes, so a failure leaves the server stopped and free
    // to try again.
    auto host = UdpHost::Listen(port, network.Transport().maximumClients);
    if (!host) {
        Log::Error("The server cannot open UDP port {}.", port);
        return false;
    }
    network.PrepareAuthenticator();
    session = std::make_unique<ServerSession>(network, std::move(host));
    state = ConnectionState::Starting;
    return true;
}

void NetworkServer::Stop()
{
    // The session stays usable until the next `Poll` closes it.
    if (session)
        state = ConnectionState::Stopping;
}

uint16_t NetworkServer::Port() const
{
    return session ? session->Port() : 0;
}

void NetworkServer::LoadGlobalScene(std::string name)
{
    if (session)
        session->LoadGlobalScene(std::move(name));
}

void NetworkServer::Spawn(SceneObject& object, const ConnectionPtr& owner)
{
    NetworkObject& networked = object.Require<NetworkObject>();
    if (!session || networked.IsSpawned())
        return Log::Warning("{} is not spawned: no server runs, or it already is.", object.Name());
    session->Spawn(networked, owner);
}

void NetworkServer::Despawn(NetworkObject& object)
{
    // Only the object that the table holds under this id passes, so one that is not spawned or was
    // already withdrawn is ignored.
    if (objects.Find(object.Id()) != &object)
        return;
    // The session lets go first, since `Discard` may destroy the object.
    session->Withdraw(object);
    object.Discard();
}

void NetworkServer::SetOwner(NetworkObject& object, const ConnectionPtr& owner)
{
    if (objects.Find(object.Id()) == &object && object.Owner() != owner)
        session->SetOwner(object, owner);
}

ConnectionPtr NetworkServer::AcceptDetached()
{
    return session ? session->Accept(std::nullopt, false) : nullptr;
}

void NetworkServer::Receive(const ConnectionPtr& sender, ByteSpan packet)
{
    if (session)
        session->Receive(sender, packet);
}

void NetworkServer::SendBroadcast(const ConnectionPtr& target, uint8_t id, ByteSpan message)
{
    if (session)
        session->QueueBroadcast(target, id, message);
}

void NetworkServer::Poll()
{
    // Raises a state that `Start` or `Stop` set since the last poll. After `Start`, listeners hear
    // `Starting` and then `Started` in the same poll.
    Announce(state);
    if (state == ConnectionState::Starting)
        Announce(ConnectionState::Started);
    // The state is tested afresh at each step because a listener may call `Stop`; a server stopped
    // during `Starting` never reaches `Started`.
    if (state == ConnectionState::Started)
        session->Poll();
    if (state == ConnectionState::Stopping) {
        // Raises `Stopping` only if `Stop` was called during this poll; otherwise it was announced
        // at the top.
        Announce(state);
        // The state is still `Stopping` here, so a `Start` made while the session closes is
        // refused.
        EndSession();
        Announce(ConnectionState::Stopped);
    }
}

void NetworkServer::Announce(ConnectionState next)
{
    state = next;
    // `announced` is updated before the event goes out, so a nested call with the same state
    // raises nothing.
    if (std::exchange(announced, next) != next)
        StateChanged.Raise(next);
}

void NetworkServer::EndSession()
{
    if (session)
        session->Close();
    session.reset();
}

} // namespace Zolvan
