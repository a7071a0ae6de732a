#pragma once

#include "engine/scene/Component.h"
#include "game/shared/Cooldown.h"
#include <string>

namespace Zolvan {

class TouchLookArea;
class UiCanvas;
class UiText;
class VehicleInputController;
class VehicleSeat;
class VehicleTouchControl;

/// The driver's overlay: pedals, steering, a look area and a status box.
class VehicleHUD final : public Component {
public:
    Ref<VehicleTouchControl> Left;
    Ref<VehicleTouchControl> Right;
    Ref<VehicleTouchControl> Gas;
    Ref<VehicleTouchControl> Brake;
    Ref<VehicleTouchControl> Handbrake;
    Ref<VehicleTouchControl> Rise;
    Ref<VehicleTouchControl> Lower;
    Ref<TouchLookArea> Look;

    /// Builds it as a root object of the owner's scene.
    static VehicleHUD& Create(VehicleInputController& owner);

    /// Lets go of every control.
    void ResetInput();

private:
    void OnDisabled() override { ResetInput(); }
    void OnFrame() override;

    void BuildControls(SceneObject& area);
    void BuildButtons(SceneObject& area);
    void Refresh(const VehicleSeat& seat);
    std::string Hint(const VehicleSeat& seat) const;

    Ref<VehicleInputController> input;
    Ref<UiCanvas> canvas;
    Ref<UiText> status;
    Cooldown refreshes;
};

} // namespace Zolvan
