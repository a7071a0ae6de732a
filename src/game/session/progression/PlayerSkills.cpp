/*
 * Adds gained experience to a player's skills without changing either operand.
 */
#include "game/session/progression/PlayerSkills.h"

#include <algorithm>

namespace Zolvan {

PlayerSkills PlayerSkills::Plus(const PlayerSkills& gain) const
{
    // Copying first carries over the three availability times; those in `gain` are ignored.
    // Endurance 2020 plus 10 stops at 2025.
    PlayerSkills sum = *this;
    sum.endurance = std::min(endurance + gain.endurance, MaximumXp);
    sum.strength = std::min(strength + gain.strength, MaximumXp);
    sum.communication = std::min(communication + gain.communication, MaximumXp);
    sum.reputation = std::min(reputation + gain.reputation, MaximumXp);
    sum.shooting = std::min(shooting + gain.shooting, MaximumTechniqueXp);
    sum.boxing = std::min(boxing + gain.boxing, MaximumTechniqueXp);
    return sum;
}

} // namespace Zolvan
