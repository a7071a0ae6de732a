/*
 * Keeps one handler per message id and passes incoming messages to it; setting an id again
 * replaces the former handler.
 */
#include "engine/net/Broadcast.h"

#include "engine/net/NetworkConnection.h"
#include "engine/scene/Component.h"

namespace Zolvan {

void BroadcastHandlers::Set(uint8_t id, Senders senders, Component& subscriber, Handler handler)
{
    entries[id] = {senders, subscriber, std::move(handler)};
}

void BroadcastHandlers::Deliver(uint8_t id, WireReader& reader, const ConnectionPtr& sender) const
{
    const auto found = entries.find(id);
    if (found == entries.end() || !found->second.subscriber)
        return;
    // A null sender, as on a client, skips this check; an unauthenticated one reaches only
    // handlers open to Anyone.
    if (sender && !sender->IsAuthenticated() && found->second.senders != Senders::Anyone)
        return;
    Guarded([&] { found->second.handler(reader, sender); });
}

} // namespace Zolvan
