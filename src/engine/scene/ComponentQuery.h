#pragma once

#include "engine/core/Ref.h"

#include <type_traits>
#include <vector>

namespace Zolvan {

class Component;

/// Whether a look-up takes in objects that are not active. Disabled components always count.
enum class Inactive : bool { Skip, Include };

using ComponentType = const void*;

template <class T>
inline char componentTypeTag;

/// What a look-up asks for: a final class is matched by its tag, a base or interface by a cast.
struct ComponentQuery {
    ComponentType exact = nullptr;
    void* (*cast)(Component&) = nullptr;

    template <class T>
    static ComponentQuery For()
    {
        if constexpr (std::is_final_v<T>)
            return {&componentTypeTag<T>,
                    [](Component& found) -> void* { return static_cast<T*>(&found); }};
        else
            return {nullptr, [](Component& found) -> void* { return dynamic_cast<T*>(&found); }};
    }

    /// The reference to a component that this query has matched.
    template <class T>
    static Ref<T> Wrap(Component* found)
    {
        if (!found)
            return nullptr;
        return {static_cast<T*>(For<T>().cast(*found)), LifeOf(*found)};
    }

    template <class T>
    static std::vector<Ref<T>> WrapAll(const std::vector<Component*>& found)
    {
        std::vector<Ref<T>> refs;
        refs.reserve(found.size());
        for (Component* component : found)
            refs.push_back(Wrap<T>(component));
        return refs;
    }

    static const Lifeline& LifeOf(const Component& component);
};

} // namespace Zolvan
