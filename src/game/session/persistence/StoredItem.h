/*
 * A plain record that compares by value and is described to Boost so that generic code can walk
 * its fields.
 */
#pragma once

#include <boost/describe.hpp>

#include <cstdint>

namespace Zolvan {

/// One saved backpack slot.
struct StoredItem {
    int32_t slot = 0;
    int32_t itemId = 0;
    int32_t quantity = 0;

    bool operator==(const StoredItem&) const = default;
};
BOOST_DESCRIBE_STRUCT(StoredItem, (), (slot, itemId, quantity))

} // namespace Zolvan
