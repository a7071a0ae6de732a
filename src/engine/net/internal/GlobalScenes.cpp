/*
 * Loads scenes by name over repeated calls and finds their network objects by key. `Ensure` first
 * unloads the other scenes it knows, then starts the load, and gives true once the scene is there
 * and its objects have keys.
 */
#include "engine/net/internal/GlobalScenes.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"

#include <algorithm>

namespace Zolvan {

bool GlobalScenes::Ensure(const std::string& name, std::span<const std::string> loaded)
{
    Entry& entry = entries[name];
    // A failed load is not tried again until `DropOthers` has reset the entry.
    if (entry.failed || !entry.load.Done())
        return false;

    const Ref<Scene> scene = Scenes::Find(name);
    if (scene) {
        // A scene loaded anew under the same name has new objects, which need keys of their own.
        if (entry.scene != scene)
            Adopt(entry, *scene);
        entry.load = {};
        Scenes::SetActive(*scene);
    } else if (entry.load) {
        entry.failed = true;
        Log::Error("The global scene {} did not load: {}", name, entry.load.Error());
    } else if (DropOthers(loaded)) {
        entry.load = Scenes::Load(name);
    }
    return static_cast<bool>(scene);
}

const std::vector<Ref<NetworkObject>>& GlobalScenes::ObjectsOf(const std::string& name)
{
    return entries[name].objects;
}

Ref<NetworkObject> GlobalScenes::Find(uint64_t sceneKey) const
{
    const auto found = byKey.find(sceneKey);
    return found == byKey.end() ? nullptr : found->second;
}

bool GlobalScenes::DropOthers(std::span<const std::string> kept)
{
    for (auto& [name, entry] : entries) {
        if (std::ranges::count(kept, name))
            continue;
        // A scene still loading holds everything up; `Ensure` tries again on its next call.
        if (!entry.load.Done())
            return false;
        if (const Ref<Scene> scene = Scenes::Find(name))
            Scenes::Unload(*scene);
        entry = {};
    }
    return true;
}

void GlobalScenes::Adopt(Entry& entry, Scene& scene)
{
    entry.scene = scene;
    entry.objects.clear();
    for (const Ref<NetworkObject>& object : scene.FindAll<NetworkObject>(Inactive::Include)) {
        // Objects of one path are told apart by their order, which is the same on every peer.
        uint64_t key = Random::Hash(scene.Name() + "/" + object->Object().Path());
        // Skips 0, which means no scene object, and keys in use: two objects with one path
        // normally get neighbouring keys.
        while (key == 0 || Find(key))
            ++key;
        object->sceneKey = key;
        byKey[key] = object;
        // Inactive objects are left out of this list but can still be found by key.
        if (object->Object().ActiveInHierarchy())
            entry.objects.push_back(object);
    }
}

} // namespace Zolvan
