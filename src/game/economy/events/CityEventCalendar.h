#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// The weekly events. A day is a Moscow calendar day, counted from 1 for 1 January 1970.
namespace Zolvan::CityEventCalendar {

constexpr int Quiz = 0;
constexpr int Race = 1;
constexpr int Boxing = 2;
constexpr int Football = 3;
constexpr int KindCount = 4;

int Day(int64_t unixSeconds);
/// 0 is Sunday.
int Weekday(int day);
/// "31.12".
std::string Date(int day);

bool Open(int kind, int day);
/// The first day from `day` on which the event is open; `day` itself for an unknown kind.
int Next(int kind, int day);
std::string_view Title(int kind);
/// In roubles. The score matters for the quiz only.
int Reward(int kind, int score);

bool ValidDay(int day);
/// Whether the last rewarded day of an event may change so.
bool ValidTransition(int before, int after, int kind);

} // namespace Zolvan::CityEventCalendar
