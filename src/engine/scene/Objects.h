#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/ComponentIndex.h"

/// Look-ups over all scenes. They read an index by type, and results come in the order of creation.
namespace Zolvan::Objects {

template <class T>
std::vector<Ref<T>> FindAll(Inactive inactive = Inactive::Skip)
{
    return ComponentQuery::WrapAll<T>(ComponentIndex::All(ComponentQuery::For<T>(), inactive));
}

template <class T>
Ref<T> FindFirst(Inactive inactive = Inactive::Skip)
{
    return ComponentQuery::Wrap<T>(ComponentIndex::First(ComponentQuery::For<T>(), inactive));
}

/// Throws unless there is exactly one.
template <class T>
T& FindOnly(Inactive inactive = Inactive::Skip)
{
    const auto found = FindAll<T>(inactive);
    if (found.size() != 1)
        ComponentIndex::ThrowNotSingle(found.size(), __PRETTY_FUNCTION__);
    return *found.front();
}

/// `for (NetworkPlayer& player : Objects::Each<NetworkPlayer>())`. Allocates nothing, and the body
/// may create and destroy objects, but not wait: in a routine use `FindAll`.
template <class T>
    requires std::is_final_v<T>
ComponentRange<T> Each(Inactive inactive = Inactive::Skip)
{
    return {inactive};
}

/// The first of a final class that the predicate accepts.
template <class T, std::predicate<T&> Predicate>
Ref<T> FindFirst(Predicate accepts, Inactive inactive = Inactive::Skip)
{
    for (T& component : Each<T>(inactive))
        if (accepts(component))
            return component;
    return nullptr;
}

/// The first active object of that name. This and `AllObjects` walk the world: not for every frame.
Ref<SceneObject> FindByName(std::string_view name);
std::vector<Ref<SceneObject>> AllObjects(Inactive inactive = Inactive::Skip);

} // namespace Zolvan::Objects
