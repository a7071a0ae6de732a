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

inline constexpr Broadcast<TicketBroadcast> TicketMessage{1, Senders::Anyone};
inline constexpr Broadcast<TicketResponse> VerdictMessage{2, Senders::Anyone};

} // namespace Zolvan
