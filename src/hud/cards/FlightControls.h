#pragma once

#include "hud/HudElement.h"

namespace Zolvan {

class AccountDebugFlight;
class VehicleTouchControl;

/// The debug camera's button and touch controls, and the hint shown while flying or swimming.
class FlightControls final : public HudElement {
public:
    explicit FlightControls(CompactCityHud& hud);

    Ref<UiButton> DebugButton() const { return debugButton; }

    void Update(bool free) override;

private:
    Ref<AccountDebugFlight> flight;
    Ref<UiButton> debugButton;
    Ref<UiRect> controls;
    Ref<VehicleTouchControl> climb;
    Ref<VehicleTouchControl> descend;
    Ref<UiText> hint;
};

} // namespace Zolvan
