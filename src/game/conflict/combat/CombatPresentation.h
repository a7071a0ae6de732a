#pragma once

#include "engine/scene/Component.h"
#include "game/conflict/combat/CombatEffects.h"
#include "game/shared/LateStage.h"

namespace Zolvan {

class NetworkHealth;
class NetworkProgression;

/// Poses a player's body for attacks and for boxing and shooting practice.
class CombatPresentation final : public Component {
public:
    Ref<SceneObject> visual;
    Ref<SceneObject> leftArm;
    Ref<SceneObject> rightArm;
    Ref<SceneObject> leftElbow;
    Ref<SceneObject> rightElbow;
    Ref<SceneObject> rightLeg;
    Ref<SceneObject> rightKnee;
    /// The practice pistol in the right hand. Weapon models take its place.
    Ref<SceneObject> pistol;
    std::shared_ptr<Material> effectsMaterial;
    std::shared_ptr<AudioClip> shotSound;
    std::shared_ptr<AudioClip> hitSound;

    /// Replaces the pose that is playing.
    void Play(CombatAction attack, Vec3 aim);
    bool IsPlaying() const { return playing && Clock::Game() < until; }
    CombatEffects::Style EffectStyle(bool pulse) const
    {
        return {effectsMaterial, shotSound, hitSound, pulse};
    }

private:
    void OnCreated() override;
    void OnLate() override;
    int LateOrder() const override { return LateStage::CombatPose; }
    /// 0 to 1 and back over the pose.
    float Swing() const;
    void PoseAiming(float pitch);
    void PoseSparring();
    void PoseAttack();
    void PoseGuard();

    Ref<NetworkProgression> progression;
    Ref<NetworkHealth> health;
    CombatAction action = CombatAction::Punch;
    Vec3 direction;
    double started = 0;
    double until = 0;
    bool playing = false;
    bool turned = false; ///< The visual faces away from its object, and must be put back.
};

} // namespace Zolvan
