/*
 * Turns running seconds into a day number and an hour.
 */
#include "game/world/environment/WorldCalendar.h"

#include "game/world/environment/ClimateCycle.h"

namespace Zolvan::WorldCalendar {

CalendarState Sample(double seconds)
{
    constexpr double NineInTheMorning = ClimateCycle::DaySeconds * 9 / 24;
    // Second 0 gives 9 / 24 = 0.375 days: day 0, and 0.375 * 24 = hour 9. Flooring keeps the hour
    // from 0 up even for negative seconds.
    const double days = (seconds + NineInTheMorning) / ClimateCycle::DaySeconds;
    return {Math::FloorToInt(days), float((days - std::floor(days)) * 24)};
}

} // namespace Zolvan::WorldCalendar
