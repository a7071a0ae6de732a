#pragma once

#include "engine/core/Event.h"

#include <cstdint>
#include <vector>

namespace Zolvan {

class NetworkComponent;
class NetworkObject;

/// What clients can ask of a server, for a fuzzer that must know that it has tried all of it.
namespace ServerCalls {

struct Declared {
    Ref<NetworkComponent> component;
    uint32_t number = 0; ///< On the wire.
};

/// The calls of a spawned object that go to the server, in declaration order.
std::vector<Declared> Of(const NetworkObject& object);

/// The sender was allowed, the arguments decoded, and the handler has run.
Event<const Declared&>& Handled();

} // namespace ServerCalls
} // namespace Zolvan
