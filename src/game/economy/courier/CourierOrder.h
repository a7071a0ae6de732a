#pragma once

#include <boost/describe.hpp>

#include <cstdint>

namespace Zolvan {

enum class CourierState : uint8_t { None, GoToPickup, Delivering };

/// A courier's job; all zero for none.
struct CourierOrder {
    CourierState State = CourierState::None;
    uint16_t DestinationId = 0; ///< A delivery point's id; 0 until the parcel is issued.
    uint64_t OrderId = 0;       ///< Counts from 1 across the server.
    int64_t RewardKopeks = 0;   ///< Fixed when the job starts.
    bool ParcelIssued = false;

    bool operator==(const CourierOrder&) const = default;
};
BOOST_DESCRIBE_STRUCT(CourierOrder, (), (State, DestinationId, OrderId, RewardKopeks, ParcelIssued))

} // namespace Zolvan
