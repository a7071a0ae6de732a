/*
 * Speaks the ENet protocol by hand over a loopback socket, so a test can send a server commands of
 * its own making. Knock starts a fresh connection, Answer reads the replies, learns the address
 * and acknowledges, and Say then sends reliable packets under it. Commands are laid end to end in
 * a writer, and Send puts the datagram header before them.
 */
#include "support/RawPeer.h"

#include "engine/core/Random.h"

#include <enet/enet.h>

#include <cstring>

namespace Zolvan {
namespace {

constexpr uint8_t NoChannel = 0xFF;
constexpr uint8_t AnySession = 0xFF;
constexpr uint8_t Acknowledged = ENET_PROTOCOL_COMMAND_FLAG_ACKNOWLEDGE;

// Copies the bytes as they lie in memory, so lengths and numbers must already be in network order.
template <class Plain>
void Append(WireWriter& out, const Plain& plain)
{
    out.Raw({reinterpret_cast<const uint8_t*>(&plain), sizeof plain});
}

ENetProtocolCommandHeader Head(int kind, uint8_t channel, uint16_t number)
{
    return {uint8_t(kind), channel, htons(number)};
}

} // namespace

RawPeer::Commands& RawPeer::Commands::Reliable(uint8_t channel, uint16_t number, ByteSpan packet)
{
    const auto head = Head(ENET_PROTOCOL_COMMAND_SEND_RELIABLE | Acknowledged, channel, number);
    Append(bytes, ENetProtocolSendReliable{head, htons(uint16_t(packet.size()))});
    bytes.Raw(packet);
    return *this;
}

// The header carries the reliable packet that this one follows; its own number comes after, with a
// length of 0.
RawPeer::Commands& RawPeer::Commands::Unreliable(uint8_t channel, uint16_t after, uint16_t number)
{
    const auto head = Head(ENET_PROTOCOL_COMMAND_SEND_UNRELIABLE, channel, after);
    Append(bytes, ENetProtocolSendUnreliable{head, htons(number), 0});
    return *this;
}

RawPeer::Commands& RawPeer::Commands::Fragment(uint8_t channel, Piece piece)
{
    const auto head =
        piece.reliable
            ? Head(ENET_PROTOCOL_COMMAND_SEND_FRAGMENT | Acknowledged, channel, piece.packet)
            : Head(ENET_PROTOCOL_COMMAND_SEND_UNRELIABLE_FRAGMENT, channel, 0);
    // This is the first piece, number 0 at offset 0; the count and the whole length are whatever
    // the caller claims.
    Append(bytes, ENetProtocolSendFragment{head, htons(piece.packet), htons(piece.bytes),
                                           htonl(piece.count), 0, htonl(piece.wholeBytes), 0});
    bytes.Raw(std::vector<uint8_t>(piece.bytes));
    return *this;
}

void RawPeer::Knock()
{
    // The server ignores an id that it knows from this port, which an earlier peer may have had.
    static Random ids("connect ids");
    connectId = uint32_t(ids.Next());
    // No id has been assigned yet, which ENet marks with the highest one.
    address = ENET_PROTOCOL_MAXIMUM_PEER_ID;
    said = 0;
    connected = dropped = false;

    ENetProtocolConnect connect{};
    connect.header = Head(ENET_PROTOCOL_COMMAND_CONNECT | Acknowledged, NoChannel, 1);
    connect.incomingSessionID = connect.outgoingSessionID = AnySession;
    // Just enough for the headers and one fragment of FragmentBytes.
    connect.mtu = htonl(Commands::FragmentBytes + sizeof(ENetProtocolHeader) +
                        sizeof(ENetProtocolSendFragment));
    connect.windowSize = htonl(ENET_PROTOCOL_MAXIMUM_WINDOW_SIZE);
    connect.channelCount = htonl(2);
    // Stays in host order, because it only comes back unchanged to be compared in Answer.
    connect.connectID = connectId;
    WireWriter commands;
    Append(commands, connect);
    Send(commands.Bytes());
}

void RawPeer::Answer()
{
    while (const std::optional<LoopbackSocket::Received> datagram = socket.Receive())
        Answer(datagram->bytes);
}

void RawPeer::Answer(ByteSpan datagram)
{
    ENetProtocolHeader header;
    std::memcpy(&header, datagram.data(), sizeof header);
    const bool timed = ntohs(header.peerID) & ENET_PROTOCOL_HEADER_FLAG_SENT_TIME;

    WireWriter answers;
    // Without the sent-time flag the header ends after the 2-byte peer id, and the commands begin
    // there.
    for (size_t at = timed ? sizeof header : sizeof header.peerID; at < datagram.size();) {
        ENetProtocol command{};
        const size_t size = enet_protocol_command_size(datagram[at]);
        std::memcpy(&command, &datagram[at], size);
        at += size;

        switch (command.header.command & ENET_PROTOCOL_COMMAND_MASK) {
        case ENET_PROTOCOL_COMMAND_VERIFY_CONNECT:
            // A reply to an earlier Knock carries another id and must not count as this
            // connection.
            if (command.verifyConnect.connectID != connectId)
                break;
            connected = true;
            // Session 1 and peer 5 become 1 << 12 | 5 = 4101.
            address = ntohs(command.verifyConnect.outgoingPeerID) |
                      command.verifyConnect.outgoingSessionID << ENET_PROTOCOL_HEADER_SESSION_SHIFT;
            break;
        case ENET_PROTOCOL_COMMAND_DISCONNECT:
            dropped |= connected;
            break;
        case ENET_PROTOCOL_COMMAND_SEND_RELIABLE:
            // The payload follows its command and must be stepped over to reach the next one.
            at += ntohs(command.sendReliable.dataLength);
            break;
        case ENET_PROTOCOL_COMMAND_SEND_UNRELIABLE:
            at += ntohs(command.sendUnreliable.dataLength);
            break;
        case ENET_PROTOCOL_COMMAND_SEND_FRAGMENT:
        case ENET_PROTOCOL_COMMAND_SEND_UNRELIABLE_FRAGMENT:
            at += ntohs(command.sendFragment.dataLength);
            break;
        }
        if (command.header.command & Acknowledged) {
            const auto head = Head(ENET_PROTOCOL_COMMAND_ACKNOWLEDGE, command.header.channelID, 0);
            // The number and the sent time go back as they came, already in network order.
            const uint16_t number = command.header.reliableSequenceNumber;
            Append(answers, ENetProtocolAcknowledge{head, number, header.sentTime});
        }
    }
    if (!answers.Empty())
        Send(answers.Bytes());
}

void RawPeer::Say(ByteSpan packet)
{
    Send(Commands().Reliable(0, ++said, packet).bytes.Bytes());
}

void RawPeer::Send(ByteSpan commands) const
{
    WireWriter datagram;
    // ENet ignores commands that want an acknowledgement when the datagram has no sent time, so
    // the flag is set with a time of 0.
    Append(datagram, ENetProtocolHeader{htons(address | ENET_PROTOCOL_HEADER_FLAG_SENT_TIME), 0});
    datagram.Raw(commands);
    SendBare(datagram.Bytes());
}

} // namespace Zolvan
