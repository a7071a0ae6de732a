/*
 * Reads the active manager's clock through free functions, deriving ticks from its shared seconds
 * on each call.
 */
#include "engine/net/NetworkClock.h"

#include "engine/net/NetworkManager.h"

namespace Zolvan::NetworkClock {

bool Available()
{
    return static_cast<bool>(NetworkManager::Active());
}

double Now()
{
    const Ref<NetworkManager> network = NetworkManager::Active();
    return network ? network->Time() : 0;
}

uint32_t Tick()
{
    // At 30 ticks a second, 2.0 seconds is tick 60, which `TickTime` turns back into 2.0.
    return static_cast<uint32_t>(Math::ToInt64(Now() * TickRate));
}

double TickTime()
{
    return Tick() * TickSeconds;
}

uint32_t LocalTick()
{
    const Ref<NetworkManager> network = NetworkManager::Active();
    return network ? network->LocalTick() : 0;
}

} // namespace Zolvan::NetworkClock
