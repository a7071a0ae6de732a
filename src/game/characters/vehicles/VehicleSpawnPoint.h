#pragma once

#include "engine/scene/Component.h"
#include <memory>
#include <string>

namespace Zolvan {

class ObjectTemplate;

/// Where the server parks a vehicle. It counts only under the `VehicleSpawner`'s object.
class VehicleSpawnPoint final : public Component {
public:
    /// Becomes the vehicle's `SpawnId`, and orders the spawning.
    std::string stableId;
    /// Null for the spawner's own template.
    std::shared_ptr<ObjectTemplate> templateOverride;
    /// The room that the map keeps free here. Spawning does not test it.
    Vec3 clearance{2.8f, 2, 6};
};

} // namespace Zolvan
