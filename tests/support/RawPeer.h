#pragma once

#include "support/LoopbackSocket.h"

namespace Zolvan {

/// A client that writes the transport's datagrams by hand, so it can send what no real one would.
/// It never sends anything twice by itself.
class RawPeer {
public:
    /// The commands of one datagram.
    struct Commands {
        /// What a large packet is cut into, on the link that `Knock` asks for. All versions of
        /// ENet grant it.
        static constexpr uint32_t FragmentBytes = 1364;

        struct Piece {
            bool reliable = true;
            uint16_t packet = 1; ///< The sequence number of the whole.
            uint32_t count = 0;
            uint32_t wholeBytes = 0;
            uint16_t bytes = FragmentBytes;
        };

        Commands& Reliable(uint8_t channel, uint16_t number, ByteSpan packet = {});
        /// An empty packet, which is due once the reliable packet `after` has come.
        Commands& Unreliable(uint8_t channel, uint16_t after, uint16_t number);
        /// The first fragment of a large packet.
        Commands& Fragment(uint8_t channel, Piece piece);

        WireWriter bytes;
    };

    explicit RawPeer(uint16_t serverPort) : serverPort(serverPort) {}

    /// Sends the first datagram of a new handshake, and forgets any earlier connection.
    void Knock();
    /// Reads what has come and acknowledges it, which also completes the handshake.
    void Answer();
    bool Connected() const { return connected; }
    /// The server has said goodbye since the last knock.
    bool Dropped() const { return dropped; }

    /// Sends the next reliable packet.
    void Say(ByteSpan packet);
    /// Sends commands behind the header of this connection.
    void Send(ByteSpan commands) const;
    void SendBare(ByteSpan datagram) const { socket.Send(serverPort, datagram); }

private:
    void Answer(ByteSpan datagram);

    LoopbackSocket socket;
    uint16_t serverPort;
    uint32_t connectId = 0;
    uint16_t address = 0; ///< The slot and session that the server gave it.
    uint16_t said = 0;
    bool connected = false;
    bool dropped = false;
};

} // namespace Zolvan
