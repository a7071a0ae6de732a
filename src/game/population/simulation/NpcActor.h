#pragma once

#include "engine/scene/Component.h"
#include "game/characters/body/HumanFallMotion.h"
#include "game/population/citizens/CitizenRoute.h"
#include "game/population/simulation/NpcFrame.h"

#include <map>
#include <optional>

namespace Zolvan {

class AmbientCitizen;
class CapsuleCollider;
class CityIncident;

/// Lets the server's simulation take a citizen over. While its frame is not calm the frame, not
/// the route, says where the citizen is and what it does.
class NpcActor final : public Component {
public:
    int32_t stableId = 0; ///< The same on every process. 0 keeps the actor out of `All`.
    int32_t bodyType = 0;
    bool bold = false; ///< Fights back rather than flees.
    float height = 1;  ///< Scales the solid body, as `width` does.
    float width = 1;

    /// The enabled actors by id.
    static const std::map<int32_t, Ref<NpcActor>>& All();
    static Ref<NpcActor> Find(int32_t id);

    Ref<AmbientCitizen> Rig() const { return rig; }
    /// The trigger that attacks and vehicles find.
    Ref<CapsuleCollider> Hitbox() const { return hitbox; }

    const NpcFrame& State() const { return state; }
    /// Replaces the frame without starting a fall; the game uses `Apply`.
    void SetState(const NpcFrame& frame) { state = frame; }
    void Apply(const NpcFrame& frame);

    bool Active() const { return state.mood != NpcMood::Calm; }
    bool Down() const { return state.mood == NpcMood::Down || state.mood == NpcMood::Recovering; }
    bool Moving() const { return !Down() && state.velocity.LengthSquared() > 0.05f; }
    int32_t Health() const { return Active() ? state.health : NpcFrame::FullHealth; }
    bool Scheduled() const;

    /// Where an active actor is in this frame: a client walks it from each frame to the next.
    RouteSample DisturbedPose() const;

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLate() override;

    Vec3 StandingPosition() const;
    void PoseStanding() const;
    void PoseFallen();

    NpcFrame state;
    double arrival = 0; ///< When a client has the actor where its frame says, in game time.
    NpcMood previous = NpcMood::Calm; ///< The mood last shown.
    Ref<AmbientCitizen> rig;
    Ref<CityIncident> incident;
    Ref<CapsuleCollider> hitbox;
    Ref<SceneObject> scooter;
    Pose basePose; ///< The visual's, as authored.
    std::optional<HumanFallMotion> fallMotion;
    Quat fallFacing;
    double fallStarted = 0;
};

} // namespace Zolvan
