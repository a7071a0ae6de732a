#pragma once

#include <boost/describe.hpp>

#include <cstdint>

namespace Zolvan {

/// A player's coffee point.
struct BusinessLedger {
    int32_t owned = 0;      ///< The level: 0 none, 1 coffee point, 2 pavilion, 3 café.
    int32_t stock = 0;      ///< Portions on the counter.
    int32_t cargo = 0;      ///< Carried: 0 nothing, 10 a batch of goods, 1 a batch of materials.
    int32_t building = 0;   ///< Batches of materials that the paid expansion still needs.
    int64_t till = 0;       ///< Kopeks not yet collected.
    int64_t nextSaleAt = 0; ///< Unix seconds; 0 while the counter is empty.

    bool operator==(const BusinessLedger&) const = default;
};
BOOST_DESCRIBE_STRUCT(BusinessLedger, (), (owned, stock, cargo, building, till, nextSaleAt))

} // namespace Zolvan
