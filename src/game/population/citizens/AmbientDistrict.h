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
    void OnFrame() override;

    bool hidden = false; ///< All citizens were last presented without a viewer.
};

} // namespace Zolvan
