/*
 * Converts between Unix seconds and calendar fields in UTC and formats them, leaving leap years
 * and month lengths to std::chrono.
 */
#include "engine/core/DateTime.h"

#include <fmt/format.h>

#include <chrono>

namespace Zolvan {
namespace {

namespace chrono = std::chrono;

chrono::sys_days Midnight(int year, int month, int day)
{
    return chrono::year{year} / month / day;
}

} // namespace

DateTime DateTime::FromUnix(int64_t seconds)
{
    const chrono::sys_seconds moment{chrono::seconds{seconds}};
    // Rounds towards the past, so that sinceMidnight is not negative before 1970: -1 becomes
    // 23:59:59 on 31 December 1969.
    const chrono::sys_days midnight = chrono::floor<chrono::days>(moment);
    const chrono::year_month_day date{midnight};
    const auto sinceMidnight = static_cast<int>((moment - midnight).count());
    return {.year = static_cast<int>(date.year()),
            .month = static_cast<int>(static_cast<unsigned>(date.month())),
            .day = static_cast<int>(static_cast<unsigned>(date.day())),
            .hour = sinceMidnight / 3600,
            .minute = sinceMidnight / 60 % 60,
            .second = sinceMidnight % 60};
}

int64_t DateTime::ToUnix() const
{
    const int64_t days = Midnight(year, month, day).time_since_epoch().count();
    // The time fields are simply added up, so hour 24 gives the next midnight.
    return days * SecondsPerDay + hour * 3600 + minute * 60 + second;
}

int DateTime::DayOfWeek() const
{
    // From 0 for Sunday to 6 for Saturday.
    return static_cast<int>(chrono::weekday{Midnight(year, month, day)}.c_encoding());
}

int DateTime::DayOfYear() const
{
    // 1 January is day 1, and 1 March day 60, or 61 in a leap year.
    return static_cast<int>((Midnight(year, month, day) - Midnight(year, 1, 1)).count()) + 1;
}

std::string DateTime::DateText(char separator) const
{
    // Day first: 5 March 2024 with '.' gives 05.03.2024.
    return fmt::format("{:02}{}{:02}{}{:04}", day, separator, month, separator, year);
}

std::string DateTime::TimeText() const
{
    return fmt::format("{:02}:{:02}", hour, minute);
}

std::string DateTime::IsoText() const
{
    return fmt::format("{:04}-{:02}-{:02}T{}:{:02}Z", year, month, day, TimeText(), second);
}

} // namespace Zolvan
