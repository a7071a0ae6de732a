#pragma once

#include "engine/net/NetworkTypes.h"
#include "engine/scene/Component.h"

#include <map>
#include <memory>
#include <optional>
#include <vector>

namespace Zolvan {

class NetworkManager;
class ObjectTemplate;
class Walker;
class WorldSession;

/// Gives every admitted connection its player, with the saved character in place, on a free spawn
/// point. A connection that cannot have one is dropped.
class NetworkPlayerSpawner final : public Component {
public:
    Ref<NetworkManager> networkManager;
    std::shared_ptr<ObjectTemplate> playerTemplate;
    /// Replaced by the map's when the object also carries a `WorldSession`.
    std::vector<Ref<SceneObject>> spawnPoints;
    /// Metres on the ground plan between a new player and any other.
    float minimumSeparation = 1.5f;

private:
    void OnStarted() override;

    bool Validate() const;
    bool TrySpawn(const ConnectionPtr& connection);
    std::optional<Pose> SelectFreePoint();
    std::optional<Vec3> StandingPlace(Vec3 candidate, const Walker& body) const;
    bool Crowds(const Ref<SceneObject>& other, Vec3 place) const;

    Ref<WorldSession> worldSession;
    std::map<ConnectionPtr, Ref<SceneObject>> players;
    /// Points are used in turn, so that players who join together start apart.
    size_t nextPoint = 0;
};

} // namespace Zolvan
