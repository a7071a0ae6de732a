#pragma once

#include <cstdint>
#include <string>

namespace Zolvan::Backend {

/// A player's order or a city contract. Money in kopeks, times in Unix seconds.
struct WorkOrder {
    std::string id;
    std::string employer; ///< Empty for a city contract.
    std::string worker;
    /// Live: "open", "accepted", "picked". Finished: "completed", "cancelled", "expired".
    std::string status;
    int64_t job = 0;
    int64_t reward = 0;
    int64_t supplies = 0; ///< What the employer paid for raw material; refunded with the reward.
    int64_t postedAt = 0;
    int64_t expires = 0;
    int64_t pickedAt = 0;
    int64_t finishedAt = 0;
};

} // namespace Zolvan::Backend
