#pragma once

#include "engine/net/NetworkTypes.h"
#include "engine/net/WireWriter.h"

#include <memory>
#include <optional>
#include <string>

struct _ENetHost;
struct _ENetPacket;

namespace Zolvan {

/// One UDP socket with its peers, which are known by their slot. It never blocks.
class UdpHost {
public:
    struct Arrival {
        enum class Kind : uint8_t { Connected, Packet, Disconnected };

        Kind kind;
        int peer;
        uint32_t token; ///< What a connecting peer gave to `Connect`.
        ByteSpan bytes; ///< Valid until the next `Poll`.
        Channel channel;
    };

    /// A client's only peer.
    static constexpr int ServerPeer = 0;

    /// Null when the port cannot be opened.
    static std::unique_ptr<UdpHost> Listen(uint16_t port, int peerLimit);
    /// Null when the address is not a dotted IPv4 address or there is no socket to be had.
    static std::unique_ptr<UdpHost> Connect(const std::string& address, uint16_t port,
                                            uint32_t token);

    explicit UdpHost(_ENetHost* host);
    UdpHost(const UdpHost&) = delete;
    UdpHost& operator=(const UdpHost&) = delete;
    /// Sends what is queued and tells the peers.
    ~UdpHost();

    uint16_t Port() const;
    std::optional<Arrival> Poll();
    /// False when the peer is gone or the packet is too large.
    bool Send(int peer, Channel channel, ByteSpan bytes);
    void Flush();
    void SetTimeout(int peer, float seconds);
    void Disconnect(int peer, DisconnectMode mode);

private:
    void ReleasePacket();

    _ENetHost* host;
    _ENetPacket* packet = nullptr;
};

} // namespace Zolvan
