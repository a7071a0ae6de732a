#pragma once

#include "game/economy/inventory/ItemDefinition.h"

#include <vector>

namespace Zolvan {

/// Every kind of item in the game.
struct ItemCatalog {
    std::vector<ItemDefinition> items;

    /// Null for an unknown id.
    const ItemDefinition* TryGet(int id) const;

    /// Throws `std::logic_error` when it is empty, or an item is invalid or repeats an id or name.
    void ValidateCatalog() const;
};

} // namespace Zolvan
