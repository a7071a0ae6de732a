#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Math.h"

#include <string_view>

namespace Zolvan {

/// When a citizen is out, or a venue is open.
enum class ResidentSchedule : uint8_t {
    Always,
    Daytime,
    Weekend,
    WeekendEvening,
    FridaySaturdayNight
};

/// A point in the week.
struct CalendarState {
    /// Monday is 0.
    int day = 0;
    float hour = 0;

    constexpr CalendarState() = default;
    /// The day wraps into the week.
    constexpr CalendarState(int anyDay, float hour) : day(Math::Wrap(anyDay, 7)), hour(hour) {}

    static CalendarState Of(const DateTime& date);

    bool Weekend() const;
    std::string_view Name() const;
    bool Allows(ResidentSchedule schedule) const;
};

} // namespace Zolvan
