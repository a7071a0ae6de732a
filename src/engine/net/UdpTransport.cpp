/*
 * Reads connection states from the manager and decides simulated packet loss.
 */
#include "engine/net/UdpTransport.h"

#include "engine/net/NetworkManager.h"

namespace Zolvan {

ConnectionState UdpTransport::ServerState() const
{
    return Require<NetworkManager>().Server().State();
}

ConnectionState UdpTransport::ClientState() const
{
    return Require<NetworkManager>().Client().State();
}

bool UdpTransport::Loses(Channel channel)
{
    // The dice roll only for unreliable packets with a loss set.
    return channel == Channel::Unreliable && simulatedLoss > 0 && lossDice.Chance(simulatedLoss);
}

} // namespace Zolvan
