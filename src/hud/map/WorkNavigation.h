#pragma once

#include "engine/core/Vec3.h"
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
    bool HasRoute() const { return walking && led; }
    float Metres() const;
    /// Where the arrow points: along the route, or without one at the work destination.
    Vec3 DirectionTarget() const;

private:
    void OnFrame() override;
    bool WalksOnContract() const;

    Ref<NetworkPlayer> player;
    Ref<NetworkBusiness> business;
    bool walking = false;
    bool led = false; ///< By `points`, which reach the player.
    /// Kept over a ride or an outage of the exchange, as the player may go on beside the pavement.
    std::vector<Vec3> points;
    Cooldown nextRefresh;
    // The contract and its stage that the route was last built for.
    std::string order;
    std::string status;
};

} // namespace Zolvan
