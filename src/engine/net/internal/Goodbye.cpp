/*
 * Builds an ENet disconnect datagram by hand, so that a connection can be ended without ENet's own
 * host or peer. `To` copies the address and ids out of the peer while it exists; `Send` needs just
 * these and a socket. `Linger` hands the socket to a shared list, and `RepeatLingering` works that
 * off, closes the socket after the last repeat and drops the entry.
 */
#include "engine/net/internal/Goodbye.h"

#include "engine/core/Clock.h"

#include <vector>

namespace Zolvan {
namespace {

constexpr uint8_t ControlChannel = 0xFF;
constexpr int Repeats = 30;
constexpr double RepeatSeconds = 0.1;

struct Lingering {
    Goodbye goodbye;
    ENetSocket socket;
    double due = 0; ///< Real seconds.
    int repeatsLeft = Repeats;
};

std::vector<Lingering>& AllLingering()
{
    static auto& all = *new std::vector<Lingering>; // A client may end in a static destructor.
    return all;
}

} // namespace

Goodbye Goodbye::To(const ENetPeer& peer)
{
    return {peer.address, peer.outgoingPeerID, peer.outgoingSessionID};
}

void Goodbye::Send(ENetSocket socket, int copies) const
{
    // No sent-time flag is set, so the command follows these two bytes directly.
    uint16_t head = htons(slot | session << ENET_PROTOCOL_HEADER_SESSION_SHIFT);
    ENetProtocolDisconnect command{{ENET_PROTOCOL_COMMAND_DISCONNECT, ControlChannel, 0}, 0};
    command.header.command |= ENET_PROTOCOL_COMMAND_FLAG_UNSEQUENCED;
    const ENetBuffer parts[] = {{.data = &head, .dataLength = sizeof head},
                                {.data = &command, .dataLength = sizeof command}};
    for (int i = 0; i < copies; ++i)
        enet_socket_send(socket, &address, parts, std::size(parts));
}

void Goodbye::Linger(ENetSocket socket) const
{
    AllLingering().push_back({*this, socket, Clock::Real() + RepeatSeconds});
}

void Goodbye::RepeatLingering()
{
    for (Lingering& each : AllLingering()) {
        if (Clock::Real() < each.due)
            continue;
        each.goodbye.Send(each.socket);
        each.due = Clock::Real() + RepeatSeconds;
        if (--each.repeatsLeft == 0)
            enet_socket_destroy(each.socket);
    }
    // After the loop, since erasing inside it would upset the iteration.
    std::erase_if(AllLingering(), [](const Lingering& each) { return each.repeatsLeft == 0; });
}

} // namespace Zolvan
