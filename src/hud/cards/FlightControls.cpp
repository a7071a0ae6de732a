/*
 * Connects the HUD to the player's debug flight and shows a hint for flying or swimming. The
 * buttons call the flight directly, while Update reads its state back to set captions and
 * visibility and feeds it the vertical input from the two held buttons.
 */
#include "hud/cards/FlightControls.h"

#include "game/characters/motor/PlayerSwimming.h"
#include "game/characters/vehicles/VehicleTouchControl.h"
#include "game/session/player/AccountDebugFlight.h"
#include "game/session/player/NetworkPlayer.h"
#include "hud/cards/CardStack.h"

namespace Zolvan {

using namespace UiKit;

FlightControls::FlightControls(CompactCityHud& hud)
    : HudElement(hud), flight(Own<AccountDebugFlight>())
{
    debugButton = Button(
        hud, "Дебаг", {433, -102}, {140, 46}, [this] { flight->Toggle(); }, Anchor::TopLeft);
    controls = Box(hud, "FlightControls", {-235, 100}, {400, 165}, Anchor::BottomRight);
    climb =
        Button(controls, "Вверх · E", {-100, 45}, {185, 64}).Object().Add<VehicleTouchControl>();
    descend =
        Button(controls, "Вниз · Q", {100, 45}, {185, 64}).Object().Add<VehicleTouchControl>();
    Button(controls, "Скорость ×4", {-100, -40}, {185, 58},
           [this] { flight->Fast = !flight->Fast; });
    Button(controls, "К персонажу", {100, -40}, {185, 58}, [this] { flight->Stop(); });
    hint = Backed(Label(hud, {}, {0, 45}, {780, 42}, 21, Anchor::Bottom));

    // Joins the bottom column, so the hint moves up when another card there has taken its place.
    hud.Find<CardStack>()->Add(hint->Frame());
    SetActive(debugButton, false);
    SetActive(controls, false);
    SetActive(hint, false);
}

void FlightControls::Update(bool free)
{
    // Without a flight the buttons that use it stay hidden, as the constructor left them.
    if (!flight)
        return;
    const bool flying = flight->Active();
    SetActive(debugButton, free && flight->Allowed() && PlayerAlive() && !Player().InTransport());
    // The same button starts and ends the flight, so its caption follows the flight's state, not
    // the taps.
    debugButton->SetCaption(flying ? "Вернуться" : "Дебаг");
    SetActive(controls, free && flying);
    // The two values are subtracted, so equal pressure on both buttons cancels out to 0.
    flight->VerticalInput = climb->Value() - descend->Value();

    // Flying takes precedence in the text when the character is in the water as well.
    SetActive(hint, free && (flying || PlayerSwimming::InWater(PlayerObject())));
    hint->text = flying ? "Свободная камера · персонаж остаётся на месте"
                        : "Плавание · джойстик / WASD · выход на берег по спуску";
}

} // namespace Zolvan
