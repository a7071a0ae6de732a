/*
 * Decides on each update which of the jump, fight and combat controls the player sees. The fight
 * button only flips the HUD's shared CombatExpanded flag; the next update turns that flag into
 * visible controls.
 */
#include "hud/cards/ActionButtons.h"

#include "engine/os/Device.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/characters/motor/PlayerSwimming.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/session/player/NetworkPlayer.h"
#include "hud/views/CombatHud.h"

namespace Zolvan {

using namespace UiKit;

ActionButtons::ActionButtons(CompactCityHud& hud) : HudElement(hud), combat(Own<NetworkCombat>())
{
    // Without a CombatHud child the group stays empty, and the fight button can't be pressed.
    if (const auto controls = OwnChild<CombatHud>())
        combatControls = Group(controls->Object());
    fight = Button(
        hud, "Бой", {-105, 270}, {150, 58}, [&hud] { hud.CombatExpanded = !hud.CombatExpanded; },
        Anchor::BottomRight);
    jump = Button(
        hud, Device::IsPhone() ? "Прыжок" : "Прыжок · Space", {-110, 80}, {185, 78},
        [this] { Player().motor->RequestJump(); }, Anchor::BottomRight, 21);
    jump->Object().SetName("JumpButton");
}

void ActionButtons::Update(bool free)
{
    const bool peaceful = !combat || combat->InPeaceZone();
    // Folded here so that the controls don't spring open again when the player walks out of the
    // peace zone.
    if (peaceful)
        hud.CombatExpanded = false;
    const bool armed = combat && combat->Equipped() != 0;
    const bool mayFight = free && !peaceful && !Player().InTransport() &&
                          !Player().DebugViewing() && !PlayerSwimming::InWater(PlayerObject());
    // Something equipped shows the controls whatever the flag says, so the fight button has
    // nothing to fold and is hidden.
    Show(combatControls, mayFight && (armed || hud.CombatExpanded));
    SetActive(fight, mayFight && !armed);
    // On a court there is nothing to fold out.
    fight->interactable =
        combatControls && combatControls->Require<CombatHud>().punch->Object().ActiveSelf();
    fight->SetCaption(hud.CombatExpanded ? "Убрать бой" : "Бой");

    SetActive(jump, free && Player().motor->JumpAllowed());
    // JumpAllowed decides whether the button is there, CanJump whether it can be pressed.
    jump->interactable = Player().motor->CanJump();
}

} // namespace Zolvan
