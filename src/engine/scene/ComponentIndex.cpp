/*
 * Finds components by class through linked lists whose links live in the components themselves.
 * Add appends to the list of the concrete class and Remove unlinks in constant time. Queries pick
 * the matching lists, then walk them past dying or unwanted inactive components.
 */
#include "engine/scene/ComponentIndex.h"

#include "engine/scene/Component.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>
#include <unordered_map>

namespace Zolvan {
namespace {

// Both ends are null when the list is empty; the map entry remains.
struct Chain {
    Component* first = nullptr;
    Component* last = nullptr;
};

std::unordered_map<ComponentType, Chain>& Chains()
{
    // Never destroyed: components that are left at exit stay reachable through it.
    static auto& chains = *new std::unordered_map<ComponentType, Chain>;
    return chains;
}

/// Calls the visitor with the head of each list whose class the query accepts.
void ForMatchingChains(ComponentQuery query, const auto& visitor)
{
    if (query.exact) {
        // The head may be null here, which FirstFrom accepts.
        if (const auto found = Chains().find(query.exact); found != Chains().end())
            visitor(found->second.first);
        return;
    }
    // One cast of the head decides for the whole list, as its members share a concrete class.
    for (const auto& [type, chain] : Chains())
        if (chain.first && query.cast(*chain.first))
            visitor(chain.first);
}

} // namespace

void ComponentIndex::Add(Component& component)
{
    Chain& chain = Chains()[component.type];
    component.previousOfType = chain.last;
    (chain.last ? chain.last->nextOfType : chain.first) = &component;
    chain.last = &component;
}

void ComponentIndex::Remove(Component& component)
{
    // The component keeps its type until here, since that finds the list whose ends may need to
    // move.
    Chain& chain = Chains()[component.type];
    (component.previousOfType ? component.previousOfType->nextOfType : chain.first) =
        component.nextOfType;
    (component.nextOfType ? component.nextOfType->previousOfType : chain.last) =
        component.previousOfType;
}

bool ComponentIndex::Matches(Component& component, ComponentQuery query)
{
    return query.exact ? component.type == query.exact : query.cast(component) != nullptr;
}

// Returns the given component itself if it qualifies, and null at the end of the list.
Component* ComponentIndex::FirstFrom(Component* component, Inactive inactive)
{
    for (; component; component = component->nextOfType)
        if (!component->dying &&
            (inactive == Inactive::Include || component->object->ActiveInHierarchy()))
            break;
    return component;
}

Component* ComponentIndex::After(const Component& component, Inactive inactive)
{
    return FirstFrom(component.nextOfType, inactive);
}

// Only the first fit of each list is compared: serials 7 and 4 give 4.
Component* ComponentIndex::First(ComponentQuery query, Inactive inactive)
{
    Component* oldest = nullptr;
    ForMatchingChains(query, [&](Component* head) {
        Component* found = FirstFrom(head, inactive);
        if (found && (!oldest || found->serial < oldest->serial))
            oldest = found;
    });
    return oldest;
}

std::vector<Component*> ComponentIndex::All(ComponentQuery query, Inactive inactive)
{
    std::vector<Component*> all;
    ForMatchingChains(query, [&](Component* head) {
        for (Component* at = FirstFrom(head, inactive); at; at = After(*at, inactive))
            all.push_back(at);
    });
    // Lists are joined one after another, so 1, 5 and 3 must become 1, 3, 5. An exact query reads
    // a single list and keeps its order.
    if (!query.exact)
        std::ranges::sort(all, {}, &Component::serial);
    return all;
}

void ComponentIndex::ThrowNotSingle(size_t count, const char* request)
{
    throw std::logic_error(
        fmt::format("found {} where exactly one was expected: {}", count, request));
}

} // namespace Zolvan
