#pragma once

#include "engine/core/Vec3.h"
#include "engine/scene/Component.h"
#include "game/shared/Cooldown.h"
#include "hud/map/WalkGuide.h"

namespace Zolvan {

class NetworkBusiness;
class NetworkPlayer;

/// Keeps the walking route from the player to the goal of a contract that is done on foot.
class WorkNavigation final : public Component {
public:
    void Initialize(NetworkPlayer& owner);

    const std::vector<Vec3>& Points() const { return guide.Route(); }
    bool HasRoute() const { return !Points().empty(); }
    float Metres() const;
    /// What the arrow points at; without a route, the work destination.
    Vec3 DirectionTarget() const;

private:
    void OnFrame() override;
    bool WalksOnContract() const;

    Ref<NetworkPlayer> player;
    Ref<NetworkBusiness> business;
    WalkGuide guide;
    Cooldown nextLook;
};

} // namespace Zolvan
