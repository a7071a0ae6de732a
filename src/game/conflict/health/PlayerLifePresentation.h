/*
 * Shows a player's life state on the body by following the health's change event and animating
 * late in the frame. The health, the visual and the label have to be assigned before the component
 * is created and enabled, as it uses them unchecked.
 */
#pragma once

#include "engine/scene/Component.h"
#include "game/shared/LateStage.h"

#include <memory>

namespace Zolvan {

class HumanFallMotion;
class NetworkHealth;

/// Lays an unconscious player on the ground, under a label.
class PlayerLifePresentation final : public Component {
public:
    Ref<NetworkHealth> health;
    Ref<SceneObject> visual;
    Ref<SceneObject> worldLabel;

    // Both are defined in the source file, where `HumanFallMotion` is complete, as `unique_ptr`
    // needs to destroy it.
    PlayerLifePresentation();
    ~PlayerLifePresentation() override;

    bool LabelVisible() const { return worldLabel->ActiveSelf(); }

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLate() override;
    int LateOrder() const override { return LateStage::Default; }
    void Refresh();

    std::unique_ptr<HumanFallMotion> fallMotion;
    Pose standing;
    // Empty while the player stands.
    std::optional<double> fallenAt; ///< Game time.
};

} // namespace Zolvan
