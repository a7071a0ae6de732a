#pragma once

#include "engine/scene/Component.h"
#include "game/characters/body/HumanJoints.h"

namespace Zolvan {

class NetworkHealth;
class NetworkIdentity;
class NetworkLifestyle;

/// Gives a player's figure the height and build of the profile and the girth of the body's mass,
/// and shows a workout.
class BodyShapePresentation final : public Component {
public:
    /// How much wider than the rig a body of that mass is.
    static float Girth(int32_t grams);

private:
    struct Part {
        Ref<SceneObject> object;
        Vec3 scale;
    };

    void OnStarted() override;
    void OnLate() override;
    int LateOrder() const override;

    void RefreshShape();

    Vec3 identityScale = Vec3::One;
    Ref<NetworkIdentity> identity;
    Ref<NetworkHealth> health;
    Ref<NetworkLifestyle> lifestyle;
    Ref<SceneObject> visual;
    HumanJoints joints;
    std::vector<Part> parts;
};

} // namespace Zolvan
