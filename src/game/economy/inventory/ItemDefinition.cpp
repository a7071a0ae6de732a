/*
 * Checks one item by its type: medical items must heal and may stack up to what a slot's 16-bit
 * quantity holds, while quest items and weapons stay single.
 */
#include "game/economy/inventory/ItemDefinition.h"

#include "engine/core/Text.h"

#include <limits>

namespace Zolvan {

bool ItemDefinition::IsValid() const
{
    if (id == 0 || Text::IsBlank(technicalName) || Text::IsBlank(displayName) || !icon)
        return false;
    if (type == ItemType::Medical)
        return healing > 0 && maximumStack >= 1 &&
               maximumStack <= std::numeric_limits<uint16_t>::max();
    return (type == ItemType::Quest || type == ItemType::Weapon) && maximumStack == 1;
}

} // namespace Zolvan
