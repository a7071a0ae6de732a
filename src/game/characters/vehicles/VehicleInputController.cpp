/*
 * Turns touch controls and keys into one input state per frame for the seat that is bound. Bind
 * takes or drops the seat, and creates the overlay on the first one. OnFrame then checks that the
 * driver is in control, reads the controls and clamps the result into the state that Current
 * returns. Loss of focus, a pause and disabling all lead to ResetInput.
 */
#include "game/characters/vehicles/VehicleInputController.h"

#include "game/characters/input/DesktopInput.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehicleHUD.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/characters/vehicles/VehicleTouchControl.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/world/streaming/WorldChunkStreamer.h"

namespace Zolvan {

namespace {

constexpr double NoticeSeconds = 8;

float Held(const Ref<VehicleTouchControl>& control, Key key)
{
    // A key counts as fully pressed and outranks the touch control.
    return DesktopInput::Held(key) ? 1 : control->Value();
}

} // namespace

void VehicleInputController::Bind(const Ref<VehicleSeat>& taken)
{
    seat = taken;
    notice.clear();
    // Nothing held in the last seat may carry over into the new one.
    ResetInput();
    if (seat && !hud)
        hud = VehicleHUD::Create(*this);
    if (hud)
        hud->Object().SetActive(bool(seat));
}

void VehicleInputController::SetNotice(std::string text)
{
    notice = std::move(text);
    noticeLife.Start(NoticeSeconds);
}

void VehicleInputController::ResetInput()
{
    current = {};
    if (hud)
        hud->ResetInput();
}

void VehicleInputController::FocusChanged(bool value)
{
    focused = value;
    if (!focused)
        ResetInput();
}

void VehicleInputController::OnFrame()
{
    const auto driver = seat ? seat->LocalDriver() : nullptr;
    if (!driver || !InControl(*driver)) {
        // A driver out of control brakes fully; with no driver at all the input is neutral.
        current = driver ? VehicleInputState::Stop : VehicleInputState{};
        return;
    }
    // Test input is clamped as well, so both sources obey the same ranges.
    current = (TestOverride ? TestInput : ReadControls()).Clamped();
    if (DesktopInput::Pressed(Key::E))
        seat->RequestExit();
}

void VehicleInputController::OnDestroyed()
{
    if (hud)
        hud->Object().Destroy();
}

bool VehicleInputController::InControl(const NetworkPlayer& driver) const
{
    const auto streamer = WorldChunkStreamer::Active();
    return focused && !driver.ModalOpen() && driver.health->IsAlive() &&
           (!streamer || streamer->Ready());
}

VehicleInputState VehicleInputController::ReadControls() const
{
    const bool hovers = seat->Vehicle()->Physics()->hovercraft;
    // Opposite controls cancel out: left and right together steer 1 - 1 = 0.
    return {
        .Throttle = Held(hud->Gas, Key::W),
        .Brake = Held(hud->Brake, Key::S),
        .Steering = Held(hud->Right, Key::D) - Held(hud->Left, Key::A),
        .Lift = hovers ? Held(hud->Rise, Key::Q) - Held(hud->Lower, Key::Z) : 0,
        .Handbrake = Held(hud->Handbrake, Key::Space) > 0,
    };
}

} // namespace Zolvan
