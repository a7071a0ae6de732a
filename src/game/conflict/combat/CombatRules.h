#pragma once

#include "game/conflict/combat/CombatAction.h"
#include "game/conflict/combat/WeaponCatalog.h"

namespace Zolvan {

/// What an attack is worth, apart from who may make it.
namespace CombatRules {

struct Move {
    int damage;
    float interval; ///< Seconds until the next attack.
    float range;    ///< Metres.
    int requiredBoxing;
    float originHeight; ///< Metres above the feet.
};

/// What the attacker's growth adds.
struct Prowess {
    float strength = 1;
    float boxingPower = 1;
    float shootingInterval = 1;
    int boxingLevel = 0;
};

/// With bare hands, and for a shot with the personal pistol. An unknown action does no damage.
const Move& Reference(CombatAction action);
Move With(CombatAction action, const WeaponSpec& weapon, const Prowess& prowess);
bool Knows(CombatAction action, const WeaponSpec& weapon, int boxingLevel);

} // namespace CombatRules

} // namespace Zolvan
