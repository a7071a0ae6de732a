#pragma once

#include "engine/net/WireWriter.h"

#include <enet/enet.h>

#include <optional>

namespace Zolvan {

/// What has come from the socket, before ENet has seen it.
struct Datagram {
    /// The slot of a datagram that asks for a new connection.
    static constexpr uint16_t NoSlot = ENET_PROTOCOL_MAXIMUM_PEER_ID;

    /// Nothing when it is too short to hold a command.
    static std::optional<Datagram> Read(ByteSpan bytes);

    /// Nothing when ENet could not have sent these commands on a link with datagrams of that size.
    std::optional<size_t> CountCommands(size_t mtu) const;

    /// When the receiver sent what this acknowledges, as the low half of its ENet time. Nothing
    /// when it acknowledges nothing; ENet puts that first.
    std::optional<uint16_t> AcknowledgedTime() const;

    uint16_t slot;
    uint8_t session;
    bool wantsAnswer;
    ByteSpan commands;
};

} // namespace Zolvan
