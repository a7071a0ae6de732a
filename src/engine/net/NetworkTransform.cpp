/*
 * Carries an object's pose between its scene object and the network through one stream, which
 * holds the last sample and the playback. On the driving peer, Publish compares the current pose
 * with that sample and hands any news to the server or client session. On a following peer, Take
 * feeds arriving samples into the playback and Follow places the object from it.
 */
#include "engine/net/NetworkTransform.h"

#include "engine/net/internal/ClientSession.h"
#include "engine/net/internal/PoseStream.h"
#include "engine/net/internal/ServerSession.h"

namespace Zolvan {
namespace {

/// An object counts as resting after this long without a change. It outlasts a physics step.
constexpr double RestSeconds = 0.05;

} // namespace

NetworkTransform::NetworkTransform() : stream(std::make_unique<PoseStream>()) {}

NetworkTransform::~NetworkTransform() = default;

void NetworkTransform::SetSynchronizing(bool on)
{
    // Setting the current state again does nothing. A real change drops the buffered samples, and
    // switching on makes the next send a teleport.
    if (std::exchange(synchronizing, on) == on)
        return;
    stream->playback.Clear();
    stream->teleportPending = on;
}

void NetworkTransform::Teleport()
{
    stream->teleportPending = true;
}

void NetworkTransform::SendNow()
{
    if (synchronizing && Drives())
        Send(true, Channel::Reliable);
}

void NetworkTransform::TeleportNow()
{
    Teleport();
    SendNow();
}

bool NetworkTransform::Drives() const
{
    // Owner authority with owner id -1 falls through to the server test.
    return authority == Authority::Owner && OwnerId() != NoConnectionId ? IsOwner() : IsServer();
}

void NetworkTransform::OnNetworkStarted()
{
    *stream = {};
    stream->latest.pose = PoseSample::Quantised(Object().WorldPose());
}

bool NetworkTransform::Take(const PoseSample& sample)
{
    if (Drives())
        return false;
    if (synchronizing) {
        if (!stream->playback.Add(sample, Object().WorldPose(), Network()->Time()))
            return false;
        // A call that follows in the same packet must find the object in its new place.
        if (sample.teleport)
            Object().SetPose(sample.pose);
    }
    // Recorded even while synchronizing is off.
    stream->latest = sample;
    return true;
}

void NetworkTransform::Follow(double now)
{
    const std::optional<Pose> pose = stream->playback.Advance(now);
    if (pose && !Drives())
        Object().SetPose(*pose);
}

void NetworkTransform::Publish()
{
    if (!synchronizing || !Drives())
        return;

    const PoseSample& latest = stream->latest;
    // A pending teleport comes first, since it must go out even when the pose has not changed. The
    // last branch ends a movement: with the last sample at 10.00 and the pose unchanged at 10.06,
    // one reliable resting sample goes out, and its flag stops repeats.
    if (stream->teleportPending)
        Send(true, Channel::Reliable);
    else if (PoseSample::Quantised(Object().WorldPose()) != latest.pose)
        Send(false, Channel::Unreliable);
    else if (!latest.resting && Network()->Time() - latest.time > RestSeconds)
        Send(true, Channel::Reliable);
}

void NetworkTransform::Send(bool resting, Channel channel)
{
    const Pose pose = Object().WorldPose();
    // Returning before the exchange below keeps a pending teleport for the next finite pose.
    if (!pose.IsFinite())
        return;

    const NetworkManager& network = *Network();
    stream->latest = {PoseSample::Quantised(pose), network.Time(),
                      std::exchange(stream->teleportPending, false), resting};
    if (IsServer())
        network.RunningServer()->QueuePose(*NetObject(), stream->latest, channel);
    else
        network.RunningClient()->QueuePose(*NetObject(), stream->latest, channel);
}

} // namespace Zolvan
