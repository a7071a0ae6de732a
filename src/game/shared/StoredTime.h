#pragma once

#include "engine/core/Clock.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace Zolvan {

/// Whether saved Unix seconds lie between 1970 and the first second of 2100.
constexpr bool ValidStoredTime(int64_t seconds)
{
    return seconds >= 0 && seconds <= 4'102'444'800;
}

/// Ends a wait no later than its rule could, set now. One that ends further ahead was begun by a
/// clock that has been put back since.
constexpr void LimitWait(int64_t& until, int64_t now, int64_t longestSeconds)
{
    until = std::min(until, now + longestSeconds);
}

/// By how many seconds the host's clock has been put forward since the first call.
inline int64_t ClockStep()
{
    const double start = Clock::Utc() - Clock::Real();
    static const double firstStart = start;
    return std::llround(start - firstStart);
}

/// Unix seconds by a clock that goes on as before when the host's is set. `ClockStep` is all that
/// lies between the two.
inline int64_t SteadySeconds()
{
    return Clock::UnixSeconds() - ClockStep();
}

} // namespace Zolvan
