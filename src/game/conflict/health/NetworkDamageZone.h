#pragma once

#include "engine/net/NetworkComponent.h"

#include <vector>

namespace Zolvan {

class Collider;
class NetworkHealth;

/// Hurts whoever stays in the box trigger on its object, once an interval for each body.
class NetworkDamageZone final : public NetworkComponent {
public:
    int damage = 25;
    float interval = 1; ///< Game seconds.

    int TrackedPlayers() const { return static_cast<int>(occupants.size()); }
    int TrackedColliders() const;

private:
    struct Occupant {
        Ref<NetworkHealth> health;
        std::vector<Ref<Collider>> colliders;
        double nextTick = 0;
    };

    void OnCreated() override;
    void OnPhysicsStep() override;
    void OnServerStopped() override { occupants.clear(); }
    void OnEntered(Collider& collider);
    void OnExited(Collider& collider);
    void Hurt(Occupant& occupant);
    double Interval() const;

    Ref<Collider> volume;
    std::vector<Occupant> occupants;
};

} // namespace Zolvan
