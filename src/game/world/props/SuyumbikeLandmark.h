#pragma once

#include "engine/scene/Component.h"
#include "game/shared/Cooldown.h"

namespace Zolvan {

class Light;

/// The leaning tower, lit from below at night while the local player is near.
class SuyumbikeLandmark final : public Component {
public:
    Ref<SceneObject> tower;
    /// World points in walking order: up to the tower, and round it.
    std::vector<Vec3> approach;
    std::vector<Vec3> walkLoop;
    std::vector<Ref<Light>> uplights;

private:
    void OnFrame() override;

    /// Unscaled seconds.
    Cooldown next;
};

} // namespace Zolvan
