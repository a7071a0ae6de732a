#pragma once

#include "engine/core/Bounds.h"
#include "engine/scene/Component.h"
#include "game/shared/Cooldown.h"

namespace Zolvan {

/// Burns an interior's lamps only while the camera is in it, so that they cost nothing elsewhere.
class InteriorLamps final : public Component {
public:
    Bounds room; ///< In this object's frame.
    Ref<SceneObject> lamps;

private:
    void OnFrame() override;

    Cooldown evaluation;
};

} // namespace Zolvan
