/*
 * Examines a raw datagram by ENet's own layout: `Read` splits off the header, and the other
 * methods walk or peek at the commands behind it. `commands` is a view, so the bytes given to
 * `Read` must outlive the result.
 */
#include "engine/net/internal/Datagram.h"

#include <cstring>

namespace Zolvan {
namespace {

/// ENet believes a fragment about the size of the whole and the number of pieces. It would deliver
/// a packet with holes, and whatever was in that memory before.
bool FitsItsPacket(const ENetProtocolSendFragment& fragment, size_t mtu)
{
    // What a full fragment carries. `mtu` must be larger than both headers together, or the
    // unsigned subtraction wraps or leaves 0 to divide by.
    const uint64_t step = mtu - sizeof(ENetProtocolHeader) - sizeof(ENetProtocolSendFragment);
    const uint64_t whole = ntohl(fragment.totalLength);
    const uint64_t offset = ntohl(fragment.fragmentOffset);
    // With a step of 1000 and a whole of 2500 there must be 3 pieces, at 0, 1000 and 2000, and the
    // last holds 500 bytes.
    return ntohl(fragment.fragmentCount) == (whole + step - 1) / step &&
           offset == ntohl(fragment.fragmentNumber) * step && offset < whole &&
           ntohs(fragment.dataLength) == std::min(step, whole - offset);
}

/// The bytes that follow the command; nothing when it is forged.
std::optional<size_t> PayloadOf(const ENetProtocol& command, size_t mtu)
{
    switch (command.header.command & ENET_PROTOCOL_COMMAND_MASK) {
    case ENET_PROTOCOL_COMMAND_SEND_RELIABLE:
        return ntohs(command.sendReliable.dataLength);
    case ENET_PROTOCOL_COMMAND_SEND_UNRELIABLE:
        return ntohs(command.sendUnreliable.dataLength);
    case ENET_PROTOCOL_COMMAND_SEND_UNSEQUENCED:
        return ntohs(command.sendUnsequenced.dataLength);
    case ENET_PROTOCOL_COMMAND_SEND_FRAGMENT:
    case ENET_PROTOCOL_COMMAND_SEND_UNRELIABLE_FRAGMENT:
        if (!FitsItsPacket(command.sendFragment, mtu))
            return std::nullopt;
        return ntohs(command.sendFragment.dataLength);
    default:
        // The other commands have nothing behind their fixed part.
        return 0;
    }
}

} // namespace

std::optional<Datagram> Datagram::Read(ByteSpan bytes)
{
    // Measured with the longer header, so there are enough bytes to step over whether or not a
    // sent time is present.
    if (bytes.size() < sizeof(ENetProtocolHeader) + sizeof(ENetProtocolCommandHeader))
        return std::nullopt;

    const int head = bytes[0] << 8 | bytes[1];
    const int session =
        (head & ENET_PROTOCOL_HEADER_SESSION_MASK) >> ENET_PROTOCOL_HEADER_SESSION_SHIFT;
    const bool timed = head & ENET_PROTOCOL_HEADER_FLAG_SENT_TIME;
    return Datagram{static_cast<uint16_t>(head & NoSlot), static_cast<uint8_t>(session), timed,
                    bytes.subspan(timed ? sizeof(ENetProtocolHeader) : sizeof(uint16_t))};
}

std::optional<size_t> Datagram::CountCommands(size_t mtu) const
{
    size_t count = 0;
    for (ByteSpan rest = commands; !rest.empty(); ++count) {
        // Comes before the size lookup, because ENet's table has entries only up to this count.
        if ((rest[0] & ENET_PROTOCOL_COMMAND_MASK) >= ENET_PROTOCOL_COMMAND_COUNT)
            return std::nullopt;
        const size_t size = enet_protocol_command_size(rest[0]);
        if (size == 0 || size > rest.size() || count == ENET_PROTOCOL_MAXIMUM_PACKET_COMMANDS)
            return std::nullopt;

        ENetProtocol command;
        // Copied because the bytes may not be aligned for the struct. Only the first `size` bytes
        // are filled, which cover the fields of this kind of command.
        std::memcpy(&command, rest.data(), size);
        const std::optional<size_t> payload = PayloadOf(command, mtu);
        if (!payload || size + *payload > rest.size())
            return std::nullopt;
        rest = rest.subspan(size + *payload);
    }
    return count;
}

std::optional<uint16_t> Datagram::AcknowledgedTime() const
{
    ENetProtocolAcknowledge first;
    if (commands.size() < sizeof first)
        return std::nullopt;
    std::memcpy(&first, commands.data(), sizeof first);
    if ((first.header.command & ENET_PROTOCOL_COMMAND_MASK) != ENET_PROTOCOL_COMMAND_ACKNOWLEDGE)
        return std::nullopt;
    return ntohs(first.receivedSentTime);
}

} // namespace Zolvan
