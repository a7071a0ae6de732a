#pragma once

#include "engine/core/Event.h"
#include "engine/core/Random.h"
#include "engine/net/NetworkTypes.h"
#include "engine/scene/Component.h"

namespace Zolvan {

/// Payload bytes since the process started, without the headers of the transport, UDP and IP.
struct TrafficCounters {
    uint64_t sentBytes = 0;
    uint64_t receivedBytes = 0;
};

/// The settings and meters of the sockets. It sits on the manager's object; a setting takes effect
/// at the next start.
class UdpTransport final : public Component {
public:
    int maximumClients = 32;
    /// A peer that has acknowledged nothing for this long is dropped.
    float timeoutSeconds = 30;
    /// The share of unreliable packets to throw away on arrival, for trying out a bad link.
    float simulatedLoss = 0;

    /// The size in bytes of each packet that reaches the client.
    Event<int> ClientReceivedData;

    ConnectionState ServerState() const;
    ConnectionState ClientState() const;
    const TrafficCounters& ClientTraffic() const { return clientTraffic; }

private:
    friend class ClientSession;
    friend class ServerSession;

    bool Loses(Channel channel);

    Random lossDice{"simulated loss"};
    TrafficCounters clientTraffic;
};

} // namespace Zolvan
