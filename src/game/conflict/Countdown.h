#pragma once

#include "engine/core/Clock.h"
#include "engine/core/Math.h"

#include <algorithm>

namespace Zolvan {

/// Whole seconds until a moment of unscaled time, rounded up, and 0 once it has come.
inline int SecondsUntil(double unscaledTime)
{
    // Or 180 seconds from now could come back, after rounding in the sum, as 181.
    constexpr double Tolerance = 1e-6;
    return std::max(0, Math::CeilToInt(unscaledTime - Clock::Unscaled() - Tolerance));
}

} // namespace Zolvan
