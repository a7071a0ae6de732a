#pragma once

#include <boost/describe.hpp>

#include <cstdint>
#include <string>
#include <vector>

namespace Zolvan {

/// A change of the exchange that rides a character's save, so that it and the wallet are stored
/// together or not at all. Its ids make each one unique.
struct WorkMutation {
    std::string action; ///< "post", "claim", or empty for none.
    std::string order;
    int32_t job = 0;
    int64_t amount = 0; ///< Kopeks offered, or claimed in all.
    int32_t stock = 0;
    std::vector<std::string> credits;

    bool operator==(const WorkMutation&) const = default;
};
BOOST_DESCRIBE_STRUCT(WorkMutation, (), (action, order, job, amount, stock, credits))

} // namespace Zolvan
