#pragma once

#include "hud/HudPanel.h"

namespace Zolvan {

/// The weapons of the catalog: buying them from a vendor nearby, and taking them in hand.
class ArsenalPanel final : public HudPanel {
public:
    explicit ArsenalPanel(CompactCityHud& hud);

    void Refresh() override;

private:
    struct Row {
        uint16_t weapon;
        Ref<UiText> label;
        Ref<UiButton> buy;
        Ref<UiButton> equip;
    };

    Ref<UiText> summary;
    std::vector<Row> rows;
    Ref<UiButton> disarm;
};

} // namespace Zolvan
