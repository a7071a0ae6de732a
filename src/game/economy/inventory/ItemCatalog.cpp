/*
 * Looks items up by id with a linear scan and checks that the catalog's data is usable.
 */
#include "game/economy/inventory/ItemCatalog.h"

#include "engine/core/Text.h"

#include <algorithm>
#include <set>
#include <stdexcept>

namespace Zolvan {

const ItemDefinition* ItemCatalog::TryGet(int id) const
{
    const auto found = std::ranges::find(items, id, &ItemDefinition::id);
    return found == items.end() ? nullptr : &*found;
}

void ItemCatalog::ValidateCatalog() const
{
    if (items.empty())
        throw std::logic_error("ItemCatalog: пустой каталог.");

    std::set<std::string> names;
    for (const ItemDefinition& item : items) {
        // TryGet returns the first match, so a repeated id finds the earlier item at another
        // address. With ids 1, 2, 1 the third item fails here.
        const bool firstOfItsId = TryGet(item.id) == &item;
        if (!item.IsValid() || !firstOfItsId ||
            !names.insert(Text::Upper(item.technicalName)).second) {
            throw std::logic_error(
                "ItemCatalog: отсутствует ссылка/иконка, некорректные данные или повтор ID/имени.");
        }
    }
}

} // namespace Zolvan
