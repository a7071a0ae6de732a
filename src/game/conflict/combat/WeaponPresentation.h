#pragma once

#include "engine/scene/Component.h"
#include "game/shared/LateStage.h"

namespace Zolvan {

class CombatPresentation;
class NetworkCombat;

/// Puts the model of the equipped weapon into the player's hand, and the arms around it.
class WeaponPresentation final : public Component {
private:
    friend struct TestAccess;

    void OnCreated() override;
    void OnLate() override;
    int LateOrder() const override { return LateStage::WeaponPose; }
    void Rebuild(uint16_t id);
    void SetVisible(bool visible);
    void PoseHolding();

    Ref<NetworkCombat> combat;
    Ref<CombatPresentation> rig;
    Ref<SceneObject> model;
    Ref<SceneObject> leftGlove;
    Ref<SceneObject> hand;
    uint16_t shown = 0;
};

} // namespace Zolvan
