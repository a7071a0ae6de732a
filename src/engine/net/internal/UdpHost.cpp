#include "engine/net/internal/UdpHost.h"

#include "engine/core/Clock.h"
#include "engine/net/internal/Goodbye.h"
#include "engine/net/internal/PeerWatch.h"

#include <limits>

namespace Zolvan {
namespace {

constexpr size_t ChannelCount = 2;
constexpr size_t MaximumPacketBytes = 1 << 20;
/// Tunnels and some mobile lines carry packets of 1,280 bytes, with all headers, and lose longer
/// ones without a word.
constexpr enet_uint32 MostDatagramBytes = 1200;
/// So many that a crowd must renew them all within one round trip to push a player out.
constexpr int StrangerSlots = 1024;
/// A flood must not keep the frame from ending.
constexpr int MostReadsPerFrame = 2048;
/// Where one datagram in five is lost, all of these are lost once in 400,000 times.
constexpr int GoodbyeCopies = 8;

ENetHost* CreateHost(const ENetAddress* address, int slots)
{
    static const bool initialized = enet_initialize() == 0;
    if (!initialized)
        return nullptr;
    return enet_host_create(address, static_cast<size_t>(slots), ChannelCount, 0, 0);
}

/// ENet would read the time of day, which can be set.
void LendClock()
{
    enet_time_set(static_cast<enet_uint32>(static_cast<uint64_t>(Clock::Real() * 1000)));
}

bool IsReadable(ENetSocket socket)
{
    enet_uint32 condition = ENET_SOCKET_WAIT_RECEIVE;
    return enet_socket_wait(socket, &condition, 0) == 0 && (condition & ENET_SOCKET_WAIT_RECEIVE);
}

bool ComesFrom(const ENetPeer& peer, const ENetAddress& sender)
{
    return peer.address.host == sender.host && peer.address.port == sender.port;
}

} // namespace

std::unique_ptr<UdpHost> UdpHost::Listen(uint16_t port, int members)
{
    const ENetAddress address{ENET_HOST_ANY, port};
    ENetHost* host = CreateHost(&address, members + StrangerSlots);
    return host ? std::make_unique<UdpHost>(host, true) : nullptr;
}

std::unique_ptr<UdpHost> UdpHost::Connect(const std::string& address, uint16_t port, uint32_t token)
{
    ENetAddress server{0, port};
    if (enet_address_set_host_ip(&server, address.c_str()) != 0)
        return nullptr;
    ENetHost* host = CreateHost(nullptr, 1);
    if (!host)
        return nullptr;
    // The server takes this over. ENet reads it from the peer up to 1.3.17, then from the host.
    host->mtu = host->peers->mtu = MostDatagramBytes;
    auto opened = std::make_unique<UdpHost>(host, false);
    opened->Admit(ServerPeer);
    return enet_host_connect(host, &server, ChannelCount, token) ? std::move(opened) : nullptr;
}

UdpHost::UdpHost(ENetHost* host, bool listening) : host(host), listening(listening)
{
    host->maximumPacketSize = MaximumPacketBytes;
    // The watches measure this. ENet's own sum keeps the packets that it has given up on, until it
    // refuses everything from a peer on a lossy link.
    host->maximumWaitingData = std::numeric_limits<size_t>::max();
    host->intercept = &Intercept;
    host->peers->data = this; // A host has no such field of its own.
    for (ENetPeer& peer : std::span(host->peers, host->peerCount))
        watches.emplace_back(peer, Clock::Real());
}

UdpHost::~UdpHost()
{
    ReleasePacket();
    Flush();
    for (const PeerWatch& watch : watches) {
        if (!watch.IsLive() || watch.Peer().state == ENET_PEER_STATE_CONNECTING)
            continue;
        const Goodbye goodbye = Goodbye::To(watch.Peer());
        goodbye.Send(host->socket, watch.IsAdmitted() ? GoodbyeCopies : 1);
        // A server's port must be free for its next start.
        if (!listening)
            goodbye.Linger(std::exchange(host->socket, ENET_SOCKET_NULL));
    }
    enet_host_destroy(host);
}

uint16_t UdpHost::Port() const
{
    return host->address.port;
}

std::optional<UdpHost::Arrival> UdpHost::Poll()
{
    if (!readsLeft) {
        readsLeft = MostReadsPerFrame;
        ReviewPeers();
    }
    while (arrivals.empty() && Service()) {
    }
    if (arrivals.empty()) {
        readsLeft.reset();
        return std::nullopt;
    }
    const Arrival first = arrivals.front();
    arrivals.erase(arrivals.begin());
    return first;
}

/// It comes before the reading: after a long freeze of this process, what waits in the socket is
/// old, and the peers have given up.
void UdpHost::ReviewPeers()
{
    LendClock();
    const double now = Clock::Real();
    for (PeerWatch& watch : std::span(watches).first(host->peerCount)) {
        if (watch.IsLive() && !watch.Review(now))
            Drop(watch);
    }
    // ENet walks all the slots that it knows of several times a frame, so it is not told of the
    // free ones at the end.
    while (host->peerCount > 1 &&
           host->peers[host->peerCount - 1].state == ENET_PEER_STATE_DISCONNECTED)
        --host->peerCount;
}

bool UdpHost::Service()
{
    ReleasePacket();
    ENetEvent event;
    int result = enet_host_check_events(host, &event);
    if (result <= 0 && --*readsLeft < 0)
        return false;
    if (result <= 0)
        result = enet_host_service(host, &event, 0);
    if (result > 0)
        Report(event);
    // ENet also stops reading at an empty datagram, and at one that is too long.
    return result != 0 || IsReadable(host->socket);
}

void UdpHost::Report(const ENetEvent& event)
{
    Arrival arrival{Arrival::Kind::Disconnected, event.peer->incomingPeerID, event.data};
    if (event.type == ENET_EVENT_TYPE_CONNECT) {
        // The default throttle answers a lossy link by dropping nearly every unreliable packet.
        enet_peer_throttle_configure(event.peer, 5000, 2, 0);
        // The watch keeps the time.
        constexpr enet_uint32 Never = std::numeric_limits<enet_uint32>::max();
        enet_peer_timeout(event.peer, 0, Never, Never);
        arrival.kind = Arrival::Kind::Connected;
    } else if (event.type == ENET_EVENT_TYPE_RECEIVE) {
        packet = event.packet;
        arrival.kind = Arrival::Kind::Packet;
        arrival.bytes = {packet->data, packet->dataLength};
        arrival.channel = static_cast<Channel>(event.channelID);
    }
    arrivals.push_back(arrival);
}

int UdpHost::Intercept(ENetHost* host, ENetEvent*)
{
    auto& self = *static_cast<UdpHost*>(host->peers->data);
    --*self.readsLeft;
    const auto datagram = Datagram::Read({host->receivedData, host->receivedDataLength});
    return datagram && self.Screen(*datagram) ? 0 : 1;
}

bool UdpHost::Screen(const Datagram& datagram)
{
    if (datagram.slot == Datagram::NoSlot)
        return listening && datagram.CountCommands(ENET_PROTOCOL_MINIMUM_MTU) == 1 && MakeRoom();

    PeerWatch* watch = datagram.slot < watches.size() ? &watches[datagram.slot] : nullptr;
    if (!watch || !watch->IsLive() || !ComesFrom(watch->Peer(), host->receivedAddress)) {
        // A client that missed its goodbye, or that knew the server before a restart.
        if (listening && datagram.wantsAnswer)
            Goodbye{host->receivedAddress, ServerPeer, datagram.session}.Send(host->socket);
        return false;
    }

    const PeerWatch::Ruling ruling = watch->Judge(datagram, Clock::Real());
    if (ruling == PeerWatch::Ruling::Drop)
        Drop(*watch);
    return ruling == PeerWatch::Ruling::Read;
}

/// Readies the slot that ENet gives to the next newcomer, which is the first free one.
bool UdpHost::MakeRoom()
{
    const auto free = std::ranges::find_if(watches, [](const PeerWatch& watch) {
        return watch.Peer().state == ENET_PEER_STATE_DISCONNECTED;
    });
    PeerWatch* watch = free != watches.end() ? &*free : LeastMissed();
    if (!watch)
        return false;
    if (watch->IsLive())
        Drop(*watch);

    ENetPeer& peer = watch->Peer();
    *watch = PeerWatch(peer, Clock::Real());
    host->peerCount = std::max<size_t>(host->peerCount, peer.incomingPeerID + 1);
    // A goodbye to a forgotten client can only repeat the session that the client names.
    peer.incomingSessionID = peer.outgoingSessionID;
    return true;
}

/// The oldest of those who are leaving anyway, or else of the larger crowd: a flood of handshakes
/// pushes out no stranger who has finished one, nor the other way round.
PeerWatch* UdpHost::LeastMissed()
{
    using enum PeerWatch::Standing;
    const auto count = [this](PeerWatch::Standing standing) {
        return std::ranges::count(watches, standing, &PeerWatch::CurrentStanding);
    };
    const auto crowd = count(Parting) > 0                      ? Parting
                       : count(Handshaking) >= count(Stranger) ? Handshaking
                                                               : Stranger;
    PeerWatch* oldest = nullptr;
    for (PeerWatch& watch : watches) {
        if (watch.CurrentStanding() == crowd &&
            (!oldest || watch.StartedAt() < oldest->StartedAt()))
            oldest = &watch;
    }
    return oldest;
}

void UdpHost::Drop(PeerWatch& watch)
{
    ENetPeer& peer = watch.Peer();
    // The address of an unfinished handshake may be somebody else's.
    if (peer.state >= ENET_PEER_STATE_CONNECTED)
        Goodbye::To(peer).Send(host->socket);
    enet_peer_reset(&peer);
    arrivals.push_back({Arrival::Kind::Disconnected, peer.incomingPeerID});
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
    LendClock();
    enet_host_flush(host);
}

void UdpHost::Admit(int peer)
{
    watches[peer].Admit();
}

void UdpHost::SetTimeout(int peer, float seconds)
{
    watches[peer].timeoutSeconds = seconds;
}

void UdpHost::Disconnect(int peer, DisconnectMode mode)
{
    watches[peer].BeginParting(Clock::Real());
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
