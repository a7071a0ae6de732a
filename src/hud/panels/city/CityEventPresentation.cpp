/*
 * Turns the raw state of an event run into counts, times and a progress line. The functions keep
 * no state and work from their arguments alone. Completed relies on Total for its upper bound, and
 * Step builds on Completed except for the quiz.
 */
#include "hud/panels/city/CityEventPresentation.h"

#include "game/economy/events/CityEventCalendar.h"
#include "game/economy/events/CityQuiz.h"

#include <fmt/format.h>

#include <algorithm>

namespace Zolvan::CityEventPresentation {
namespace {

// Run kinds are the calendar's kinds shifted by one, so they must not be compared with calendar
// values directly.
constexpr int QuizRun = CityEventCalendar::Quiz + 1;
constexpr int RaceRun = CityEventCalendar::Race + 1;
constexpr int BoxingRun = CityEventCalendar::Boxing + 1;
constexpr int FootballRun = CityEventCalendar::Football + 1;

constexpr int RaceCheckpoints = 4;
constexpr int RoundsOrGoals = 3;

} // namespace

// Kinds other than quiz and race get 3, and so does a value that names no event.
int Total(int runKind)
{
    if (runKind == QuizRun)
        return CityQuiz::RoundLength;
    return runKind == RaceRun ? RaceCheckpoints : RoundsOrGoals;
}

int Completed(const CityEventRun& run)
{
    // A race's step is the checkpoint ahead, counted from 1.
    return std::clamp(run.kind == RaceRun ? run.step - 1 : run.step, 0, Total(run.kind));
}

int64_t Remaining(const CityEventRun& run, int64_t serverNow)
{
    return std::max<int64_t>(0, run.until - serverNow);
}

// Minutes are not split into hours: 3725 seconds give "62:05".
std::string Clock(int64_t seconds)
{
    return fmt::format("{:02}:{:02}", seconds / 60, seconds % 60);
}

// Step 0 has no checkpoint yet, and a step of 5 lies past the last one.
bool RaceTarget(const CityEventRun& run)
{
    return run.kind == RaceRun && run.step > 0 && run.step <= RaceCheckpoints;
}

std::string Step(const CityEventRun& run)
{
    switch (run.kind) {
    case QuizRun:
        // The quiz step counts from 0, so step 0 shows question 1. The clamp keeps the number at
        // the last question once the round is over.
        return fmt::format("Вопрос {} / 5 · верно {}",
                           std::clamp(run.step + 1, 1, CityQuiz::RoundLength), run.score);
    case RaceRun:
        return fmt::format("Отметки {} / 4 · двигайся по порядку", Completed(run));
    case BoxingRun:
        return fmt::format("Раунды {} / 3 · тренируйся у груши", Completed(run));
    case FootballRun:
        return fmt::format("Голы {} / 3 · забивай в этой коробке", Completed(run));
    default:
        return {};
    }
}

} // namespace Zolvan::CityEventPresentation
