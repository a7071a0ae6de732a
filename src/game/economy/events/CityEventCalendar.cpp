/*
 * Answers which weekly events are open on a day, what they pay and how their last rewarded day may
 * move. Everything is computed from the schedule table and the arguments, with no stored state. An
 * unknown kind is never open and pays nothing.
 */
#include "game/economy/events/CityEventCalendar.h"

#include "engine/core/Math.h"
#include "game/economy/events/CityQuiz.h"
#include "game/world/environment/MoscowTime.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

namespace Zolvan::CityEventCalendar {
namespace {

constexpr int DaysInWeek = 7;
constexpr int LastValidDay = 50'000;
constexpr int Daily = -1;

struct Entry {
    std::string_view title;
    int weekday;
    int rubles; ///< For the quiz, per correct answer.
};

// The position in the table is the event kind, so the order must match the constants Quiz, Race,
// Boxing and Football.
constexpr std::array<Entry, KindCount> Schedule{{{"Квиз 407", Daily, 100},
                                                 {"Пятничный спринт", 5, 800},
                                                 {"Субботний бокс", 6, 500},
                                                 {"Воскресный футбол", 0, 600}}};

bool Known(int kind)
{
    return kind >= 0 && kind < KindCount;
}

} // namespace

int Day(int64_t unixSeconds)
{
    return static_cast<int>((unixSeconds + MoscowTime::OffsetSeconds) / DateTime::SecondsPerDay +
                            1);
}

// Day 1 gives 4, Thursday, and day 4 gives 0, Sunday. The sum is made in 64 bits so that a very
// large day cannot overflow.
int Weekday(int day)
{
    // Day 1 was a Thursday.
    return Math::Wrap(int64_t{day} + 3, DaysInWeek);
}

std::string Date(int day)
{
    // The day is already a Moscow day, so no offset is added: day 1 becomes second 0 and prints as
    // 01.01.
    const DateTime date = DateTime::FromUnix((int64_t{day} - 1) * DateTime::SecondsPerDay);
    return fmt::format("{:02}.{:02}", date.day, date.month);
}

bool Open(int kind, int day)
{
    return Known(kind) &&
           (Schedule[kind].weekday == Daily || Schedule[kind].weekday == Weekday(day));
}

int Next(int kind, int day)
{
    // For boxing on day 7, a Wednesday, the loop stops at three days ahead and returns day 10, a
    // Saturday.
    for (int ahead = 0; ahead < DaysInWeek; ++ahead) {
        if (Open(kind, day + ahead))
            return day + ahead;
    }
    return day;
}

std::string_view Title(int kind)
{
    return Known(kind) ? Schedule[kind].title : "";
}

int Reward(int kind, int score)
{
    if (!Known(kind))
        return 0;
    // A quiz score of 4 pays 400, and a score of 9 is clamped to 5 and pays 500.
    return Schedule[kind].rubles * (kind == Quiz ? std::clamp(score, 0, CityQuiz::RoundLength) : 1);
}

bool ValidDay(int day)
{
    return day >= 0 && day <= LastValidDay;
}

bool ValidTransition(int before, int after, int kind)
{
    // An unchanged day passes even when the event is closed, while a change must go forward to an
    // open day.
    return ValidDay(after) && (after == before || (after > before && Open(kind, after)));
}

} // namespace Zolvan::CityEventCalendar
