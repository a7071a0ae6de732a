/*
 * Asks for a shot on each frame that the button or T is held with the automatic weapon, and
 * forgets the held button once the player cannot act.
 */
#include "hud/views/AutomaticFireInput.h"

#include "game/characters/input/DesktopInput.h"
#include "game/conflict/combat/NetworkCombat.h"

namespace Zolvan {

void AutomaticFireInput::OnFrame()
{
    if (!combat || !combat->CanActLocally())
        held = false;
    else if (combat->Equipped() == WeaponCatalog::Automatic && (held || DesktopInput::Held(Key::T)))
        combat->Request(CombatAction::Shoot);
}

} // namespace Zolvan
