#pragma once

#include <enet/enet.h>

#include <cstdint>

namespace Zolvan {

/// The datagram that ends a connection, from a side that will not be there to hear an answer. It
/// is repeated instead.
struct Goodbye {
    static Goodbye To(const ENetPeer& peer);

    /// Once a frame, for those that linger.
    static void RepeatLingering();

    void Send(ENetSocket socket, int copies = 1) const;
    /// Goes on sending for a few seconds, in case the link is down just now, and closes the socket.
    void Linger(ENetSocket socket) const;

    ENetAddress address;
    /// As the receiver knows the connection.
    uint16_t slot;
    uint8_t session;
};

} // namespace Zolvan
