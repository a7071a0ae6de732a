#pragma once

#include <boost/describe.hpp>

#include <cstdint>
#include <string>

namespace Zolvan {

/// A city contract or a player's order on the exchange. Money in kopeks, times in Unix seconds.
struct WorkContract {
    std::string id;
    std::string employer; ///< Empty for a city contract.
    std::string worker;
    std::string status; ///< "open", "accepted" (heading for the pickup) or "picked".
    int32_t job = 0;    ///< The city contract whose kind, route and steps it uses.
    int64_t reward = 0;
    int64_t supplies = 0;
    int64_t expires = 0;
    int64_t pickedAt = 0;
    int64_t finishedAt = 0;

    bool IsOpen() const { return status == "open"; }
    bool IsAccepted() const { return status == "accepted"; }
    bool IsPicked() const { return status == "picked"; }
};
BOOST_DESCRIBE_STRUCT(WorkContract, (),
                      (id, employer, worker, status, job, reward, supplies, expires, pickedAt,
                       finishedAt))

} // namespace Zolvan
