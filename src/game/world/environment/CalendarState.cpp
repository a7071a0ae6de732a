/*
 * Turns a date into a day and hour of the week and tells which schedules are open then. The day
 * changes at midnight, so the hours before two belong to the new day.
 */
#include "game/world/environment/CalendarState.h"

#include "game/world/environment/WorldCalendar.h"

namespace Zolvan {

CalendarState CalendarState::Of(const DateTime& date)
{
    return {date.DayOfWeek() - 1, float(date.HourOfDay())};
}

bool CalendarState::Weekend() const
{
    return day >= WorldCalendar::Saturday;
}

std::string_view CalendarState::Name() const
{
    return WorldCalendar::Names.at(day);
}

bool CalendarState::Allows(ResidentSchedule schedule) const
{
    const bool smallHours = hour < 2;
    switch (schedule) {
    case ResidentSchedule::Daytime:
        return hour >= 8 && hour < 23;
    case ResidentSchedule::Weekend:
        return Weekend() && hour >= 10 && hour < 24;
    case ResidentSchedule::WeekendEvening:
        return Weekend() && (hour >= 17 || smallHours);
    case ResidentSchedule::FridaySaturdayNight:
        // Friday at 23:00 passes by the first part, and Saturday and Sunday at 01:00 by the
        // second; Friday at 01:00 fails both.
        return (hour >= 18 && (day == WorldCalendar::Friday || day == WorldCalendar::Saturday)) ||
               (smallHours && Weekend());
    default:
        return true;
    }
}

} // namespace Zolvan
