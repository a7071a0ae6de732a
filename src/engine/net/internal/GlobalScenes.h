#pragma once

#include "engine/net/NetworkObject.h"
#include "engine/scene/Scenes.h"

#include <map>
#include <string>
#include <vector>

namespace Zolvan {

/// The scenes that a manager has loaded for the network. They outlast a session, so a restart or a
/// reconnect finds them in place.
class GlobalScenes {
public:
    /// Starts the load on the first call. True once the scene is there, and active.
    bool Ensure(const std::string& name);
    /// The network objects that the scene was loaded with.
    const std::vector<Ref<NetworkObject>>& ObjectsOf(const std::string& name);
    Ref<NetworkObject> Find(uint64_t sceneKey) const;

private:
    struct Entry {
        SceneOperation load;
        bool failed = false;
        Ref<Scene> scene;
        std::vector<Ref<NetworkObject>> objects;
    };

    void Adopt(Entry& entry, Scene& scene);

    std::map<std::string, Entry> entries;
    std::map<uint64_t, Ref<NetworkObject>> byKey;
};

} // namespace Zolvan
