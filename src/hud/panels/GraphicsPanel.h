#pragma once

#include "hud/HudPanel.h"

namespace Zolvan {

/// Three graphics presets and nine options, which apply at once and stay on the device.
class GraphicsPanel final : public HudPanel {
public:
    explicit GraphicsPanel(CompactCityHud& hud);

    void Refresh() override;

private:
    std::vector<Ref<UiButton>> presets;
    std::vector<Ref<UiButton>> options;
    Ref<UiText> status;
};

} // namespace Zolvan
