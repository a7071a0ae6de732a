#pragma once

#include <cstdint>

namespace Zolvan {

/// Whether saved Unix seconds lie between 1970 and the first second of 2100.
constexpr bool ValidStoredTime(int64_t seconds)
{
    return seconds >= 0 && seconds <= 4'102'444'800;
}

} // namespace Zolvan
