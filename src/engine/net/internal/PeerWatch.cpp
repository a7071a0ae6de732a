#include "engine/net/internal/PeerWatch.h"

#include <enet/time.h>

namespace Zolvan {
namespace {

constexpr double PartingSeconds = 10;

/// A minute without a link leaves 1,800 ticks to catch up on, and the first of them may be lost.
constexpr size_t MostHeldPackets = 2048;
constexpr size_t MostHeldBytes = 4 << 20;
constexpr size_t MostUnacknowledged = 4096;
/// A stranger has a ticket to present and pings to answer, and there may be a thousand strangers.
constexpr size_t MostHeldPacketsOfStranger = 16;
constexpr size_t MostBytesOfStranger = 16 << 10;

/// Work is counted in steps along the held-back packets, all of which ENet may walk for a command.
/// What a peer sends beyond its share of a frame is lost, as if on the way.
constexpr size_t WorkOfCommand = 1000;
constexpr size_t MostWorkPerFrame = 1000 * WorkOfCommand;

/// ENet doubles the delay of a resend without end. These cap it, in milliseconds, but for a link
/// that is slower than the first.
constexpr enet_uint32 LongestResendDelay = 400;
constexpr enet_uint32 LongestResendDelayInSilence = 2000;
constexpr double SilenceSeconds = 5;

/// An item of ENet's lists begins with its node.
template <class Item>
void ForEach(ENetList& list, auto visit)
{
    for (ENetListNode* node = enet_list_begin(&list); node != enet_list_end(&list);
         node = enet_list_next(node))
        visit(*reinterpret_cast<Item*>(node));
}

size_t CountUnacknowledged(ENetPeer& peer)
{
    size_t count =
        enet_list_size(&peer.outgoingCommands) + enet_list_size(&peer.sentReliableCommands);
#if ENET_VERSION >= ENET_VERSION_CREATE(1, 3, 18)
    count += enet_list_size(&peer.outgoingSendReliableCommands);
#endif
    return count;
}

} // namespace

bool PeerWatch::IsLive() const
{
    return peer->state != ENET_PEER_STATE_DISCONNECTED && peer->state != ENET_PEER_STATE_ZOMBIE;
}

PeerWatch::Standing PeerWatch::CurrentStanding() const
{
    if (!IsLive())
        return Standing::Gone;
    if (partingSince)
        return Standing::Parting;
    if (admitted)
        return Standing::Member;
    return peer->state == ENET_PEER_STATE_CONNECTED ? Standing::Stranger : Standing::Handshaking;
}

void PeerWatch::BeginParting(double now)
{
    partingSince = partingSince.value_or(now);
}

PeerWatch::Ruling PeerWatch::Judge(const Datagram& datagram, double now)
{
    if (workThisFrame > MostWorkPerFrame)
        return Ruling::Skip;
    if (!admitted)
        bytesAsStranger += datagram.commands.size();

    const std::optional<size_t> commands = datagram.CountCommands(peer->mtu);
    const HeldBack held = MeasureHeldBack();
    if (!commands || !Allows(held) || bytesAsStranger > MostBytesOfStranger)
        return Ruling::Drop;
    workThisFrame += *commands * (WorkOfCommand + held.packets);
    if (const std::optional<uint16_t> sentAt = datagram.AcknowledgedTime()) {
        answeredAt = now;
        roundTrip = static_cast<uint16_t>(enet_time_get() - *sentAt);
    }
    return Ruling::Read;
}

bool PeerWatch::Review(double now)
{
    workThisFrame = 0;
    HastenResends(now);

    const bool late = now - answeredAt >= timeoutSeconds ||
                      (partingSince && now - *partingSince >= PartingSeconds);
    return !late && CountUnacknowledged(*peer) <= MostUnacknowledged && Allows(MeasureHeldBack());
}

PeerWatch::HeldBack PeerWatch::MeasureHeldBack() const
{
    HeldBack held;
    const auto add = [&held](const ENetIncomingCommand& command) {
        ++held.packets;
        held.bytes += command.packet->dataLength;
    };
    for (ENetChannel& channel : std::span(peer->channels, peer->channelCount)) {
        ForEach<ENetIncomingCommand>(channel.incomingReliableCommands, add);
        ForEach<ENetIncomingCommand>(channel.incomingUnreliableCommands, add);
    }
    return held;
}

bool PeerWatch::Allows(HeldBack held) const
{
    return admitted
               ? held.packets <= MostHeldPackets && held.bytes <= MostHeldBytes
               : held.packets <= MostHeldPacketsOfStranger && held.bytes <= MostBytesOfStranger;
}

void PeerWatch::HastenResends(double now)
{
    // A copy that leaves before an answer can be here only keeps the queue of a slow link full.
    // ENet's average is no measure of that: a single late answer raises it for many seconds.
    const enet_uint32 longest = now - answeredAt < SilenceSeconds
                                    ? std::max(LongestResendDelay, roundTrip * 3 / 2)
                                    : LongestResendDelayInSilence;
    ForEach<ENetOutgoingCommand>(peer->sentReliableCommands, [&](ENetOutgoingCommand& command) {
        command.roundTripTimeout = std::min(command.roundTripTimeout, longest);
        const enet_uint32 due = command.sentTime + command.roundTripTimeout;
        if (ENET_TIME_LESS(due, peer->nextTimeout))
            peer->nextTimeout = due;
    });
}

} // namespace Zolvan
