#pragma once

#include <boost/describe.hpp>

#include <cstdint>

namespace Zolvan {

/// A player's part in a city event. It lasts no longer than the connection.
struct CityEventRun {
    int32_t kind = 0; ///< The event's kind plus 1; 0 when there is no run.
    int32_t day = 0;  ///< The Moscow day it belongs to.
    /// Questions answered, rounds or goals counted, or the race marker to reach next.
    int32_t step = 0;
    int32_t score = 0;  ///< Correct quiz answers.
    int32_t serial = 0; ///< Ties a quiz answer to the run it was given in.
    int32_t place = 0;  ///< The gym's venue number, or the football court's id.
    int64_t until = 0;  ///< The deadline, in Unix seconds of the event clock.

    bool operator==(const CityEventRun&) const = default;
};
BOOST_DESCRIBE_STRUCT(CityEventRun, (), (kind, day, step, score, serial, place, until))

} // namespace Zolvan
