/*
 * Checks three vehicle rules as plain values, with no scene or host: which driver input is taken
 * and for how long, how throttle and brake turn into drive and braking, and where a hit dents the
 * body. Tick and time are passed in, so no test has to wait.
 */
#include "game/characters/vehicles/DriverInputGate.h"
#include "game/characters/vehicles/VehicleDents.h"
#include "game/characters/vehicles/drive/Pedals.h"

#include <gtest/gtest.h>

namespace Zolvan {
namespace {

constexpr VehicleInputState Gas{.Throttle = 1};

TEST(DriverInputGate, TakesOneNewerInputATickEvenWhenTheSequenceWraps)
{
    DriverInputGate gate;
    EXPECT_TRUE(gate.Accept(Gas, UINT32_MAX - 1, 1, 0));
    EXPECT_FALSE(gate.Accept(Gas, UINT32_MAX, 1, 0));
    EXPECT_FALSE(gate.Accept(Gas, UINT32_MAX - 1, 2, 0));
    // The refusals above used up nothing, so tick 2 is still open. Counted with wrap-around, 0 is
    // two past UINT32_MAX - 1, and UINT32_MAX on the next line is one behind 0.
    EXPECT_TRUE(gate.Accept(Gas, 0, 2, 0));
    EXPECT_FALSE(gate.Accept(Gas, UINT32_MAX, 3, 0));
}

TEST(DriverInputGate, StopsTheVehicleWhenInputIsStaleOrWithdrawn)
{
    DriverInputGate gate;
    EXPECT_EQ(gate.InForce(0), VehicleInputState::Stop);
    ASSERT_TRUE(gate.Accept(Gas, 50, 1, 10));
    // Input taken at 10 holds for about 0.2 s.
    EXPECT_EQ(gate.InForce(10.19), Gas);
    EXPECT_EQ(gate.InForce(10.21), VehicleInputState::Stop);

    gate.Clear();
    EXPECT_EQ(gate.InForce(10), VehicleInputState::Stop);
    EXPECT_TRUE(gate.Accept(Gas, 1, 1, 10)) << "the next driver counts from anywhere";
}

TEST(DriverInputGate, TamesValuesThatAreWildOrNotFinite)
{
    DriverInputGate gate;
    // Finite values are clamped to -1..1, but NaN and infinity become 0 and not the limit.
    ASSERT_TRUE(gate.Accept({std::nanf(""), 100, -100, Math::Infinity, true}, 1, 1, 0));
    EXPECT_EQ(gate.Latest(), (VehicleInputState{0, 1, -1, 0, true}));
}

TEST(Pedals, EachBrakesFirstAndThenDrivesTheOtherWay)
{
    // The brake pedal still brakes at 1.4 and reverses at 0.3, so the switch lies between them.
    // Without a reverse it goes on braking at rest.
    const struct {
        VehicleInputState input;
        float speed;
        bool canReverse;
        Pedals expected;
    } cases[] = {
        {Gas, 0, true, {1, 0}},
        {Gas, -2, true, {0, 1}},
        {{.Brake = 1}, 1.4f, true, {0, 1}},
        {{.Brake = 1}, 0.3f, true, {-1, 0}},
        {{.Brake = 1}, 0, false, {0, 1}},
        {VehicleInputState::Stop, 0, true, {0, 1}},
    };
    for (const auto& [input, speed, canReverse, expected] : cases) {
        const Pedals pedals = Pedals::From(input, speed, canReverse);
        EXPECT_EQ(std::pair(pedals.drive, pedals.brake), std::pair(expected.drive, expected.brake))
            << speed;
    }
}

TEST(VehicleDents, AHitDentsItsOwnZoneInwardsAndNoFartherThanTheLimit)
{
    const Vec3 hits[] = {{-0.7, 0.8, 2}, {0.7, 0.8, 2},  {-0.7, 0.8, -2},
                         {0.7, 0.8, -2}, {-0.9, 0.8, 0}, {0.9, 0.8, 0}};
    for (int zone = 0; zone < VehicleDents::ZoneCount; ++zone) {
        const Vec3 hit = hits[zone];
        ASSERT_EQ(VehicleDents::ZoneAt(hit), zone);
        VehicleDents dents;
        dents.Add(zone, 7);
        EXPECT_EQ(dents.Total(), 1);
        EXPECT_LT(Dot(dents.DisplacementAt(hit), hit.Flat().Normalized()), -0.3f);
        // Flipping x and z gives the opposite side, which must keep its shape.
        EXPECT_LT(dents.DisplacementAt(hit * Vec3{-1, 1, -1}).Length(), 0.01f);
    }
}

} // namespace
} // namespace Zolvan
