#pragma once

#include "engine/scene/Component.h"
#include "game/characters/body/HumanFallMotion.h"

#include <optional>

namespace Zolvan {

class AmbientCitizen;
class CapsuleCollider;
class NetworkPlayer;
class NpcActor;

/// A capsule that stops walking players and nothing else, for citizens and for players. On a
/// player it also shows the fall of a stumble.
class CitizenCollisionBody final : public Component {
public:
    /// Of a citizen of average build, in metres.
    static constexpr float Radius = 0.27f;
    static constexpr float Height = 1.78f;

    Ref<CapsuleCollider> Body() const { return body; }

    /// Lets the layer of these bodies collide with the players' layer alone.
    static void ConfigureLayers();

private:
    void OnCreated() override;
    void OnLate() override;

    void Shape(float radius, float height, Vec3 center, bool lying) const;
    void FollowActor() const;
    void FollowPlayer() const;
    void PoseStumble();

    Ref<CapsuleCollider> body;
    Ref<NpcActor> npc;
    Ref<AmbientCitizen> scripted;
    Ref<NetworkPlayer> player;

    Ref<SceneObject> visual; ///< A player's.
    std::optional<HumanFallMotion> fallMotion;
    Vec3 standingPosition;
    Quat fallFacing;
    bool wasFalling = false;
};

} // namespace Zolvan
