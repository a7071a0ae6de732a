/*
 * Follows the state of `NetworkCityRole` in the late stage and turns it into visible changes,
 * remembering what it last showed so that it can react to differences.
 */
#pragma once

#include "engine/core/Color.h"
#include "engine/scene/Component.h"
#include "game/conflict/roles/CityRole.h"
#include "game/shared/LateStage.h"

namespace Zolvan {

class LineRenderer;
class NetworkCityRole;

/// Shows a player's role to everybody: uniform, headgear, tools, and the arms at work.
class CityRolePresentation final : public Component {
public:
    // These references have to be set before the first late update on a client; apart from
    // `lootBag` they are used without a check.
    Ref<SceneObject> extinguisher;
    Ref<SceneObject> medicalBag;
    Ref<SceneObject> policeCap;
    Ref<SceneObject> fireHelmet;
    Ref<SceneObject> lootBag; ///< Optional.
    Ref<SceneObject> rightArm;
    Ref<SceneObject> leftArm;
    Ref<SceneObject> rightElbow;
    Ref<SceneObject> leftElbow;
    Ref<LineRenderer> water;

private:
    void OnCreated() override;
    void OnLate() override;
    int LateOrder() const override { return LateStage::RolePose; }
    void Dress(CityRole next);
    void WearUniform();
    std::vector<Ref<SceneObject>> Figures() const;
    static void TintJacket(const SceneObject& figure, std::optional<Color> tint);
    void PoseActing(Vec3 target);

    Ref<NetworkCityRole> role;
    Ref<SceneObject> visual;
    // Empty until the first `Dress`, so that even a citizen's role counts as a change.
    std::optional<CityRole> shown;
    bool wasActing = false;
};

} // namespace Zolvan
