#pragma once

#include <compare>
#include <cstdint>
#include <string>

namespace Zolvan {

/// A Gregorian date and time of day, in no particular zone. For local time add the zone's offset
/// to the Unix seconds before converting.
struct DateTime {
    static constexpr int64_t SecondsPerDay = 86'400;

    int year = 1970;
    int month = 1; ///< 1 to 12.
    int day = 1;   ///< From 1.
    int hour = 0;
    int minute = 0;
    int second = 0;

    static DateTime FromUnix(int64_t seconds);
    int64_t ToUnix() const;

    /// 0 is Sunday.
    int DayOfWeek() const;
    /// 1 is the first of January.
    int DayOfYear() const;
    /// Hours since midnight, with their fraction.
    double HourOfDay() const { return hour + minute / 60.0 + second / 3600.0; }

    /// "31.12.2030".
    std::string DateText(char separator = '.') const;
    /// "07:05".
    std::string TimeText() const;
    /// "2030-12-31T07:05:00Z".
    std::string IsoText() const;

    auto operator<=>(const DateTime&) const = default;
};

} // namespace Zolvan
