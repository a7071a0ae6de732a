#include "engine/net/internal/UdpHost.h"

#include <enet/enet.h>

#include <span>

namespace Zolvan {
namespace {

constexpr size_t ChannelCount = 2;
constexpr size_t MaximumPacketBytes = 1 << 20;
constexpr size_t MaximumWaitingBytes = 4 << 20;

ENetHost* CreateHost(const ENetAddress* address, int peerLimit)
{
    static const bool initialized = enet_initialize() == 0;
    if (!initialized)
        return nullptr;
    return enet_host_create(address, static_cast<size_t>(peerLimit), ChannelCount, 0, 0);
}

} // namespace

std::unique_ptr<UdpHost> UdpHost::Listen(uint16_t port, int peerLimit)
{
    const ENetAddress address{ENET_HOST_ANY, port};
    ENetHost* host = CreateHost(&address, peerLimit);
    return host ? std::make_unique<UdpHost>(host) : nullptr;
}

std::unique_ptr<UdpHost> UdpHost::Connect(const std::string& address, uint16_t port, uint32_t token)
{
    ENetAddress server{0, port};
    if (enet_address_set_host_ip(&server, address.c_str()) != 0)
        return nullptr;
    ENetHost* host = CreateHost(nullptr, 1);
    if (!host)
        return nullptr;
    auto opened = std::make_unique<UdpHost>(host);
    return enet_host_connect(host, &server, ChannelCount, token) ? std::move(opened) : nullptr;
}

UdpHost::UdpHost(ENetHost* host) : host(host)
{
    host->maximumPacketSize = MaximumPacketBytes;
    host->maximumWaitingData = MaximumWaitingBytes;
}

UdpHost::~UdpHost()
{
    ReleasePacket();
    Flush();
    for (ENetPeer& peer : std::span(host->peers, host->peerCount))
        enet_peer_disconnect_now(&peer, 0);
    enet_host_destroy(host);
}

uint16_t UdpHost::Port() const
{
    return host->address.port;
}

std::optional<UdpHost::Arrival> UdpHost::Poll()
{
    ReleasePacket();
    ENetEvent event;
    if (enet_host_service(host, &event, 0) <= 0)
        return std::nullopt;

    Arrival arrival{Arrival::Kind::Disconnected,
                    static_cast<int>(event.peer - host->peers),
                    event.data,
                    {},
                    static_cast<Channel>(event.channelID)};
    if (event.type == ENET_EVENT_TYPE_CONNECT) {
        // The default throttle answers a lossy link by dropping nearly every unreliable packet.
        enet_peer_throttle_configure(event.peer, 5000, 2, 0);
        arrival.kind = Arrival::Kind::Connected;
    } else if (event.type == ENET_EVENT_TYPE_RECEIVE) {
        packet = event.packet;
        arrival.kind = Arrival::Kind::Packet;
        arrival.bytes = {packet->data, packet->dataLength};
    }
    return arrival;
}

bool UdpHost::Send(int peer, Channel channel, ByteSpan bytes)
{
    const enet_uint32 flags = channel == Channel::Reliable ? ENET_PACKET_FLAG_RELIABLE
                                                           : ENET_PACKET_FLAG_UNRELIABLE_FRAGMENT;
    ENetPacket* outgoing = enet_packet_create(bytes.data(), bytes.size(), flags);
    if (!outgoing)
        return false;
    if (enet_peer_send(&host->peers[peer], static_cast<enet_uint8>(channel), outgoing) == 0)
        return true;
    enet_packet_destroy(outgoing);
    return false;
}

void UdpHost::Flush()
{
    enet_host_flush(host);
}

void UdpHost::SetTimeout(int peer, float seconds)
{
    const auto milliseconds = static_cast<enet_uint32>(seconds * 1000);
    enet_peer_timeout(&host->peers[peer], 0, milliseconds, milliseconds);
}

void UdpHost::Disconnect(int peer, DisconnectMode mode)
{
    if (mode == DisconnectMode::Immediately)
        enet_peer_disconnect(&host->peers[peer], 0);
    else
        enet_peer_disconnect_later(&host->peers[peer], 0);
}

void UdpHost::ReleasePacket()
{
    if (packet)
        enet_packet_destroy(std::exchange(packet, nullptr));
}

} // namespace Zolvan
