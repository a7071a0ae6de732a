/*
 * Pins the event calendar, its rewards and the quiz to fixed values. A UTC second becomes a Moscow
 * day number, and that number decides which events are open, when the next one falls and which
 * quiz round is asked.
 */
#include "game/economy/events/CityEventCalendar.h"
#include "game/economy/events/CityQuiz.h"

#include <gtest/gtest.h>

namespace Zolvan {
namespace {

using namespace CityEventCalendar;

TEST(CityEventRules, DaysAreMoscowDays)
{
    // 22:13 UTC on 14 November 2023 is already 01:13 on Wednesday the 15th in Moscow. Counting 1
    // January 1970 as day 0 gives 19'676, so the expected 19'677 counts that date as day 1.
    const int wednesday = Day(1'700'000'000);
    EXPECT_EQ(wednesday, 19'677);
    EXPECT_TRUE(Open(Quiz, wednesday));
    EXPECT_EQ(Date(Next(Race, wednesday)), "17.11");
    EXPECT_EQ(Next(Boxing, wednesday), wednesday + 3);
    EXPECT_EQ(Next(Football, wednesday), wednesday + 4);

    // Moscow is three hours ahead, so this second is midnight there and Friday's race opens; one
    // second earlier it is still Thursday.
    constexpr int64_t ThursdayNinePmUtc = 1'700'168'400;
    EXPECT_FALSE(Open(Race, Day(ThursdayNinePmUtc - 1)));
    EXPECT_TRUE(Open(Race, Day(ThursdayNinePmUtc)));

    EXPECT_TRUE(ValidTransition(0, wednesday + 2, Race));
    EXPECT_FALSE(ValidTransition(0, wednesday, Race));
    EXPECT_FALSE(ValidTransition(wednesday, wednesday - 1, Quiz));
}

TEST(CityEventRules, RewardsStayInRange)
{
    EXPECT_EQ(Reward(Quiz, -1), 0);
    EXPECT_EQ(Reward(Quiz, 9), 500);
    EXPECT_EQ(Reward(Race, 0), 800);
    EXPECT_EQ(Reward(4, 5), 0);
}

TEST(CityEventRules, AKnownDayHasAKnownQuizRound)
{
    const int questions[] = {15, 39, 25, 44, 18};
    const int answers[] = {1, 0, 0, 0, 2};
    for (int step = 0; step < CityQuiz::RoundLength; ++step) {
        const QuizQuestion asked = CityQuiz::Question(20'722, step);
        const QuizQuestion& original = CityQuiz::CatalogQuestion(questions[step]);
        EXPECT_EQ(asked.text, original.text);
        EXPECT_EQ(asked.correct, answers[step]);
        // The answers may stand in another order than in the catalogue, so the right one is
        // compared by its text and not by its index.
        EXPECT_EQ(asked.Answer(asked.correct), original.Answer(original.correct));
    }
    EXPECT_EQ(CityQuiz::Question(20'722, 7).text, CityQuiz::CatalogQuestion(18).text);
    EXPECT_NE(CityQuiz::Question(20'723, 0).text, CityQuiz::CatalogQuestion(15).text);
}

} // namespace
} // namespace Zolvan
