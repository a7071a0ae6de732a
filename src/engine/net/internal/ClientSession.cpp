/*
 * Runs one client's side of a connection. `Poll` empties the host, passes each message to its
 * handler, then moves scene loading and the clock along. Spawned objects and changed values gather
 * in `starting` and `changes` until `Settle` starts the ones and announces the others. On a host,
 * the client shares the server's objects instead of making its own. What goes out waits in
 * `outbox` for `SendQueued`.
 */
#include "engine/net/internal/ClientSession.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/net/NetworkTransform.h"
#include "engine/net/internal/GlobalScenes.h"
#include "engine/net/internal/MotionBatch.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Resources.h"

namespace Zolvan {
namespace {

/// The first pings come quickly, to set the clock.
constexpr int QuickPings = 10;
constexpr double QuickPingSeconds = 0.1;
constexpr double PingSeconds = 1;
// How far a trip may lie from the best one and still count as equally good for the clock.
constexpr double RoundTripSlackSeconds = 0.04;
/// The best round trip ages by this with each answer, so a link that got slower is believed.
constexpr double RoundTripAgeingSeconds = 0.005;
// The share of the error that one answer corrects: an offset that is 0.1 s out moves by 0.025 s.
constexpr double ClockSmoothing = 0.25;

} // namespace

std::unique_ptr<ClientSession> ClientSession::Connect(NetworkManager& network,
                                                      const std::string& address, uint16_t port)
{
    const auto token = static_cast<uint32_t>(Random::Shared().Next());
    std::unique_ptr<UdpHost> host = UdpHost::Connect(address, port, token);
    return host ? std::make_unique<ClientSession>(network, std::move(host), token) : nullptr;
}

ClientSession::ClientSession(NetworkManager& network, std::unique_ptr<UdpHost> host, uint32_t token)
    : network(network), client(network.Client()), transport(network.Transport()),
      host(std::move(host)), token(token)
{
}

void ClientSession::Poll()
{
    // Asked anew before each arrival, since handling one can stop the client.
    while (client.state != ConnectionState::Stopping) {
        const std::optional<UdpHost::Arrival> arrival = host->Poll();
        if (!arrival)
            break;
        HandleArrival(*arrival);
    }
    PollScenes();
    Ping();
}

void ClientSession::HandleArrival(const UdpHost::Arrival& arrival)
{
    switch (arrival.kind) {
    case UdpHost::Arrival::Kind::Connected:
        host->SetTimeout(UdpHost::ServerPeer,
                         network.RunningServer() ? UdpHost::NoTimeout : transport.timeoutSeconds);
        return client.Announce(ConnectionState::Started);
    case UdpHost::Arrival::Kind::Disconnected:
        return client.Stop();
    case UdpHost::Arrival::Kind::Packet:
        // A packet dropped here counts as no traffic and raises no event.
        if (transport.Loses(arrival.channel))
            return;
        transport.clientTraffic.receivedBytes += arrival.bytes.size();
        transport.ClientReceivedData.Raise(static_cast<int>(arrival.bytes.size()));
        ReadMessages(arrival.bytes, network, [this](Message kind, WireReader& message) {
            // Spawns and values in a row are gathered, so that objects which refer to each other
            // are all in the table before the first one starts. Any other message settles them
            // beforehand: a call to a new object must find it started.
            if (kind != Message::Spawn && kind != Message::Values)
                Settle();
            Guarded([&] { Handle(kind, message); });
            return client.Started();
        });
        // The last spawns and values of a packet have no later message to settle them.
        return Settle();
    }
}

void ClientSession::Handle(Message kind, WireReader& message)
{
    switch (kind) {
    case Message::Broadcast:
        return client.broadcasts.Deliver(message.Byte(), message, nullptr);
    case Message::Call:
        return RunCall(message);
    case Message::Pose:
        return OnPose(message);
    case Message::Motion:
        return OnMotion(message);
    case Message::Welcome:
        return OnWelcome(message);
    case Message::LoadScene:
        // Only queued here; `PollScenes` loads the scenes in this order and answers for each.
        return loadingScenes.push_back(WireCodec::Read<std::string>(message));
    case Message::Spawn:
        return OnSpawn(message);
    case Message::Values:
        // Values of several objects may follow one another, each behind its object's id. A bad
        // read empties the message and so ends the loop.
        while (message.Remaining() > 0)
            ReadValue(client.objects.Find(ReadObjectId(message)), message);
        return;
    case Message::Owner:
        return OnOwner(message);
    case Message::Despawn:
        if (const Ref<NetworkObject> object = client.objects.Find(ReadObjectId(message)))
            Despawn(*object);
        return;
    case Message::Pong:
        return OnPong(message);
    default:
        return;
    }
}

void ClientSession::OnWelcome(WireReader& message)
{
    const int id = message.Signed32();
    const double serverTime = message.Double();
    // Only the first welcome counts. Another id later on would not match the ownership already
    // worked out from this one.
    if (message.Failed() || !std::isfinite(serverTime) || connectionId != NoConnectionId)
        return;
    connectionId = id;
    // A first estimate that leaves out the travel time, so it lags by the one-way trip until the
    // first `OnPong` replaces it.
    serverClockOffset = serverTime - Clock::Unscaled();
}

void ClientSession::Ping()
{
    // No ping goes out before the welcome, because `OnPong` drops answers while there is no clock
    // offset.
    if (connectionId == NoConnectionId || Clock::Unscaled() < nextPingAt)
        return;
    // The first ten pings go out at least 0.1 s apart; after the tenth, the gap is a second.
    nextPingAt = Clock::Unscaled() + (++pings < QuickPings ? QuickPingSeconds : PingSeconds);
    // Unreliable, since a resent ping would count the wait for the resend as travel time.
    WriteMessage(outbox.unreliable, Message::Ping, {}, Clock::Unscaled());
}

void ClientSession::OnPong(WireReader& message)
{
    const double trip = Clock::Unscaled() - message.Double();
    const double serverTime = message.Double();
    // The sum is finite only if both parts are, so one test covers both.
    if (message.Failed() || !std::isfinite(trip + serverTime) || trip < 0 || !serverClockOffset)
        return;

    roundTrip = trip;
    // Takes the server's time to be half a trip old. A ping sent at 10.0, answered with 50.0 and
    // back at 10.2 gives 50.0 + 0.1 - 10.2 = 39.9.
    const double offset = serverTime + trip / 2 - Clock::Unscaled();
    // With a best trip of 0.100 s, one under 0.060 s sets the clock at once, one from there to
    // under 0.140 s moves it a quarter of the way, and a slower one leaves it alone.
    if (!bestRoundTrip || trip < *bestRoundTrip - RoundTripSlackSeconds)
        serverClockOffset = offset;
    else if (trip < *bestRoundTrip + RoundTripSlackSeconds)
        *serverClockOffset += (offset - *serverClockOffset) * ClockSmoothing;
    // If the best is 0.100 s and trips now take 0.300 s, it climbs by 0.005 s an answer, and after
    // about 32 answers such trips steer the clock again.
    bestRoundTrip = std::min(trip, bestRoundTrip.value_or(trip) + RoundTripAgeingSeconds);
    client.RoundTripTimeUpdated.Raise(client.RoundTripMilliseconds());
}

void ClientSession::PollScenes()
{
    // A scene that is not ready holds up those behind it, so the answers keep the order of the
    // requests. A scene joins `loadedScenes` once it is there, which keeps `Ensure` from unloading
    // it for the next one.
    while (!loadingScenes.empty() && network.scenes->Ensure(loadingScenes.front(), loadedScenes)) {
        WriteMessage(outbox.reliable, Message::SceneLoaded, {}, loadingScenes.front());
        loadedScenes.push_back(std::move(loadingScenes.front()));
        loadingScenes.erase(loadingScenes.begin());
    }
}

void ClientSession::OnSpawn(WireReader& message)
{
    const int id = ReadObjectId(message);
    const int ownerId = message.Signed32();
    const auto templateName = WireCodec::Read<std::string>(message);
    const uint64_t sceneKey = message.Unsigned();
    // The braces matter: their parts are evaluated from left to right, so the reads follow the
    // order on the wire. Arguments in parentheses have no such order.
    const Pose pose{WireCodec::Read<Vec3>(message),
                    {message.Float(), message.Float(), message.Float(), message.Float()}};
    // A spawn for an id that is already in the table is dropped and does not replace the object.
    if (message.Failed() || id == NoObjectId || !pose.IsFinite() || client.objects.Find(id))
        return;

    const bool hosting = network.RunningServer() != nullptr;
    const Ref<NetworkObject> object =
        hosting ? network.Server().Objects().Find(id) : Materialise(templateName, sceneKey, pose);
    if (!object)
        return;
    // On a host, the server's object already has its owner and values, so the rest of the message
    // stays unread.
    if (!hosting) {
        object->Attach(network, id);
        object->ownerId = ownerId;
        while (message.Remaining() > 0)
            ReadValue(object, message);
    }
    client.objects.Add(*object);
    // In the table at once, so that later messages find it, but started only by `Settle`.
    starting.push_back(object);
}

Ref<NetworkObject> ClientSession::Materialise(const std::string& templateName, uint64_t sceneKey,
                                              const Pose& pose)
{
    // A key other than 0 names an object that came with a scene; `GlobalScenes` gives none the key
    // 0.
    if (sceneKey != 0) {
        const Ref<NetworkObject> object = network.scenes->Find(sceneKey);
        if (!object)
            return nullptr;
        // The object may still be in the table under its former id, and must leave it before
        // `OnSpawn` attaches it under the new one.
        Withdraw(*object);
        object->Object().SetPose(pose);
        object->Object().SetActive(true);
        return object;
    }

    const auto recipe = Resources::Load<ObjectTemplate>(templateName);
    if (!recipe) {
        Log::Error("The server spawned \"{}\", which is no template here.", templateName);
        return nullptr;
    }
    SceneObject& instance = recipe->Instantiate(pose);
    const Ref<NetworkObject> object = instance.Get<NetworkObject>();
    // An instance without a `NetworkObject` could not be entered in the table, and no despawn
    // would ever reach it.
    if (!object)
        instance.Destroy();
    return object;
}

void ClientSession::ReadValue(const Ref<NetworkObject>& object, WireReader& message)
{
    const uint64_t index = message.Unsigned();
    // The block is taken off the message whole. Whether the object is unknown or `Decode` stops
    // halfway, the next read starts at the right byte.
    WireReader encoded(message.Block(), &network);
    ReplicatedValue* value = object ? object->ValueAt(index) : nullptr;
    if (value && !message.Failed() && value->Decode(encoded))
        changes.push_back({object, value->index});
}

void ClientSession::Settle()
{
    // Objects start before changes are announced, so listeners find the new objects of this batch
    // running.
    for (const Ref<NetworkObject>& object : starting) {
        // The start of one object can remove another that is still waiting here.
        if (object && client.objects.Find(object->id) == object)
            object->StartClient(object->ownerId == connectionId);
    }
    starting.clear();
    for (const auto& [object, index] : changes) {
        if (ReplicatedValue* value = object ? object->ValueAt(index) : nullptr)
            value->Announce();
    }
    changes.clear();
}

void ClientSession::OnOwner(WireReader& message)
{
    const Ref<NetworkObject> object = client.objects.Find(ReadObjectId(message));
    const int ownerId = message.Signed32();
    if (!object || message.Failed())
        return;
    // On a host, `ownerId` belongs to the server's side; the client only works out whether the
    // owner is itself.
    if (!object->IsServer())
        object->ownerId = ownerId;
    object->ownedLocally = ownerId == connectionId;
    object->Notify(&NetworkComponent::OnOwnershipChanged);
}

void ClientSession::OnPose(WireReader& message)
{
    const int objectId = ReadObjectId(message);
    if (const std::optional<PoseSample> sample = PoseSample::Read(message, network.Time()))
        TakePose(objectId, *sample);
}

void ClientSession::OnMotion(WireReader& message)
{
    MotionBatch::Reader batch(message.Raw(message.Remaining()), network.Time());
    while (const auto motion = batch.Next())
        TakePose(motion->objectId, motion->sample);
}

void ClientSession::TakePose(int objectId, const PoseSample& sample)
{
    // Poses may arrive for an object that is not in the table, and those are dropped.
    if (const Ref<NetworkObject> object = client.objects.Find(objectId);
        object && object->transform)
        object->transform->Take(sample);
}

void ClientSession::RunCall(WireReader& message)
{
    const Ref<NetworkObject> object = client.objects.Find(ReadObjectId(message));
    const RemoteCall* call = object ? object->CallAt(message.Unsigned()) : nullptr;
    // A call that is declared to go to the server is not run here, even if the message names it.
    if (call && !message.Failed() && !call->GoesToServer())
        call->receiver.run(message, nullptr);
}

void ClientSession::Withdraw(NetworkObject& object)
{
    // A second call for the same object ends here, because its id no longer leads to it.
    if (client.objects.Find(object.id) != &object)
        return;
    client.objects.Remove(object);
    // Stopped after it has left the table, so a nested `Withdraw` does nothing, but before
    // `Detach`, while it is still attached.
    object.StopClient();
    if (!object.IsServer())
        object.Detach();
}

void ClientSession::Despawn(NetworkObject& object)
{
    Withdraw(object);
    object.Discard();
}

void ClientSession::Close()
{
    // The count and the last object are looked up anew each time, since stopping one object may
    // withdraw others.
    while (client.objects.Count() > 0) {
        NetworkObject& object = *client.objects.ordered.back();
        Withdraw(object);
        // Objects that came with a scene stay, and so do those of a server in this process.
        if (!object.IsServer() && object.sceneKey == 0)
            object.Discard();
    }
}

void ClientSession::QueueBroadcast(uint8_t id, ByteSpan message)
{
    WriteMessage(outbox.reliable, Message::Broadcast, message, id);
}

void ClientSession::QueueCall(const NetworkObject& object, const RemoteCall& call,
                              ByteSpan arguments)
{
    WriteMessage(outbox.On(call.channel), Message::Call, arguments, WireId(object.id), call.index);
}

void ClientSession::QueuePose(const NetworkObject& object, const PoseSample& sample,
                              Channel channel)
{
    WritePose(outbox.On(channel), object.id, sample);
}

void ClientSession::SendQueued()
{
    for (const Channel channel : {Channel::Reliable, Channel::Unreliable}) {
        WireWriter& bytes = outbox.On(channel);
        if (!bytes.Empty())
            host->Send(UdpHost::ServerPeer, channel, bytes.Bytes());
        transport.clientTraffic.sentBytes += bytes.Size();
        bytes.Clear();
    }
    host->Flush();
}

} // namespace Zolvan
