/*
 * Answers questions about one client's scenes and objects, and records a request to disconnect
 * without closing anything itself.
 */
#include "engine/net/NetworkConnection.h"

#include <algorithm>

namespace Zolvan {

bool NetworkConnection::HasLoadedScene(std::string_view name) const
{
    return std::ranges::find(scenes, name) != scenes.end();
}

Ref<NetworkObject> NetworkConnection::FirstObject() const
{
    return objects.empty() ? nullptr : objects.front();
}

void NetworkConnection::Disconnect(DisconnectMode mode)
{
    // The first request wins; a later one cannot change its mode.
    if (closing)
        return;
    closing = true;
    closeMode = mode;
}

} // namespace Zolvan
