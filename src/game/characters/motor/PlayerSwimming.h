#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

class NetworkHealth;
class NetworkPlayer;

/// Knows on every peer whether its player is in deep water.
class PlayerSwimming final : public Component {
public:
    /// False for an object that is no player.
    static bool InWater(const SceneObject& object);

    bool Swimming() const { return swimming; }
    /// The height of the surface last swum in.
    float WaterLevel() const { return waterLevel; }

    void Refresh();

    /// A swimmer's velocity for a level input of length 1 at most.
    Vec3 Velocity(Vec3 movement) const;

private:
    void OnCreated() override;
    void OnFrame() override { Refresh(); }

    Ref<NetworkPlayer> player;
    Ref<NetworkHealth> health;
    float waterLevel = 0;
    bool swimming = false;
};

} // namespace Zolvan
