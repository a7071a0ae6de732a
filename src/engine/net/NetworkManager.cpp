/*
 * Drives both network sides from two steps of the frame. The incoming step moves the shared clock,
 * polls the server and then the client, places transforms and runs the ticks that are due. The
 * outgoing step publishes transforms if a tick ran and lets the running sessions send. The two
 * steps share `tickedThisFrame`, and a side counts as running while it has a session.
 */
#include "engine/net/NetworkManager.h"

#include "engine/net/NetworkAuthenticator.h"
#include "engine/net/NetworkClock.h"
#include "engine/net/NetworkTransform.h"
#include "engine/net/internal/ClientSession.h"
#include "engine/net/internal/GlobalScenes.h"
#include "engine/net/internal/Goodbye.h"
#include "engine/net/internal/ServerSession.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Objects.h"

#include <algorithm>

namespace Zolvan {
namespace {

/// A frame that comes this much early still takes its tick, so 30 frames a second get one each.
constexpr double TickSlackSeconds = NetworkClock::TickSeconds / 4;
/// Ticks that a stall missed beyond these are not made up for.
constexpr int MostTicksPerFrame = 3;
/// A client's clock runs at most this share fast or slow to meet the server's.
constexpr double ClockSlew = 0.02;
/// A clock that is off by more is set at once.
constexpr double ClockSnapSeconds = 0.2;

} // namespace

NetworkManager::NetworkManager() : scenes(std::make_unique<GlobalScenes>()) {}

NetworkManager::~NetworkManager() = default;

Ref<NetworkManager> NetworkManager::Active()
{
    static Ref<NetworkManager> oldest;
    // The search is repeated only when the remembered manager is gone.
    if (!oldest)
        oldest = Zolvan::Objects::FindFirst<NetworkManager>();
    return oldest;
}

UdpTransport& NetworkManager::Transport()
{
    return Object().GetOrAdd<UdpTransport>();
}

const SpawnedObjects& NetworkManager::Objects() const
{
    return RunningServer() ? server.Objects() : client.Objects();
}

void NetworkManager::OnCreated()
{
    time = Clock::Unscaled();
    FrameLoop::On(FramePhase::NetworkIn).Subscribe(*this, &NetworkManager::ReceiveAndTick);
    FrameLoop::On(FramePhase::NetworkOut).Subscribe(*this, &NetworkManager::SendQueued);
}

void NetworkManager::OnStarted()
{
    PrepareAuthenticator();
}

void NetworkManager::OnDestroyed()
{
    client.EndSession();
    server.EndSession();
    // The states are set directly rather than announced, so this line raises no `StateChanged`.
    client.state = server.state = ConnectionState::Stopped;
}

void NetworkManager::PrepareAuthenticator()
{
    // Both `OnStarted` and `NetworkServer::Start` come here, in either order. This check keeps the
    // subscription and `InitializeOnce` from happening twice.
    if (authenticator)
        return;
    authenticator = Get<NetworkAuthenticator>();
    if (!authenticator)
        return;
    authenticator->OnAuthenticationResult.Subscribe(*this, [this](ConnectionPtr who, bool passed) {
        // The session is looked up when the result arrives, so a result that comes after the
        // server stopped is dropped.
        if (ServerSession* session = RunningServer())
            session->Authenticate(who, passed);
    });
    authenticator->InitializeOnce(*this);
}

void NetworkManager::ReceiveAndTick()
{
    // The clock moves first, so that whatever the polls handle already sees this frame's time.
    AdvanceClock();
    server.Poll();
    client.Poll();
    const double now = Clock::Unscaled();
    if (!RunningServer() && !RunningClient()) {
        // While idle the due time keeps up with the present, so a session that starts later has no
        // backlog of ticks.
        nextTickAt = now;
        return;
    }

    FollowPoses();
    // After a stall at `now` = 10.0 with a tick due since 9.5, the due time jumps to 9.933. The
    // loop then runs ticks for 9.933, 9.967 and 10.0, and the next is due at 10.033.
    nextTickAt = std::max(nextTickAt, now - (MostTicksPerFrame - 1) * NetworkClock::TickSeconds);
    for (; nextTickAt <= now + TickSlackSeconds; nextTickAt += NetworkClock::TickSeconds)
        RunTick();
}

void NetworkManager::AdvanceClock()
{
    // Where a server runs, its own clock is the reference, so a host never follows its client
    // side.
    const ClientSession* follower = RunningServer() ? nullptr : RunningClient();
    if (const std::optional<double> wanted =
            follower ? follower->ServerClockOffset() : std::nullopt) {
        const double error = *wanted - clockOffset;
        const double limit = ClockSlew * Clock::UnscaledDelta();
        // An error of 0.05 s in a frame of 0.02 s moves the offset by only 0.0004 s, so the gap
        // closes over about 2.5 s. An error of 0.3 s is taken in one step.
        clockOffset +=
            std::abs(error) > ClockSnapSeconds ? error : std::clamp(error, -limit, limit);
    }
    time = Clock::Unscaled() + clockOffset;
}

void NetworkManager::RunTick()
{
    ++localTick;
    tickedThisFrame = true;
    Ticked.Raise();
    // Callbacks may spawn or despawn objects, which would disturb a walk over the table itself.
    // The copy can hold objects destroyed on the way, hence the check below.
    walk.assign(Objects().begin(), Objects().end());
    for (const Ref<NetworkObject>& object : walk) {
        if (object)
            object->Notify(&NetworkComponent::OnNetworkTick);
    }
}

void NetworkManager::FollowPoses()
{
    for (const Ref<NetworkObject>& object : Objects()) {
        if (object->transform)
            object->transform->Follow(time);
    }
}

void NetworkManager::SendQueued()
{
    // The flag is read and cleared together, so transforms publish once per frame even when
    // several ticks ran.
    const bool tick = std::exchange(tickedThisFrame, false);
    for (const Ref<NetworkObject>& object : Objects()) {
        if (tick && object->transform)
            object->transform->Publish();
    }
    if (ServerSession* session = RunningServer())
        session->SendQueued(tick);
    if (ClientSession* session = RunningClient())
        session->SendQueued();
    Goodbye::RepeatLingering();
}

} // namespace Zolvan
