#pragma once

#include "engine/net/NetworkTypes.h"
#include "engine/net/WireWriter.h"

#include <limits>
#include <memory>
#include <optional>
#include <string>

struct _ENetEvent;
struct _ENetHost;
struct _ENetPacket;

namespace Zolvan {

struct Datagram;
class PeerWatch;

/// One UDP socket with its peers, which are known by their slot. It never blocks.
///
/// Whoever connects is a stranger until it is admitted: it may send little, and when the slots run
/// out, it may lose its own to a newcomer.
class UdpHost {
public:
    struct Arrival {
        enum class Kind : uint8_t { Connected, Packet, Disconnected };

        Kind kind;
        int peer;
        uint32_t token = 0;  ///< What a connecting peer gave to `Connect`.
        ByteSpan bytes = {}; ///< Valid until the next `Poll`.
        Channel channel = Channel::Reliable;
    };

    /// A client's only peer.
    static constexpr int ServerPeer = 0;
    /// For the two sides of one process, which freeze and wake together.
    static constexpr float NoTimeout = std::numeric_limits<float>::infinity();

    /// Has room for that many admitted peers. Null when the port cannot be opened.
    static std::unique_ptr<UdpHost> Listen(uint16_t port, int members);
    /// Null when the address is not a dotted IPv4 address or there is no socket to be had.
    static std::unique_ptr<UdpHost> Connect(const std::string& address, uint16_t port,
                                            uint32_t token);

    UdpHost(_ENetHost* host, bool listening);
    UdpHost(const UdpHost&) = delete;
    UdpHost& operator=(const UdpHost&) = delete;
    /// Sends what is queued and tells the peers.
    ~UdpHost();

    uint16_t Port() const;
    /// Call it in every frame until it has nothing, which even a flood does not put off for long.
    std::optional<Arrival> Poll();
    /// False when the peer is gone or the packet is too large.
    bool Send(int peer, Channel channel, ByteSpan bytes);
    void Flush();
    void Admit(int peer);
    /// The peer is dropped once it has acknowledged nothing for this long.
    void SetTimeout(int peer, float seconds);
    void Disconnect(int peer, DisconnectMode mode);

private:
    static int Intercept(_ENetHost* host, _ENetEvent*);

    void ReviewPeers();
    /// False when there is no more to be had in this frame.
    bool Service();
    void Report(const _ENetEvent& event);
    /// True when ENet may have the datagram.
    bool Screen(const Datagram& datagram);
    bool MakeRoom();
    PeerWatch* LeastMissed();
    void Drop(PeerWatch& watch);
    void ReleasePacket();

    _ENetHost* host;
    bool listening;
    std::vector<PeerWatch> watches; ///< One for each slot.
    /// In order, so that the end of a connection is heard before its slot is used again.
    std::vector<Arrival> arrivals;
    _ENetPacket* packet = nullptr;
    /// Of this frame; nothing between frames.
    std::optional<int> readsLeft;
};

} // namespace Zolvan
