#pragma once

#include "hostile/Arena.h"
#include "support/RawPeer.h"

namespace Zolvan::Hostile {

/// The attacker's own socket, whose datagrams go through the server's transport.
class Wire {
public:
    explicit Wire(Arena& arena) : arena(arena), peer(arena.Server().Port()) {}

    /// Connects anew, and waits to be admitted when there is a ticket.
    void Dial(const std::optional<std::string>& ticket = {});
    /// Sends the commands that many times, dialling first if need be. The two bytes at the offset
    /// fall by one from each datagram to the next, as sequence numbers might.
    void Send(ByteSpan commands, int times, size_t countdownAt);
    void SendBare(ByteSpan datagram);
    /// It is a fault when the server no longer shakes hands with a newcomer.
    void CheckServer();

private:
    void Connect(RawPeer& who);

    Arena& arena;
    RawPeer peer;
};

} // namespace Zolvan::Hostile
