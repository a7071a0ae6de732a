#include "engine/net/Replicated.h"

#include "engine/core/Log.h"
#include "engine/net/NetworkClock.h"
#include "engine/net/NetworkComponent.h"
#include "engine/net/internal/ServerSession.h"

#include <algorithm>

namespace Zolvan {

ReplicatedValue::ReplicatedValue(NetworkComponent& component, Replication replication)
    : component(component), replication(replication)
{
    component.declaredValues.push_back(this);
}

bool ReplicatedValue::MayWrite() const
{
    if (!component.IsClient() || component.IsServer())
        return true;
    Log::Warning("A client tried to write a replicated value of {}.", component.Name());
    return false;
}

bool ReplicatedValue::Reencode()
{
    static WireWriter fresh;
    fresh.Clear();
    Encode(fresh);
    if (std::ranges::equal(fresh.Bytes(), encoded.Bytes()))
        return false;
    encoded.Clear();
    encoded.Raw(fresh.Bytes());
    return true;
}

void ReplicatedValue::QueueForSending()
{
    if (queued || !component.IsServer())
        return;
    queued = true;
    component.Network()->RunningServer()->QueueValues(*component.NetObject());
}

void ReplicatedValue::Announce()
{
    Guarded([this] { RaiseChanged(); });
}

void ReplicatedValue::WriteNumbered(WireWriter& writer) const
{
    // Encoded afresh: an object that the value refers to may have been spawned since the write.
    static WireWriter fresh;
    fresh.Clear();
    Encode(fresh);
    writer.Unsigned(index);
    writer.Block(fresh.Bytes());
}

void ReplicatedValue::MarkSent(double now)
{
    queued = false;
    // Sends happen on ticks, so the last tick inside the interval has to do.
    nextSendAt = now + replication.interval - NetworkClock::TickSeconds / 2;
}

} // namespace Zolvan
