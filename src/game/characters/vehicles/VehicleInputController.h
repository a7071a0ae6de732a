#pragma once

#include "engine/scene/Component.h"
#include "game/characters/vehicles/VehicleInputState.h"
#include "game/shared/Cooldown.h"
#include <string>

namespace Zolvan {

class NetworkPlayer;
class VehicleHUD;
class VehicleSeat;

/// On the local player: turns the driving overlay and the keys into the input of each frame.
class VehicleInputController final : public Component {
public:
    /// While set, `TestInput` stands in for the overlay and the keys.
    bool TestOverride = false;
    VehicleInputState TestInput;

    /// The seat just taken, or none on getting out.
    void Bind(const Ref<VehicleSeat>& taken);

    const Ref<VehicleSeat>& Seat() const { return seat; }
    const VehicleInputState& Current() const { return current; }
    /// Built when the first seat is taken.
    const Ref<VehicleHUD>& HUD() const { return hud; }

    /// The seat's last word to the driver; empty when it is long ago, or there is none.
    std::string Notice() const { return noticeLife.Ready() ? std::string() : notice; }
    void SetNotice(std::string text);

    void ResetInput();
    /// A driver who is not looking at the game brakes.
    void FocusChanged(bool value);

private:
    void OnFrame() override;
    void OnDisabled() override { ResetInput(); }
    void OnDestroyed() override;
    void OnFocusChanged(bool value) override { FocusChanged(value); }
    void OnPauseChanged(bool paused) override { FocusChanged(!paused); }

    bool InControl(const NetworkPlayer& driver) const;
    VehicleInputState ReadControls() const;

    Ref<VehicleSeat> seat;
    Ref<VehicleHUD> hud;
    VehicleInputState current;
    std::string notice;
    Cooldown noticeLife;
    bool focused = true;
};

} // namespace Zolvan
