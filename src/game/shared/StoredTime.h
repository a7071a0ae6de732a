#pragma once

#include <algorithm>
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

} // namespace Zolvan
