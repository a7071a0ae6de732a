#pragma once

#include "engine/scene/ComponentQuery.h"

#include <iterator>

namespace Zolvan {

/// One linked list of components for each concrete class. The game reads it through `Objects`.
class ComponentIndex {
public:
    static void Add(Component& component);

    /// Called as the memory is freed, between frames, so a walk in progress never loses its place.
    static void Remove(Component& component);

    static bool Matches(Component& component, ComponentQuery query);
    static Component* First(ComponentQuery query, Inactive inactive);
    static std::vector<Component*> All(ComponentQuery query, Inactive inactive);

    /// The next of the same class.
    static Component* After(const Component& component, Inactive inactive);

    [[noreturn]] static void ThrowNotSingle(size_t count, const char* request);

private:
    static Component* FirstFrom(Component* component, Inactive inactive);
};

template <class T>
struct ComponentRange {
    struct Iterator {
        Component* at;
        Inactive inactive;

        T& operator*() const { return static_cast<T&>(*at); }
        void operator++() { at = ComponentIndex::After(*at, inactive); }
        bool operator==(std::default_sentinel_t) const { return !at; }
    };

    Inactive inactive;

    Iterator begin() const
    {
        return {ComponentIndex::First(ComponentQuery::For<T>(), inactive), inactive};
    }
    std::default_sentinel_t end() const { return {}; }
};

} // namespace Zolvan
