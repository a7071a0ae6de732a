/*
 * Talks to the server over a real socket, so that datagrams pass through its transport. The peer
 * and the arena share one thread of control: the peer sends, and the arena must then step before
 * the server reads. Dial sets up the connection that Send uses, and CheckServer tries the
 * handshake with a separate peer.
 */
#include "hostile/Wire.h"

#include "engine/net/WireFingerprint.h"
#include "engine/net/internal/Protocol.h"
#include "game/session/connection/GameTicketAuthenticator.h"
#include "game/session/connection/TicketMessages.h"

namespace Zolvan::Hostile {
namespace {

/// Few enough for the server's socket to hold.
constexpr int DatagramsPerFrame = 128;

} // namespace

void Wire::Dial(const std::optional<std::string>& ticket)
{
    // The character may still be held by the last connection.
    if (ticket)
        arena.Empty();
    peer.Answer();
    Connect(peer);
    // Without a ticket the peer stays connected but not admitted.
    if (!ticket)
        return;

    WireWriter packet;
    WriteMessage(packet, Message::Broadcast, {}, WireMessage.id, WireFingerprint::Ours());
    WriteMessage(packet, Message::Broadcast, {}, TicketMessage.id,
                 std::string(GameTicketAuthenticator::WirePrefix) + *ticket);
    peer.Say(packet.Bytes());
    arena.StepUntil(
        [this] {
            return std::ranges::any_of(arena.Server().Connections(),
                                       &NetworkConnection::IsAuthenticated);
        },
        "a ticket that came by the transport is not accepted");
}

void Wire::Send(ByteSpan commands, int times, size_t countdownAt)
{
    peer.Answer();
    if (!peer.Connected() || peer.Dropped())
        Dial();

    // A copy, since the countdown changes the bytes between datagrams.
    std::vector<uint8_t> bytes(commands.begin(), commands.end());
    for (int sent = 1; sent <= times; ++sent) {
        peer.Send(bytes);
        // A borrow from the high byte, which comes first: 01 00 becomes 00 FF. An offset without
        // two bytes left in the commands changes nothing.
        if (countdownAt + 1 < bytes.size() && bytes[countdownAt + 1]-- == 0)
            --bytes[countdownAt];
        // 300 datagrams are read in steps after the 128th, the 256th and the last.
        if (sent % DatagramsPerFrame == 0 || sent == times)
            arena.Step();
    }
}

void Wire::SendBare(ByteSpan datagram)
{
    peer.SendBare(datagram);
    arena.Step();
}

void Wire::CheckServer()
{
    RawPeer newcomer(arena.Server().Port());
    Connect(newcomer);
}

void Wire::Connect(RawPeer& who)
{
    who.Knock();
    arena.StepUntil([&] { return who.Answer(), who.Connected(); }, "a newcomer is not answered");
    // One more step lets the server read the peer's last answer.
    arena.Step();
}

} // namespace Zolvan::Hostile
