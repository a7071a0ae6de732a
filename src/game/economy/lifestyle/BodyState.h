#pragma once

#include <boost/describe.hpp>

#include <cstdint>

namespace Zolvan {

/// A character's mass and fitness. Stored as all zero until it first changes.
struct BodyState {
    int32_t grams = 0;
    int32_t fitness = 0;
    int64_t mealAt = 0;    ///< Unix seconds from which the next meal may be bought.
    int64_t workoutAt = 0; ///< The same for the next gym workout.

    bool operator==(const BodyState&) const = default;
};
BOOST_DESCRIBE_STRUCT(BodyState, (), (grams, fitness, mealAt, workoutAt))

} // namespace Zolvan
