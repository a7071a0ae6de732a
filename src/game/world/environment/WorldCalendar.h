#pragma once

#include "game/world/environment/CalendarState.h"

#include <array>

namespace Zolvan::WorldCalendar {

constexpr int Wednesday = 2;
constexpr int Friday = 4;
constexpr int Saturday = 5;

constexpr std::array<std::string_view, 7> Names = {
    "Понедельник", "Вторник", "Среда", "Четверг", "Пятница", "Суббота", "Воскресенье"};

/// The accelerated calendar that stands in where there is no climate. Second 0 is Monday, 09:00.
CalendarState Sample(double seconds);

} // namespace Zolvan::WorldCalendar
