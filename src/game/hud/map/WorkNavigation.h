#pragma once

#include "engine/scene/Component.h"
#include "game/hud/map/StarterWalkRoute.h"
#include "game/shared/Cooldown.h"

#include <string>
#include <vector>

namespace Zolvan {

class NetworkBusiness;
class NetworkPlayer;

/// Keeps the walking route from the player to the goal of a contract that is done on foot.
class WorkNavigation final : public Component {
public:
    void Initialize(NetworkPlayer& owner);

    const std::vector<Vec3>& Points() const { return points; }
    bool HasRoute() const { return points.size() > 1; }
    float Metres() const;
    /// Where the arrow points: along the route, or without one at the work destination.
    Vec3 DirectionTarget() const;

private:
    void OnFrame() override;
    bool WalksOnContract() const;

    Ref<NetworkPlayer> player;
    Ref<NetworkBusiness> business;
    std::vector<Vec3> points;
    StarterWalkRoute::Projection start;
    Cooldown nextRefresh;
    // The contract and its stage that the route was last built for.
    std::string order;
    std::string status;
};

} // namespace Zolvan
