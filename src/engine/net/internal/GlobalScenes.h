#pragma once

#include "engine/net/NetworkObject.h"
#include "engine/scene/Scenes.h"

#include <map>
#include <span>
#include <string>
#include <vector>

namespace Zolvan {

/// The scenes that a manager has loaded for the network. They outlast a session, so a restart or a
/// reconnect finds them in place. They are dropped before a session loads another.
class GlobalScenes {
public:
    /// Starts the load on the first call. True once the scene is there, and active. `loaded` names
    /// those that the session has already, and keeps.
    bool Ensure(const std::string& name, std::span<const std::string> loaded);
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

    /// False while one of the others is still loading.
    bool DropOthers(std::span<const std::string> kept);
    void Adopt(Entry& entry, Scene& scene);

    std::map<std::string, Entry> entries;
    std::map<uint64_t, Ref<NetworkObject>> byKey;
};

} // namespace Zolvan
