#pragma once

#include "engine/scene/SceneObject.h"

#include <deque>

namespace Zolvan {

/// Short-lived objects of one kind, of which only the newest dozen are kept.
class Transients {
public:
    /// A root object that is destroyed after `seconds` of game time at the latest.
    SceneObject& Create(std::string name, double seconds)
    {
        std::erase(living, nullptr);
        if (living.size() >= Limit) {
            living.front()->Destroy();
            living.pop_front();
        }
        SceneObject& object = SceneObject::Create(std::move(name));
        object.DestroyAfter(seconds);
        living.emplace_back(object);
        return object;
    }

private:
    static constexpr size_t Limit = 12;

    std::deque<Ref<SceneObject>> living;
};

} // namespace Zolvan
