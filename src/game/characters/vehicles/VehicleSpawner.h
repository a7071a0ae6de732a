#pragma once

#include "engine/net/NetworkTypes.h"
#include "engine/scene/Component.h"
#include <memory>

namespace Zolvan {

class NetworkManager;
class ObjectTemplate;

/// Parks the city's vehicles, each time the server has started and its world is ready.
class VehicleSpawner final : public Component {
public:
    /// For markers that name no other, and for personal cars.
    std::shared_ptr<ObjectTemplate> vehicleTemplate;

    int SpawnedCount() const { return spawnedCount; }

private:
    void OnStarted() override;

    void FollowServer(ConnectionState state);
    Routine SpawnFleet();

    Ref<NetworkManager> manager;
    int spawnedCount = 0;
    bool begun = false; ///< Since the server last started.
};

} // namespace Zolvan
