#pragma once

#include "engine/net/Broadcast.h"

#include <string>

namespace Zolvan {

/// The first thing a client says.
struct TicketBroadcast {
    std::string Ticket;
};
BOOST_DESCRIBE_STRUCT(TicketBroadcast, (), (Ticket))

/// The server's verdict, sent once.
struct TicketResponse {
    bool Passed = false;
};
BOOST_DESCRIBE_STRUCT(TicketResponse, (), (Passed))

/// Goes ahead of either, so that two builds that would misread each other part there. These three
/// must therefore stay as they are.
struct WireBroadcast {
    uint64_t Fingerprint = 0;
};
BOOST_DESCRIBE_STRUCT(WireBroadcast, (), (Fingerprint))

inline constexpr Broadcast<TicketBroadcast> TicketMessage{1, Senders::Anyone};
inline constexpr Broadcast<TicketResponse> VerdictMessage{2, Senders::Anyone};
inline constexpr Broadcast<WireBroadcast> WireMessage{3, Senders::Anyone};

} // namespace Zolvan
