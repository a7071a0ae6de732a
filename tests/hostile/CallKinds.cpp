/*
 * Gives each kind of server call a stable index and name, and finds an object on which that kind
 * can be made. A kind is a component's class plus the call's ordinal within it, which stays the
 * same across objects. The constructor collects the kinds from what is spawned at that moment,
 * Find() maps an index back to a live call, and OnHandled() marks the kinds whose handlers have
 * run.
 */
#include "hostile/CallKinds.h"

#include "engine/net/NetworkComponent.h"
#include "engine/net/NetworkManager.h"

#include <boost/core/demangle.hpp>

namespace Zolvan::Hostile {
namespace {

const std::type_info& TypeOf(const ServerCalls::Declared& call)
{
    // Through a reference to a polymorphic class, typeid gives the class of the actual component.
    const NetworkComponent& component = *call.component;
    return typeid(component);
}

// Counts the calls of the same component with a lower number. If a component has the numbers 4, 5
// and 6, number 5 gets ordinal 1, whatever other components the object carries.
size_t OrdinalOf(const ServerCalls::Declared& call)
{
    return std::ranges::count_if(ServerCalls::Of(*call.component->NetObject()), [&](auto& other) {
        return other.component == call.component && other.number < call.number;
    });
}

std::optional<ServerCalls::Declared> CallOn(const NetworkObject& object, const std::type_info& type,
                                            size_t ordinal)
{
    for (const ServerCalls::Declared& call : ServerCalls::Of(object)) {
        // The ordinal is counted down on calls of the right class alone, since && skips the rest.
        // This matches OrdinalOf() as long as the calls of a component are listed by rising
        // number.
        if (TypeOf(call) == type && ordinal-- == 0)
            return call;
    }
    return std::nullopt;
}

} // namespace

CallKinds::CallKinds()
{
    // The map merges the same call found on many objects and sorts by name, so an index does not
    // depend on the spawn order.
    std::map<std::string, Kind> byName;
    for (const Ref<NetworkObject>& object : NetworkManager::Active()->Objects()) {
        for (const ServerCalls::Declared& call : ServerCalls::Of(*object)) {
            const std::string type = boost::core::demangle(TypeOf(call).name());
            // Keeps what follows the last colon. Without a colon, npos + 1 wraps to 0 and the
            // whole name stays.
            const std::string name =
                fmt::format("{}#{}", type.substr(type.rfind(':') + 1), OrdinalOf(call));
            byName[name] = {name, &TypeOf(call), OrdinalOf(call)};
        }
    }
    for (const auto& [name, kind] : byName) {
        kinds.push_back(kind);
        fmt::print(stderr, "ZOLVAN_HOSTILE_DECLARED {}\n", name);
    }
    ServerCalls::Handled().Subscribe(*this, std::bind_front(&CallKinds::OnHandled, this));
}

std::optional<ServerCalls::Declared> CallKinds::Find(size_t kind, const NetworkObject& sender) const
{
    const Kind& wanted = kinds[kind];
    std::optional<ServerCalls::Declared> nearest = CallOn(sender, *wanted.type, wanted.ordinal);
    if (nearest)
        return nearest;

    float nearestDistance = Math::Infinity;
    for (const Ref<NetworkObject>& object : sender.Network()->Objects()) {
        const float distance = Distance(object->Position(), sender.Position());
        // Testing the distance first spares a search through the calls of objects that could not
        // win.
        if (distance >= nearestDistance)
            continue;
        if (const auto call = CallOn(*object, *wanted.type, wanted.ordinal)) {
            nearest = call;
            nearestDistance = distance;
        }
    }
    return nearest;
}

void CallKinds::OnHandled(const ServerCalls::Declared& call)
{
    // Runs for each handled call, so it stops early once all kinds have been reached.
    if (!call.component || std::ranges::all_of(kinds, &Kind::reached))
        return;
    for (Kind& kind : kinds) {
        if (!kind.reached && *kind.type == TypeOf(call) && kind.ordinal == OrdinalOf(call)) {
            kind.reached = true;
            fmt::print(stderr, "ZOLVAN_HOSTILE_REACHED {}\n", kind.name);
        }
    }
}

} // namespace Zolvan::Hostile
