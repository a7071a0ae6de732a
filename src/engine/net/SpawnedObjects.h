#pragma once

#include "engine/net/NetworkObject.h"
#include "engine/scene/SceneObject.h"

#include <unordered_map>
#include <vector>

namespace Zolvan {

/// One side's table of spawned objects, in the order in which they were spawned.
class SpawnedObjects {
public:
    Ref<NetworkObject> Find(int id) const;
    int Count() const { return static_cast<int>(ordered.size()); }

    /// Spawning or despawning invalidates these; a loop that may do so walks `With` or a copy.
    auto begin() const { return ordered.begin(); }
    auto end() const { return ordered.end(); }

    /// The `T` of every spawned object that carries one, as a fresh list.
    template <class T>
    std::vector<Ref<T>> With() const
    {
        std::vector<Ref<T>> found;
        for (const Ref<NetworkObject>& object : ordered) {
            if (const Ref<T> component = object->Get<T>())
                found.push_back(component);
        }
        return found;
    }

private:
    friend class ClientSession;
    friend class ServerSession;

    void Add(NetworkObject& object);
    void Remove(NetworkObject& object);

    std::vector<Ref<NetworkObject>> ordered;
    std::unordered_map<int, Ref<NetworkObject>> byId;
};

} // namespace Zolvan
