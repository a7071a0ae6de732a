/*
 * Samples the pure functions of time that move buses, metro trains, citizens and animals, with no
 * scene or host. A shared walker compares each sample with the next frame and with one a hundred
 * periods on, to catch jumps, excess speed and drift. The other checks pin single moments whose
 * place, doors or heading can be worked out by hand from the route's lengths and speeds.
 */
#include "game/population/animals/AnimalRoute.h"
#include "game/population/citizens/CitizenRoute.h"
#include "game/population/transit/BusTimetable.h"
#include "game/population/transit/MetroTimetable.h"

#include <gtest/gtest.h>

namespace Zolvan {
namespace {

constexpr double Frame = 0.05;
// A closed loop of 240 m: the last point repeats the first, so lengths can be measured across the
// seam.
const std::vector<Vec3> Square{{0, 0, 0}, {100, 0, 0}, {100, 0, 20}, {0, 0, 20}, {0, 0, 0}};

/// Walks through a whole period, which begins before time 0.
template <class Sampler>
void ExpectSmoothAndPeriodic(Sampler at, double period, float topSpeed)
{
    // The extra second past half a period carries the walk beyond a full cycle, so the wrap is
    // crossed wherever it lies.
    for (double time = -period / 2; time < period / 2 + 1; time += Frame) {
        const auto pose = at(time);
        // At top speed 7 a frame may cover 1.05 * 7 * 0.05 = 0.3675 m; a teleport at a stop or at
        // the wrap exceeds that.
        ASSERT_LE(Distance(pose.position, at(time + Frame).position), 1.05 * topSpeed * Frame)
            << time;
        ASSERT_LT(Distance(pose.position, at(time + 100 * period).position), 0.05f) << time;
        // A sample type without a doors member still compiles here and skips the check.
        if constexpr (requires { pose.doors; })
            ASSERT_TRUE(pose.doors == 0 || pose.speed == 0) << time;
    }
}

TEST(BusTimetable, IsContinuousAndPeriodicWithDoorsOpenOnlyAtRest)
{
    // A leg too short to cruise on, a leg over the route's end, one of no length and a lone stop.
    for (const std::vector<int32_t>& stops : {std::vector{1, 2, 3}, {1, 1, 3}, {2}}) {
        const BusTimetable timetable(Square, stops, 7, 1.4f, 9);
        ExpectSmoothAndPeriodic([&](double time) { return timetable.At(time); },
                                timetable.CycleSeconds(), 7);
    }
    EXPECT_THROW(BusTimetable(Square, {}, 7, 1.4f, 9), std::invalid_argument);
}

TEST(BusTimetable, KeepsItsStopsAndItsDoorTimes)
{
    // Stops are indices into the route's points, here Square[1] and Square[2]; top speed is 7,
    // acceleration 1.4 and the stand at a stop 9 s.
    const BusTimetable timetable(Square, std::vector{1, 2}, 7, 1.4f, 9);
    // The doors move within the 9 s stand: still shut at 0.5, fully open from 1.4 to 7.6, shut
    // again by 8.4, before the bus pulls out.
    for (const auto& [time, doors] : {Vec2{0.5, 0}, {1.4, 1}, {7.6, 1}, {8.4, 0}}) {
        EXPECT_NEAR(timetable.At(time).doors, doors, 1e-4);
        EXPECT_EQ(timetable.At(time).position, Square[1]);
    }
    // Reaching speed 7 and braking again takes 17.5 m each, so a 20 m leg never cruises: it
    // accelerates for half its length and brakes for the rest, about 7.56 s.
    const double shortLeg = 2 * std::sqrt(20 / 1.4);
    // Two stands of 9 s, the short leg, then the other 220 m of the loop: 220 / 7 s plus 7 / 1.4 =
    // 5 s lost to speeding up and braking.
    EXPECT_NEAR(timetable.CycleSeconds(), 18 + shortLeg + 220 / 7.0 + 5, 1e-3);
    // The result is the position in the stop list, not the index of the route point, which would
    // be 2.
    EXPECT_EQ(timetable.At(9.1 + shortLeg).stop, 1);
    // A negative distance wraps round the loop: 5 m before its end lies on the last side, from z
    // 20 down to 0.
    EXPECT_EQ(timetable.Point(-5), Vec3(0, 0, 5));
}

class MetroTimetableTest : public testing::Test {
protected:
    const std::vector<Pose> platforms{
        {{0, 0, 0}}, {{0, 0, 200}}, {{500, 0, 900}, Quat::FromYaw(60)}};
    // Must stay declared after platforms, from which it is initialised.
    const MetroTimetable timetable{platforms};
};

TEST_F(MetroTimetableTest, IsContinuousAndPeriodicForEveryCar)
{
    for (const float car : {-18.0f, 0.0f, 18.0f})
        ExpectSmoothAndPeriodic([&](double time) { return timetable.Evaluate(time, 1, car); },
                                timetable.Cycle(), 1.1f * MetroTimetable::Speed);
    EXPECT_THROW(MetroTimetable(std::span(platforms).first(1)), std::invalid_argument);
}

TEST_F(MetroTimetableTest, TheTrainsStartAtOppositeEndsOnOppositeSides)
{
    const MetroPose first = timetable.Evaluate(5, 0);
    const MetroPose second = timetable.Evaluate(5, 1);
    EXPECT_LT(Distance(first.position, platforms[0].ToWorld({-6.9, 0, 0})), 0.01f);
    // The side is measured in the platform's own frame, so the offset turns with its 60 degrees.
    EXPECT_LT(Distance(second.position, platforms[2].ToWorld({6.9, 0, 0})), 0.01f);
    EXPECT_EQ(second.next, 1);
    EXPECT_NEAR(second.rotation.Yaw(), 60, 0.1) << "it reverses without turning";
}

TEST_F(MetroTimetableTest, AnArrivalComesTrue)
{
    for (double time = 2; time < timetable.Cycle(); time += 7) {
        for (int station = 0; station < 3; ++station) {
            const MetroArrival arrival = timetable.Arrival(time, station, 0);
            const MetroPose then = timetable.Evaluate(time + arrival.seconds, 0);
            EXPECT_EQ(then.station, station) << time;
            EXPECT_EQ(then.next, arrival.nextStation) << time;
            // A wait of 0 means the train already stands there, perhaps with its doors shut; a
            // longer wait has to end with them open.
            EXPECT_TRUE(arrival.seconds == 0 ? then.speed == 0 : then.Open()) << time;
        }
    }
}

TEST(CitizenRoute, IsAPureAndSmoothFunctionOfTheClock)
{
    const std::vector<Vec3> points{{0, 0, 0}, {10, 0, 0}, {10, 0, 10}};
    const CitizenRoute route{points, 1, 2};
    // One way is 20 m at speed 1, the 2 s pause passed as the last argument and a further 0.65 s,
    // so the whole round takes 45.3 s.
    const double half = 0.65f + 20 + 2;
    ExpectSmoothAndPeriodic([&](double time) { return route.At(time, {}); }, 2 * half, 1);
    for (double time = 0; time < 2 * half; time += Frame)
        ASSERT_LT(Angle(route.At(time, {}).direction, route.At(time + Frame, {}).direction), 16)
            << time;

    EXPECT_EQ(route.At(21, {}).position, points.back());
    EXPECT_FALSE(route.At(21, {}).moving);
    // One second into the way back the walker is on the last leg reversed, from z 10 towards 0.
    EXPECT_NEAR(route.At(half + 1, {}).direction.z, -1, 1e-5);
}

TEST(CitizenRoute, OneWithNowhereToGoStandsAtItsFirstPoint)
{
    // Two ways to have nowhere to go: a single point, and a full route at speed 0. The direction
    // passed in is then used as it is.
    for (const CitizenRoute& route : {CitizenRoute{std::span(Square).first(1), 1}, {Square, 0}}) {
        const RouteSample sample = route.At(12, Vec3::Left);
        EXPECT_EQ(sample.position, Square.front());
        EXPECT_EQ(sample.direction, Vec3::Left);
        EXPECT_FALSE(sample.moving);
    }
}

TEST(AnimalRoute, AWalkerRestsAndTurnsWithoutAJump)
{
    // The repeated point makes a leg of no length, which has no direction of its own.
    const AnimalRoute route({{0, 0, 0}, {4, 0, 0}, {4, 0, 0}, {4, 0, 3}});
    for (double time = -30; time < 60; time += Frame) {
        const AnimalSample now = route.Walk(time, 1, 3, true);
        const AnimalSample next = route.Walk(time + Frame, 1, 3, true);
        ASSERT_LE(Distance(now.position, next.position), 1.01 * Frame) << time;
        ASSERT_LT(Angle(now.direction, next.direction), 16) << time;
        ASSERT_GE(next.travelled, now.travelled - 1e-5) << time;
        // The third argument shifts the clock by 3 s in a cycle of 24: at time 15 the phase is 18,
        // inside the closing rest.
        if (Math::Repeat(time + 3, 24) > 17.01)
            ASSERT_EQ(now.velocity, 0) << time;
    }
}

TEST(AnimalRoute, AFlightIsAClosedLoopThroughThePoints)
{
    const AnimalRoute circuit(Square);
    // Each leg takes 15 s whatever its length, so the 100 m sides are flown faster than the
    // average speed of 4; hence the limit of 9 below.
    for (size_t point = 0; point < Square.size(); ++point)
        EXPECT_LT(Distance(circuit.Fly(15.0 * point, 4, 0).position, Square[point]), 0.01f);
    ExpectSmoothAndPeriodic([&](double time) { return circuit.Fly(time, 4, 0); }, 60, 9);

    const AnimalRoute orbit({{-10, 0, 0}, {10, 0, 0}});
    EXPECT_NEAR(orbit.Fly(0, 1, 0).position.Length(), 3, 1e-4);
    // A quarter of a circle of radius 10 at speed 1 takes 2 * Pi * 10 / 4 = 5 * Pi seconds and
    // ends at the second point.
    EXPECT_NEAR(orbit.Fly(5 * Math::Pi, 1, 0).position.x, 10, 1e-4);
}

} // namespace

} // namespace Zolvan
