#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

class Renderer;

/// Shows the local player's own level of business on the site that all players share.
class BusinessSitePresentation final : public Component {
public:
    Ref<SceneObject> scaffold;
    Ref<SceneObject> pavilion;
    Ref<SceneObject> cafe;
    Ref<Renderer> oldRoof; ///< Optional.

private:
    void OnFrame() override;

    int level = -1;
    int building = -1;
};

} // namespace Zolvan
