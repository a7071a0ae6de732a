#pragma once

#include "engine/net/NetworkRef.h"

#include <boost/describe.hpp>

#include <cstdint>

namespace Zolvan {

enum class TaxiPhase : uint8_t { Off, Pickup, Driving };

/// A passenger's ride; all zero for none.
struct TaxiOrder {
    TaxiPhase phase = TaxiPhase::Off;
    int32_t from = 0; ///< Indices of stops.
    int32_t to = 0;
    NetworkRef car;
    int64_t fare = 0; ///< Kopeks.
};
BOOST_DESCRIBE_STRUCT(TaxiOrder, (), (phase, from, to, car, fare))

} // namespace Zolvan
