#pragma once

#include "engine/core/Ref.h"
#include "engine/net/NetworkTypes.h"

#include <string>
#include <vector>

namespace Zolvan {

class NetworkObject;

/// One client, on the server.
class NetworkConnection {
public:
    NetworkConnection(int id, bool local) : id(id), local(local) {}

    /// Never given twice while the process runs.
    int Id() const { return id; }
    /// Connected, and not being disconnected.
    bool IsActive() const { return !closing; }
    bool IsAuthenticated() const { return authenticated; }
    /// The host's own client.
    bool IsLocal() const { return local; }
    /// From then on the client observes every spawned object.
    bool LoadedStartScenes() const { return loadedStartScenes; }
    bool HasLoadedScene(std::string_view name) const;

    /// The spawned objects it owns, oldest first.
    const std::vector<Ref<NetworkObject>>& Objects() const { return objects; }
    Ref<NetworkObject> FirstObject() const;

    /// The connection is inactive at once; its stop event and despawns follow within the frame.
    void Disconnect(DisconnectMode mode = DisconnectMode::Immediately);

private:
    friend class ServerSession;

    int id;
    bool local;
    bool closing = false;
    DisconnectMode closeMode = DisconnectMode::Immediately;
    bool authenticated = false;
    bool loadedStartScenes = false;
    std::vector<std::string> scenes;
    std::vector<Ref<NetworkObject>> objects;
};

} // namespace Zolvan
