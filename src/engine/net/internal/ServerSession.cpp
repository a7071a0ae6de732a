// Connections, scenes and what clients send. Objects and sending are in ServerSessionObjects.cpp.

#include "engine/net/internal/ServerSession.h"

#include "engine/core/Log.h"
#include "engine/net/NetworkAuthenticator.h"
#include "engine/net/NetworkTransform.h"
#include "engine/net/internal/ClientSession.h"
#include "engine/net/internal/GlobalScenes.h"
#include "engine/net/internal/PoseStream.h"

#include <algorithm>

namespace Zolvan {
namespace {

/// Every reliable pose is copied to every player. Of more than these only the latest goes on, or
/// one client could swell the others' packets beyond what the transport carries.
constexpr int MostRelayedPosesPerTick = 64;

} // namespace

ServerSession::ServerSession(NetworkManager& network, std::unique_ptr<UdpHost> host)
    : network(network), server(network.Server()), transport(network.Transport()),
      host(std::move(host))
{
}

// Closing only marks a connection; its peer leaves the list in `DropClosing`, after the arrivals
// are read, so the peer at work in a handler is not taken away by its own disconnect.
void ServerSession::Poll()
{
    while (const std::optional<UdpHost::Arrival> arrival = host->Poll())
        HandleArrival(*arrival);
    DropClosing();
    PollScenes();
}

void ServerSession::HandleArrival(const UdpHost::Arrival& arrival)
{
    if (arrival.kind == UdpHost::Arrival::Kind::Connected) {
        if (IsFull())
            return host->Disconnect(arrival.peer, DisconnectMode::Immediately);
        const ClientSession* ownClient = network.RunningClient();
        const bool local = ownClient && ownClient->Token() == arrival.token;
        host->SetTimeout(arrival.peer, local ? UdpHost::NoTimeout : transport.timeoutSeconds);
        Accept(arrival.peer, local);
        return;
    }

    Peer* peer = FindPeer(arrival.peer);
    if (!peer)
        return;
    if (arrival.kind == UdpHost::Arrival::Kind::Disconnected) {
        // The transport's end is gone already. With the slot cleared, `Drop` neither sends to it
        // nor disconnects it, and a new connection in the same slot finds its own peer.
        peer->slot.reset();
        peer->connection->Disconnect();
    } else if (!transport.Loses(arrival.channel)) {
        // Kept for `TakePose`, which passes a pose on over the channel it came by.
        receivingOn = arrival.channel;
        Receive(peer->connection, arrival.bytes);
    }
}

// Connections still waiting for their verdict hold no place: with a maximum of 8, seven admitted
// and three waiting is not full. That is why `Authenticate` asks again.
bool ServerSession::IsFull() const
{
    const auto holdsPlace = [](const Peer& peer) {
        return peer.connection->authenticated && peer.connection->IsActive();
    };
    return std::ranges::count_if(peers, holdsPlace) >= transport.maximumClients;
}

ConnectionPtr ServerSession::Accept(std::optional<int> slot, bool local)
{
    // Static, so a later session goes on counting and does not reuse the id of an earlier
    // connection.
    static int lastId = -1;
    auto connection = std::make_shared<NetworkConnection>(++lastId, local);
    // Listed before the event and the authenticator, since `Authenticate` looks the peer up and
    // would ignore a verdict without one.
    peers.push_back({.connection = connection, .slot = slot});
    server.connections.push_back(connection);

    server.RemoteStateChanged.Raise(connection, ConnectionState::Started);
    if (network.authenticator)
        Guarded([&] { network.authenticator->OnRemoteConnection(connection); });
    else
        Authenticate(connection, true);
    return connection;
}

void ServerSession::Authenticate(const ConnectionPtr& connection, bool passed)
{
    Peer* peer = FindPeer(connection);
    // A verdict may come late or twice; then it changes nothing.
    if (!peer || !connection->IsActive() || connection->authenticated)
        return;
    if (!passed)
        return connection->Disconnect(DisconnectMode::AfterQueuedMessages);
    // Another took the last place meanwhile. The verdict that is queued must not go out.
    if (IsFull())
        return connection->Disconnect(DisconnectMode::Immediately);

    connection->authenticated = true;
    if (IsFull())
        Log::Info("The server is full: others are turned away until somebody leaves.");
    if (peer->slot)
        host->Admit(*peer->slot);
    // `Welcome` goes ahead of the scenes in the queue. A scene that is still loading is not named
    // here; `PollScenes` announces it to those who are authenticated by then.
    WriteMessage(peer->outbox.reliable, Message::Welcome, {}, connection->Id(), network.Time());
    for (const std::string& name : loadedScenes)
        WriteMessage(peer->outbox.reliable, Message::LoadScene, {}, name);
}

void ServerSession::LoadGlobalScene(std::string name)
{
    if (!std::ranges::count(loadedScenes, name) && !std::ranges::count(loadingScenes, name))
        loadingScenes.push_back(std::move(name));
}

void ServerSession::PollScenes()
{
    // Scenes load one after another in the order asked. While `Ensure` says false the front stays,
    // and the next `Poll` asks again.
    while (!loadingScenes.empty() && network.scenes->Ensure(loadingScenes.front(), loadedScenes)) {
        const std::string name = loadedScenes.emplace_back(std::move(loadingScenes.front()));
        loadingScenes.erase(loadingScenes.begin());
        for (const Ref<NetworkObject>& object : network.scenes->ObjectsOf(name)) {
            if (object && !object->IsSpawned())
                Spawn(*object, nullptr);
        }
        for (Peer& peer : peers) {
            if (peer.connection->authenticated)
                WriteMessage(peer.outbox.reliable, Message::LoadScene, {}, name);
        }
    }
    for (Peer& peer : peers)
        AdmitWhenLoaded(peer);
}

void ServerSession::AdmitWhenLoaded(Peer& peer)
{
    NetworkConnection& connection = *peer.connection;
    if (connection.loadedStartScenes || !connection.authenticated || !connection.IsActive())
        return;
    // Comparing counts is enough, because `OnSceneLoaded` takes each loaded name once. With two
    // scenes loaded and one confirmed the peer waits; with none loaded or loading it passes at the
    // first poll after authentication.
    if (!loadingScenes.empty() || connection.scenes.size() < loadedScenes.size())
        return;
    connection.loadedStartScenes = true;
    peer.needsWorld = true;
    server.ClientLoadedStartScenes.Raise(peer.connection);
}

void ServerSession::Receive(const ConnectionPtr& sender, ByteSpan bytes)
{
    Peer* peer = FindPeer(sender);
    if (!peer)
        return;
    // Before authentication broadcasts alone get through; other kinds are skipped without ending
    // the packet. Once a handler closes the connection, the rest of the packet is dropped.
    ReadMessages(bytes, network, [&](Message kind, WireReader& message) {
        if (sender->IsActive() && (sender->authenticated || kind == Message::Broadcast))
            Handle(*peer, kind, message);
        return sender->IsActive();
    });
}

void ServerSession::Handle(Peer& peer, Message kind, WireReader& message)
{
    switch (kind) {
    case Message::Broadcast:
        return server.broadcasts.Deliver(message.Byte(), message, peer.connection);
    case Message::Call:
        return RunCall(peer.connection, message);
    case Message::Pose:
        return TakePose(peer, message);
    case Message::SceneLoaded:
        return OnSceneLoaded(peer, message);
    case Message::Ping:
        // One answer a frame, so that pings cannot make the server do the flooding.
        if (const double sentAt = message.Double(); !message.Failed() && !peer.pingSentAt)
            peer.pingSentAt = sentAt;
        return;
    // Kinds meant for clients, and bytes that name no kind, end here.
    default:
        return;
    }
}

void ServerSession::OnSceneLoaded(Peer& peer, WireReader& message)
{
    auto name = WireCodec::Read<std::string>(message);
    // A repeat must not be added, or the count in `AdmitWhenLoaded` would be reached with a scene
    // missing.
    if (!std::ranges::count(loadedScenes, name) || peer.connection->HasLoadedScene(name))
        return;
    peer.connection->scenes.push_back(std::move(name));
    peer.needsWorld = true;
}

// The order of reading is that of the wire: object, call number, then the arguments, which the
// receiver itself decodes. The sender must be an observer of the object, and the route must let it
// call the server.
void ServerSession::RunCall(const ConnectionPtr& sender, WireReader& message)
{
    const Ref<NetworkObject> object = server.objects.Find(ReadObjectId(message));
    const RemoteCall* call = object ? object->CallAt(message.Unsigned()) : nullptr;
    if (!call || message.Failed() || !object->IsObservedBy(sender))
        return;
    const bool allowed =
        call->route == RemoteCall::Route::AnyoneToServer ||
        (call->route == RemoteCall::Route::OwnerToServer && object->owner == sender);
    if (!allowed)
        return;

    // Copied beforehand, so the event does not depend on what the receiver does to the object.
    const ServerCalls::Declared declared{call->component, call->index};
    Guarded([&] { call->receiver.run(message, sender); });
    if (!message.Failed())
        ServerCalls::Handled().Raise(declared);
}

std::vector<ServerCalls::Declared> ServerSession::CallsOf(const NetworkObject& object)
{
    std::vector<ServerCalls::Declared> found;
    for (const auto& [component, call] : object.calls) {
        if (component && call->GoesToServer())
            found.push_back({component, call->index});
    }
    return found;
}

void ServerSession::TakePose(Peer& sender, WireReader& message)
{
    const Ref<NetworkObject> object = server.objects.Find(ReadObjectId(message));
    const std::optional<PoseSample> sample = PoseSample::Read(message, network.Time());
    if (!sample || !object || object->owner != sender.connection || !object->transform)
        return;
    if (!object->transform->Take(*sample))
        return;
    // Poses of both channels count. The 64th still travels as it came, the 65th goes unreliably.
    const bool flood = ++sender.posesThisTick > MostRelayedPosesPerTick;
    QueuePose(*object, *sample, flood ? Channel::Unreliable : receivingOn);
}

void ServerSession::DropClosing()
{
    // The stop of one connection may close another.
    const auto closing = [](const Peer& peer) { return !peer.connection->IsActive(); };
    // The search restarts from the beginning, as a connection closed meanwhile may stand earlier
    // in the list.
    for (auto peer = std::ranges::find_if(peers, closing); peer != peers.end();
         peer = std::ranges::find_if(peers, closing)) {
        Drop(*peer);
        peers.erase(peer);
    }
}

void ServerSession::Drop(Peer& peer)
{
    const ConnectionPtr connection = peer.connection;
    if (peer.slot) {
        // In any other mode the outbox is discarded with the peer.
        if (connection->closeMode == DisconnectMode::AfterQueuedMessages)
            Transmit(peer, Channel::Reliable, peer.outbox.reliable);
        host->Disconnect(*peer.slot, connection->closeMode);
    }
    // Raised ahead of the despawning, so listeners still find the connection's objects.
    server.RemoteStateChanged.Raise(connection, ConnectionState::Stopped);
    // Ends only because `Despawn` takes the object off this list.
    while (!connection->objects.empty())
        server.Despawn(*connection->objects.back());
    std::erase(server.connections, connection);
}

void ServerSession::Close()
{
    for (Peer& peer : peers)
        peer.connection->Disconnect();
    DropClosing();
    // Goes from the back, and `Withdraw` has to shorten the list. Objects with a scene key stay,
    // since their scene outlasts the session; the others are discarded.
    while (server.objects.Count() > 0) {
        NetworkObject& object = *server.objects.ordered.back();
        Withdraw(object);
        if (object.sceneKey == 0)
            object.Discard();
    }
}

ServerSession::Peer* ServerSession::FindPeer(const ConnectionPtr& connection)
{
    const auto found = std::ranges::find(peers, connection, &Peer::connection);
    return found == peers.end() ? nullptr : &*found;
}

ServerSession::Peer* ServerSession::FindPeer(int slot)
{
    // A peer without a slot holds an empty optional, which equals no number.
    const auto found = std::ranges::find(peers, std::optional(slot), &Peer::slot);
    return found == peers.end() ? nullptr : &*found;
}

} // namespace Zolvan
