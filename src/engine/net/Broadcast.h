#pragma once

#include "engine/net/NetworkTypes.h"
#include "engine/net/WireCodec.h"

#include <functional>
#include <map>

namespace Zolvan {

class Component;

enum class Senders : uint8_t { Authenticated, Anyone };

/// Names a reliable message that belongs to a connection rather than to an object:
/// `inline constexpr Broadcast<TicketBroadcast> TicketMessage{1, Senders::Anyone};`
template <class T>
struct Broadcast {
    uint8_t id;
    Senders senders = Senders::Authenticated;
};

/// One side's handlers, at most one for each broadcast. A handler ends with its subscriber.
class BroadcastHandlers {
public:
    using Handler = std::function<void(WireReader&, const ConnectionPtr& sender)>;

    void Set(uint8_t id, Senders senders, Component& subscriber, Handler handler);
    /// `sender` is null on a client.
    void Deliver(uint8_t id, WireReader& reader, const ConnectionPtr& sender) const;

private:
    struct Entry {
        Senders senders;
        Ref<Component> subscriber;
        Handler handler;
    };
    std::map<uint8_t, Entry> entries;
};

} // namespace Zolvan
