#pragma once

#include <boost/describe.hpp>

#include <cstdint>
#include <string>

namespace Zolvan {

/// Money or goods that the exchange holds for a player until they are claimed.
struct WorkCredit {
    std::string id;
    std::string order;
    std::string character;
    std::string kind;   ///< "pay" is a worker's wage and counts as a finished job.
    int64_t amount = 0; ///< Kopeks.
    int32_t stock = 0;  ///< Portions.
    bool claimed = false;
};
BOOST_DESCRIBE_STRUCT(WorkCredit, (), (id, order, character, kind, amount, stock, claimed))

} // namespace Zolvan
