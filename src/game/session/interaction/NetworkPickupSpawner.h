#pragma once

#include "engine/net/NetworkComponent.h"

#include <memory>
#include <optional>

namespace Zolvan {

class ObjectTemplate;

/// Keeps one pickup at its place: the first when the server starts, the next a while after each
/// is taken.
class NetworkPickupSpawner final : public NetworkComponent {
public:
    std::shared_ptr<ObjectTemplate> pickupTemplate;
    float respawnDelay = 10; ///< Game seconds.

    const Ref<NetworkObject>& Current() const { return current; }

private:
    void OnFrame() override;
    void OnServerStarted() override;
    void OnServerStopped() override;

    Ref<NetworkObject> current;
    std::optional<double> spawnAt;
};

} // namespace Zolvan
