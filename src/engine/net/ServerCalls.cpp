/*
 * Forwards the session's list of a spawned object's calls and owns the single event for handled
 * ones.
 */
#include "engine/net/ServerCalls.h"

#include "engine/net/internal/ServerSession.h"

namespace Zolvan::ServerCalls {

std::vector<Declared> Of(const NetworkObject& object)
{
    return ServerSession::CallsOf(object);
}

Event<const Declared&>& Handled()
{
    static Event<const Declared&> handled;
    return handled;
}

} // namespace Zolvan::ServerCalls
