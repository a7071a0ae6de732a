#pragma once

#include "engine/scene/Component.h"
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
    /// The next bend of the route, or without one the work destination.
    Vec3 DirectionTarget() const;

private:
    void OnFrame() override;
    bool WalksOnContract() const;

    Ref<NetworkPlayer> player;
    Ref<NetworkBusiness> business;
    std::vector<Vec3> points;
    Cooldown nextRefresh;
    // The contract and its stage that the route was last built for.
    std::string order;
    std::string status;
};

} // namespace Zolvan
