#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

class AmbientCitizen;

/// Presents its citizens every frame, each to its schedule.
class AmbientDistrict final : public Component {
public:
    std::vector<Ref<AmbientCitizen>> citizens;
    /// Active only while the viewer is near it. Optional.
    Ref<SceneObject> loungeEffects;

    static double SharedTime();

private:
    /// What a dedicated server remembers of a citizen, so that a far one is not even looked at.
    struct Whereabouts {
        Vec3 position;
        bool watched = true;
    };

    void OnFrame() override;

    void MoveForPlayers(double time);

    std::vector<Whereabouts> known; ///< One for each citizen.
    bool hidden = false;            ///< All citizens were last presented without a viewer.
};

} // namespace Zolvan
