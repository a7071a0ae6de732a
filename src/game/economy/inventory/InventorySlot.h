/*
 * One stack of items, where a zero in either the id or the quantity makes the slot empty.
 */
#pragma once

#include <boost/describe.hpp>

#include <cstdint>

namespace Zolvan {

struct InventorySlot {
    uint16_t ItemId = 0;
    uint16_t Quantity = 0;

    bool IsEmpty() const { return ItemId == 0 || Quantity == 0; }
    bool operator==(const InventorySlot&) const = default;
};
BOOST_DESCRIBE_STRUCT(InventorySlot, (), (ItemId, Quantity))

} // namespace Zolvan
