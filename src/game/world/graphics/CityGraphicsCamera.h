#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

/// Keeps the far clip and the outline of the camera beside it to the graphics settings.
class CityGraphicsCamera final : public Component {
private:
    void OnEnabled() override;
    void OnDisabled() override;
    void Apply();
};

} // namespace Zolvan
