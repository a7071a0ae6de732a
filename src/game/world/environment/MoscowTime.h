/*
 * Turns Unix seconds into the city's calendar time by a fixed offset, and compares two such times
 * by date alone.
 */
#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Math.h"

/// The city's time zone, which has no daylight saving.
namespace Zolvan::MoscowTime {

constexpr int64_t OffsetSeconds = 3 * 3600;

inline DateTime FromUnix(double seconds)
{
    // Clamping before the cast keeps huge or negative input in range; 0 gives 03:00 on 1 January
    // 1970.
    constexpr double EndOfYear9999 = 253'402'300'799;
    return DateTime::FromUnix(Math::ToInt64(Math::Clamp(seconds, 0, EndOfYear9999)) +
                              OffsetSeconds);
}

inline bool SameDay(const DateTime& first, const DateTime& second)
{
    return first.year == second.year && first.month == second.month && first.day == second.day;
}

} // namespace Zolvan::MoscowTime
