/*
 * Works out what an attack does from a fixed table, the weapon in hand and the attacker's skills.
 * `Reference` gives the base row, `With` puts the weapon and the skills on top, and `Knows` tells
 * whether a move is open to the attacker. The functions keep no state.
 */
#include "game/conflict/combat/CombatRules.h"

#include "engine/core/Math.h"

namespace Zolvan {

const CombatRules::Move& CombatRules::Reference(CombatAction action)
{
    // The action's value is the index, so the rows must stay in the order of the enum.
    static constexpr Move Moves[] = {
        {12, 0.45f, 1.65f, 0, 1.35f}, // Punch
        {20, 0.8f, 2.2f, 0, 0.85f},   // Kick
        {24, 0.3f, 65, 0, 1.35f},     // Shoot
        {14, 0.4f, 1.65f, 1, 1.35f},  // Jab
        {19, 0.65f, 1.65f, 2, 1.35f}, // Hook
        {23, 0.85f, 1.4f, 4, 1.35f},  // Uppercut
    };
    static constexpr Move Unknown{0, 0.85f, 1.65f, 0, 1.35f};
    return IsKnownAction(action) ? Moves[static_cast<size_t>(action)] : Unknown;
}

CombatRules::Move CombatRules::With(CombatAction action, const WeaponSpec& weapon,
                                    const Prowess& prowess)
{
    Move move = Reference(action);
    // Kicks, combinations and a punch thrown while holding a firearm keep the table's numbers.
    if (action == CombatAction::Shoot || (action == CombatAction::Punch && !weapon.Firearm())) {
        move.damage = weapon.Damage;
        move.interval = weapon.Interval;
        move.range = weapon.Range;
    }
    // A shot leaves here, so strength and boxing never raise its damage.
    if (action == CombatAction::Shoot) {
        move.interval *= prowess.shootingInterval;
        return move;
    }
    const float power = prowess.strength * (action == CombatAction::Kick ? 1 : prowess.boxingPower);
    // A bare-handed punch of 12 with strength 1.1 and boxing power 1.5 gives 19.8, rounded to 20.
    move.damage = Math::RoundToInt(static_cast<float>(move.damage) * power);
    return move;
}

bool CombatRules::Knows(CombatAction action, const WeaponSpec& weapon, int boxingLevel)
{
    if (!IsCombination(action))
        return IsKnownAction(action);
    // Level 2 opens the jab and the hook, while the uppercut needs 4. A blade rules out all three.
    return !weapon.Blade() && boxingLevel >= Reference(action).requiredBoxing;
}

} // namespace Zolvan
