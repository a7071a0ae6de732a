#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

class Renderer;

/// Hides the renderers below it while the decoration setting is too low. Colliders stay.
class CityDecoration final : public Component {
public:
    /// 0 always shows.
    int minimumQuality = 0;

    const std::vector<Ref<Renderer>>& Renderers() const { return renderers; }

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void Apply();

    std::vector<Ref<Renderer>> renderers;
};

} // namespace Zolvan
