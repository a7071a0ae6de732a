// Spawned objects and what the server sends. Connections are in ServerSession.cpp.

#include "engine/core/Log.h"
#include "engine/net/NetworkTransform.h"
#include "engine/net/internal/ClientSession.h"
#include "engine/net/internal/PoseStream.h"
#include "engine/net/internal/ServerSession.h"

#include <algorithm>

namespace Zolvan {
namespace {

/// Ticks between two poses of a moving object, by its distance from the observer's own object.
constexpr uint32_t FarPoseTicks = 6;

// The result must lie between 1 and FarPoseTicks. WriteMovingPoses divides by it, and SendQueued
// forgets a mover after FarPoseTicks ticks, so a longer period could let a movement lapse before
// its turn.
uint32_t PoseTicks(const NetworkObject& object, float distance)
{
    constexpr float RiddenMetres = 4;
    constexpr float NearMetres = 120;
    // An observer without an object of its own comes in with distance 0, so it gets ownerless
    // objects at every tick and owned ones at every second tick.
    if (distance < RiddenMetres && !object.HasOwner())
        return 1;
    return distance < NearMetres ? 2 : FarPoseTicks;
}

/// A host's client shares the server's objects, and an owner does not follow its own poses.
bool FollowsPoses(const ConnectionPtr& connection, const NetworkObject& object,
                  const NetworkTransform& transform)
{
    return connection->LoadedStartScenes() && !connection->IsLocal() &&
           (transform.authority == NetworkTransform::Authority::Server ||
            object.Owner() != connection);
}

} // namespace

// Sends nothing itself. The object joins newlySpawned, and SendTick writes its state as it stands
// at the next tick, so what StartServer changes still gets into the spawn message.
void ServerSession::Spawn(NetworkObject& object, const ConnectionPtr& owner)
{
    const std::optional<int> id = FreeObjectId();
    if (!id)
        return Log::Error("{} is not spawned: every object id is taken.", object.Name());

    object.Attach(network, *id);
    AssignOwner(object, owner);
    server.objects.Add(object);
    newlySpawned.emplace_back(object);
    // Comes last, so that callbacks find the object with its id and owner, and already listed.
    object.StartServer();
}

/// Ids go round, so that one is not seen again while messages about its last holder are under way.
std::optional<int> ServerSession::FreeObjectId()
{
    // With fewer than NoObjectId objects, at least one id from 0 to NoObjectId - 1 is free, so the
    // loop below must end.
    if (server.objects.Count() >= NoObjectId)
        return std::nullopt;
    // Starts from -1, so the first id is 0. After NoObjectId - 1 it wraps to 0, and NoObjectId
    // itself is never handed out.
    do
        lastObjectId = (lastObjectId + 1) % NoObjectId;
    while (server.objects.Find(lastObjectId));
    return lastObjectId;
}

void ServerSession::Withdraw(NetworkObject& object)
{
    // An object that is not spawned, or whose id belongs to another, is left alone. A second call,
    // even from within StopServer, therefore ends here.
    if (server.objects.Find(object.id) != &object)
        return;
    server.objects.Remove(object);
    for (Peer& peer : peers) {
        // A peer that is still loading needs no message: the world it gets later no longer holds
        // this object.
        if (peer.connection->loadedStartScenes && !peer.connection->local)
            WriteMessage(peer.outbox.reliable, Message::Despawn, {}, WireId(object.id));
    }
    if (ClientSession* ownClient = network.RunningClient())
        ownClient->Withdraw(object);
    // Runs while the object still has its owner. The owner's list must let go of it before it is
    // detached.
    object.StopServer();
    AssignOwner(object, nullptr);
    object.Detach();
}

// Keeps both sides in step: the object's owner and that connection's list of objects. The old link
// goes first, so naming the same owner again does not list the object twice.
void ServerSession::AssignOwner(NetworkObject& object, const ConnectionPtr& owner)
{
    if (object.owner)
        std::erase(object.owner->objects, &object);
    // A connection without a peer here counts as no owner, which is why the lines below test
    // object.owner and not the argument.
    object.owner = FindPeer(owner) ? owner : nullptr;
    object.ownerId = object.owner ? owner->Id() : NoConnectionId;
    if (object.owner)
        owner->objects.emplace_back(object);
}

void ServerSession::SetOwner(NetworkObject& object, const ConnectionPtr& owner)
{
    AssignOwner(object, owner);
    for (Peer& peer : peers) {
        if (peer.connection->loadedStartScenes)
            WriteMessage(peer.outbox.reliable, Message::Owner, {}, WireId(object.id),
                         object.ownerId);
    }
    // Values for the owner alone were withheld from the new owner until now, so they are queued
    // again even if they have not changed.
    for (const auto& [component, value] : object.values) {
        if (component && value->replication.readers == Readers::Owner)
            value->QueueForSending();
    }
}

void ServerSession::QueueValues(NetworkObject& object)
{
    // Each object is listed once, however many of its values change. A second entry would make
    // WriteDueValues write every due value twice.
    if (std::ranges::find(changed, &object, &Ref<NetworkObject>::Get) == changed.end())
        changed.emplace_back(object);
}

void ServerSession::QueueBroadcast(const ConnectionPtr& target, uint8_t id, ByteSpan message)
{
    if (Peer* peer = FindPeer(target); peer && target->IsActive())
        WriteMessage(peer->outbox.reliable, Message::Broadcast, message, id);
}

void ServerSession::QueueCall(const ConnectionPtr& target, const NetworkObject& object,
                              const RemoteCall& call, ByteSpan arguments)
{
    // Observation is required of a named target too, so a call to a client that does not observe
    // the object is dropped.
    for (Peer& peer : peers) {
        if ((!target || peer.connection == target) && object.IsObservedBy(peer.connection))
            WriteMessage(peer.outbox.On(call.channel), Message::Call, arguments, WireId(object.id),
                         call.index);
    }
}

void ServerSession::QueuePose(NetworkObject& object, const PoseSample& sample, Channel channel)
{
    // Leaves at most one entry per object. A reliable sample also ends the wait of an earlier
    // unreliable one.
    std::erase_if(movers, [&](const Mover& mover) { return mover.id == object.id; });
    if (channel == Channel::Unreliable) {
        // Inserted in order of id. The sample is not kept: WriteMovingPoses reads the stream's
        // latest when the object's turn comes.
        movers.insert(std::ranges::upper_bound(movers, object.id, {}, &Mover::id),
                      {object.id, object, sentTicks});
        return;
    }

    for (Peer& peer : peers) {
        if (FollowsPoses(peer.connection, object, *object.transform))
            WritePose(peer.outbox.reliable, object.id, sample);
    }
}

// Without a tick, just pongs and unreliable messages leave; reliable ones wait in the outbox for
// SendTick.
void ServerSession::SendQueued(bool tick)
{
    DropClosing();
    for (Peer& peer : peers) {
        if (tick)
            SendTick(peer);
        if (const std::optional<double> sentAt = std::exchange(peer.pingSentAt, std::nullopt))
            WriteMessage(peer.outbox.unreliable, Message::Pong, {}, *sentAt, network.Time());
        // Must follow SendTick, which adds this tick's poses to the same outbox.
        Transmit(peer, Channel::Unreliable, peer.outbox.unreliable);
    }
    // The lists are shared by all peers, so they are cleared only after the last peer has been
    // served.
    if (tick) {
        newlySpawned.clear();
        ForgetSentValues();
        ++sentTicks;
        // An object that moved at tick 10 can be sent in ticks 10 to 15. When the count reaches
        // 16, the difference is 6 and the entry goes.
        std::erase_if(movers, [this](const Mover& mover) {
            return !mover.object || sentTicks - mover.movedAt >= FarPoseTicks;
        });
    }
    host->Flush();
}

void ServerSession::SendTick(Peer& peer)
{
    const ConnectionPtr& connection = peer.connection;
    peer.posesThisTick = 0;
    packet.Clear();
    // A peer still loading gets its queued messages alone. The spawns it misses are made up for by
    // needsWorld.
    if (connection->loadedStartScenes) {
        // The welcome may still be queued, and a client must know its id before it sees an owner.
        const bool wholeWorld = std::exchange(peer.needsWorld, false);
        if (wholeWorld)
            WriteMessage(packet, Message::Welcome, {}, connection->Id(), network.Time());
        for (const Ref<NetworkObject>& object :
             wholeWorld ? server.objects.ordered : newlySpawned) {
            // An object may have been withdrawn or destroyed since it was queued.
            if (object && object->IsSpawned())
                WriteSpawn(packet, *object, connection);
        }
        if (!connection->local)
            WriteDueValues(packet, connection);
        WriteMovingPoses(peer);
    }
    // Queued messages follow the spawns, so a call on a new object comes after the object itself.
    packet.Raw(peer.outbox.reliable.Bytes());
    peer.outbox.reliable.Clear();
    Transmit(peer, Channel::Reliable, packet);
}

void ServerSession::WriteSpawn(WireWriter& out, NetworkObject& object, const ConnectionPtr& reader)
{
    // This buffer is shared with WriteDueValues, so its content must be wrapped by WriteMessage
    // before the other one runs.
    body.Clear();
    body.Unsigned(WireId(object.id));
    body.Signed(object.ownerId);
    body.Text(object.sceneKey == 0 ? object.templateName : "");
    body.Unsigned(object.sceneKey);
    // While the server still glides after the owner, the last sample may never be sent again.
    const PoseStream* stream = object.transform ? object.transform->stream.get() : nullptr;
    const Pose pose =
        stream && stream->playback.Playing() ? stream->latest.pose : object.Object().WorldPose();
    WireCodec::Write(body, pose.position);
    for (const float part : {pose.rotation.x, pose.rotation.y, pose.rotation.z, pose.rotation.w})
        body.Float(part);

    // Values are written whether due or not, since the reader may have seen none of them before.
    for (const auto& [component, value] : object.values) {
        if (!component || reader->local)
            continue;
        if (value->replication.readers == Readers::All || object.owner == reader)
            value->WriteNumbered(body);
    }
    WriteMessage(out, Message::Spawn, body.Bytes());
}

void ServerSession::WriteDueValues(WireWriter& out, const ConnectionPtr& reader)
{
    body.Clear();
    for (const Ref<NetworkObject>& object : changed) {
        if (!object || !object->IsSpawned())
            continue;
        for (const auto& [component, value] : object->values) {
            // Nothing is marked as sent here, because the next peer must find the same values due.
            // ForgetSentValues does that after the last peer.
            if (component && value->DueAt(network.Time()) &&
                (value->replication.readers == Readers::All || object->owner == reader)) {
                body.Unsigned(WireId(object->id));
                value->WriteNumbered(body);
            }
        }
    }
    if (!body.Empty())
        WriteMessage(out, Message::Values, body.Bytes());
}

void ServerSession::ForgetSentValues()
{
    const double now = network.Time();
    std::erase_if(changed, [now](const Ref<NetworkObject>& object) {
        if (!object)
            return true;
        bool waiting = false;
        for (const auto& [component, value] : object->values) {
            // Marked even if no peer was allowed to read it; later readers get the value from
            // WriteSpawn or SetOwner's queueing.
            if (component && value->DueAt(now))
                value->MarkSent(now);
            // Read after MarkSent, so a value that is queued but not yet due keeps its object
            // listed for a later tick.
            waiting |= component && value->queued;
        }
        return !waiting;
    });
}

void ServerSession::WriteMovingPoses(Peer& peer)
{
    motion.Begin(network.Time());
    const Ref<NetworkObject> observer = peer.connection->FirstObject();
    for (const auto& [id, object, movedAt] : movers) {
        // An entry can outlast a Withdraw by some ticks, hence the check that the object still
        // bears the id it moved under.
        if (!object || object->id != id || !object->transform ||
            !FollowsPoses(peer.connection, *object, *object->transform))
            continue;
        const float distance = observer ? Distance(object->Position(), observer->Position()) : 0;
        const uint32_t period = PoseTicks(*object, distance);
        // Sends each movement once, at the next multiple of the period. With period 6 and a move
        // at tick 8, it goes at 12, as 12 - 8 is below 6; at 18 the difference is 10, so it is
        // skipped.
        if (sentTicks % period != 0 || sentTicks - movedAt >= period)
            continue;
        const PoseSample& sample = object->transform->stream->latest;
        if (sample.resting || sample.teleport)
            WritePose(peer.outbox.unreliable, id, sample); // The last of a flood.
        else
            motion.Add(id, sample, distance);
    }
    if (!motion.Empty())
        WriteMessage(peer.outbox.unreliable, Message::Motion, motion.Bytes());
}

void ServerSession::Transmit(Peer& peer, Channel channel, WireWriter& bytes)
{
    if (peer.slot && !bytes.Empty()) {
        // A client that has missed a reliable packet would see a wrong world from then on.
        if (!host->Send(*peer.slot, channel, bytes.Bytes()) && channel == Channel::Reliable)
            peer.connection->Disconnect();
    }
    // Cleared even when there is no slot or the send failed, so that messages do not pile up or go
    // out twice.
    bytes.Clear();
}

} // namespace Zolvan
