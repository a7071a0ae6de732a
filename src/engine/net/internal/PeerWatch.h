#pragma once

#include "engine/net/internal/Datagram.h"

namespace Zolvan {

/// Holds one peer to the limits that ENet lacks: on its silence, on what waits for it or from it,
/// and on its share of a frame. Times are real seconds.
class PeerWatch {
public:
    enum class Standing : uint8_t { Gone, Handshaking, Stranger, Member, Parting };
    enum class Ruling : uint8_t { Read, Skip, Drop };

    /// For a connection that begins now.
    PeerWatch(ENetPeer& peer, double now) : peer(&peer), startedAt(now), answeredAt(now) {}

    /// Until it is set, this is the time for the handshake.
    double timeoutSeconds = 10;

    ENetPeer& Peer() const { return *peer; }
    double StartedAt() const { return startedAt; }
    /// False for a free slot, and for one whose end ENet is about to report.
    bool IsLive() const;
    bool IsAdmitted() const { return admitted; }
    Standing CurrentStanding() const;

    void Admit() { admitted = true; }
    /// It has been told to go, and has a little while to acknowledge that.
    void BeginParting(double now);

    Ruling Judge(const Datagram& datagram, double now);
    /// Once a frame, before the socket is read. False when the peer is to be dropped.
    [[nodiscard]] bool Review(double now);

private:
    /// Packets that have come, or begun to, and cannot be delivered yet.
    struct HeldBack {
        size_t packets = 0;
        size_t bytes = 0;
    };

    HeldBack MeasureHeldBack() const;
    bool Allows(HeldBack held) const;
    void HastenResends(double now);

    ENetPeer* peer;
    double startedAt;
    /// When it last acknowledged something. One that only talks still draws copies of everything.
    double answeredAt;
    uint32_t roundTrip = 0; ///< The latest, in milliseconds.
    std::optional<double> partingSince;
    bool admitted = false;
    size_t bytesAsStranger = 0;
    size_t workThisFrame = 0;
};

} // namespace Zolvan
