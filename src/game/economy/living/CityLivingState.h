#pragma once

#include <boost/describe.hpp>

#include <cstdint>

namespace Zolvan {

/// A player's standing in the city. Money in kopeks, times in Unix seconds.
struct CityLivingState {
    int64_t bank = 0;
    int64_t zooAvailableAt = 0;
    int32_t jobs = 0;
    int32_t goals = 0; ///< One bit per claimed goal.

    bool operator==(const CityLivingState&) const = default;
};
BOOST_DESCRIBE_STRUCT(CityLivingState, (), (bank, zooAvailableAt, jobs, goals))

} // namespace Zolvan
