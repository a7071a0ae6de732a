#pragma once

#include "engine/scene/Component.h"
#include "game/characters/body/HumanJumpMotion.h"
#include "game/characters/body/HumanLocomotion.h"
#include "game/characters/body/HumanMotion.h"
#include "game/characters/body/HumanSwimMotion.h"

#include <optional>

namespace Zolvan {

class NetworkCombat;
class NetworkHealth;
class NetworkLifestyle;
class NetworkPlayer;
class NetworkProgression;
class PlayerMotor;
class PlayerSwimming;

/// Animates a player's body from how the player object moves, on every copy of it. It sits on the
/// child "Visual"; content binds the joints with `FindJoints`.
class CharacterVisual final : public Component, public HumanJoints {
public:
    float Speed() const { return locomotion.Speed(); }
    /// The weights of the gait, the air pose and the swimming pose, each 0..1.
    float MotionBlend() const { return locomotion.Amount(); }
    float AirBlend() const { return jumpMotion ? jumpMotion->AirBlend() : 0; }
    float SwimBlend() const { return swimMotion.Blend(); }

private:
    void OnEnabled() override;
    void OnStarted() override;
    void OnLate() override;
    int LateOrder() const override;

    const SceneObject& TravelRoot() const;
    void PoseJump(Vec3 moved, float seconds);
    void PoseHabits();

    Vec3 previousPosition;
    float previousYaw = 0;
    HumanLocomotion locomotion;
    HumanSwimMotion swimMotion;
    std::optional<HumanMotion> motion;
    std::optional<HumanJumpMotion> jumpMotion;

    Ref<NetworkPlayer> networkPlayer;
    Ref<PlayerMotor> motor;
    Ref<PlayerSwimming> swimming;
    Ref<NetworkCombat> combat;
    Ref<NetworkHealth> health;
    Ref<NetworkProgression> progression;
    Ref<NetworkLifestyle> lifestyle;
};

} // namespace Zolvan
