/*
 * Checks contract wages and texts, taxi fares and stops, and the odometer that decides whether a
 * distance was really travelled. These are direct calls with fixed numbers, and amounts are in
 * kopeks.
 */
#include "game/economy/Odometer.h"
#include "game/economy/taxi/TaxiRoutes.h"
#include "game/economy/work/CityContracts.h"
#include "game/economy/work/WorkRoutes.h"

#include <gtest/gtest.h>

namespace Zolvan {
namespace {

TEST(CityContractRules, WagesAndTextsFollowTheId)
{
    std::vector<int64_t> wages;
    for (int id = 0; id < CityContracts::Count; ++id)
        wages.push_back(WorkRoutes::Wage(id));
    // The twelve wages form three groups of four, each group paying 5'000 more than the one
    // before: 40'000, 45'000 and 50'000 for ids 0, 4 and 8.
    EXPECT_EQ(wages, (std::vector<int64_t>{40'000, 70'000, 60'000, 90'000, 45'000, 75'000, 65'000,
                                           95'000, 50'000, 80'000, 70'000, 100'000}));
    for (const int id : {-1, CityContracts::Count}) {
        EXPECT_EQ(WorkRoutes::Wage(id), 0);
        EXPECT_EQ(WorkRoutes::Title(id), "Заказ");
        EXPECT_THROW(CityContracts::Get(id), std::out_of_range);
    }

    const WorkContract order{.employer = "someone", .status = "picked", .job = 3};
    EXPECT_EQ(WorkRoutes::Name(&order), "Заказ игрока · Налёт на тайник");
    EXPECT_EQ(WorkRoutes::Step(&order), "Доставить сырьё посреднику");
}

TEST(TaxiRules, FaresFollowTheDistanceAndRidesAlternate)
{
    EXPECT_EQ(TaxiRoutes::Fare(0, 1), 35'500);
    EXPECT_EQ(TaxiRoutes::Fare(2, 1), 38'000);
    EXPECT_EQ(TaxiRoutes::Fare(0, 2), 53'200);
    EXPECT_EQ(TaxiRoutes::NearestStop({3, 0, -270}), 1);
    EXPECT_EQ(TaxiRoutes::NextStop(0, 1), 2);
    EXPECT_EQ(TaxiRoutes::NextStop(2, 2), 0);
}

TEST(Odometer, CountsStepsButNotTeleports)
{
    Odometer odometer;
    odometer.Restart({}, 0);
    odometer.Advance({1.5, 0, 0}, 0.1, Odometer::WalkingLimit);
    // 30 metres in 0.1 seconds is a teleport and is not counted, but the position still moves on.
    // The next 30 metres take half a second and pass the driving limit, giving 1.5 + 30 = 31.5.
    odometer.Advance({31.5, 0, 0}, 0.2, Odometer::WalkingLimit);
    odometer.Advance({61.5, 0, 0}, 0.7, Odometer::DrivingLimit);
    EXPECT_FLOAT_EQ(odometer.Metres(), 31.5f);
    // The metres need not equal the straight line: 31.5 is about 65.6 per cent of 48 and is
    // accepted, while 64.3 per cent of 49 is not.
    EXPECT_TRUE(odometer.Covers({}, {48, 0, 0}));
    EXPECT_FALSE(odometer.Covers({}, {49, 0, 0}));
}

} // namespace
} // namespace Zolvan
