/*
 * Drives vehicle templates over a test field and checks how they settle, accelerate, turn, stop
 * and let people in and out. Typically a test parks a model, enters it, holds an input for a time
 * or until a condition is met, then compares position, heading and speed. One parameterised test
 * puts the cars through the same course, and the others look at single models or cases. The steps
 * build on each other: a vehicle is entered before Drive is used, and a check starts from the
 * motion that the previous step left.
 */
#include "engine/physics/Wheel.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "game/conflict/army/ArmyVehicle.h"
#include "game/world/WaterSurface.h"
#include "support/game/DrivingTest.h"

namespace Zolvan {
namespace {

using namespace VehicleTemplates;

class CarHandlingTest : public DrivingTest, public testing::WithParamInterface<std::string_view> {};

TEST_P(CarHandlingTest, StandsPullsAwayHoldsItsLineCornersAndStops)
{
    Park(GetParam());
    // Models that have the component lose it before the first step, so army and civil models run
    // the same course.
    if (const auto army = vehicle->Get<ArmyVehicle>())
        army->DestroyNow();
    RunFor(1);
    EXPECT_TRUE(physics->Body()->IsSleeping());
    EXPECT_LT(At().Length(), 0.02f);
    ASSERT_TRUE(TryEnter());

    Drive({.Throttle = 0.7f}, 2);
    EXPECT_GT(At().z, 1.4f);
    EXPECT_GT(physics->SpeedKph(), 10);
    Drive({.Throttle = 0.45f});
    ASSERT_TRUE(RunUntil([&] { return At().z > 140; }, 30));
    EXPECT_NEAR(At().x, 0, 0.1);

    Drive({.Throttle = 1});
    ASSERT_TRUE(Reaches(physics->maxSpeedKph - 1, 15));
    for (const float steering : {1.0f, -1.0f}) {
        const float before = Heading();
        Drive({.Throttle = 1, .Steering = steering});
        // Tilted by more than about 14 degrees, whose cosine is 0.97, or sliding more than 15
        // degrees off its nose.
        const auto outOfControl = [&] {
            return vehicle->Object().Up().y < 0.97f ||
                   Angle(physics->Body()->Velocity(), vehicle->Object().Forward()) > 15;
        };
        // False is the good result: the two seconds ran out with the car under control. The same
        // wait gives it time to turn for the next check.
        EXPECT_FALSE(RunUntil(outOfControl, 2));
        // Steering as a factor makes both turns positive: a turn of -30 at steering -1 counts as
        // 30.
        EXPECT_GT(Math::DeltaAngle(before, Heading()) * steering, 25);
    }
    EXPECT_TRUE(Stops(6));
}

INSTANTIATE_TEST_SUITE_P(Cars, CarHandlingTest,
                         testing::Values(Sedan, YellowTaxi, GreenSuv, RedCabriolet, Tank300,
                                         RidaDevuzu, VolnaTouring, PoliceCar, Ambulance, FireEngine,
                                         ArmyJeep, ArmyTruck, ArmoredCar),
                         [](const auto& info) { return std::string(info.param); });

using HandlingTest = DrivingTest;

TEST_F(HandlingTest, TheSedanRunsTrueStopsWithinTheRoadAndReverses)
{
    Park(Sedan);
    ASSERT_TRUE(TryEnter());
    Drive({.Throttle = 1});
    ASSERT_TRUE(RunUntil([&] { return At().z > 300; }, 20));
    EXPECT_NEAR(At().x, 0, 0.05);
    EXPECT_NEAR(physics->SpeedKph(), 90, 0.5);

    ASSERT_TRUE(Stops(6));
    const float stoppedAt = At().z;
    EXPECT_NEAR(stoppedAt - 300, 55, 10);

    // The brake that stopped the car must drive it backwards when it is held at a standstill.
    Drive({.Brake = 1}, 4);
    EXPECT_LT(At().z, stoppedAt - 10);
    EXPECT_NEAR(vehicle->Motion().Speed, -22, 1);
}

TEST_F(HandlingTest, EveryPairOfWheelsKeepsTheBodyLevelInATurn)
{
    // EXPECT is used because ASSERT returns without a value, which a lambda with a result does not
    // allow.
    const auto leanInATurn = [this] {
        EXPECT_TRUE(TryEnter());
        Drive({.Throttle = 1});
        EXPECT_TRUE(Reaches(60, 20));
        Drive({.Throttle = 1, .Steering = 1}, 2);
        return Angle(vehicle->Object().Up(), Vec3::Up);
    };
    Park(ArmyTruck);
    vehicle->Get<ArmyVehicle>()->DestroyNow();
    EXPECT_LT(leanInATurn(), 1.4f) << "on three axles";
    vehicle->Object().DestroyNow();

    Park(Sedan);
    // The wheel is destroyed while back() still leads to it, and then its entry goes, so that the
    // physics keeps no dead wheel in its list.
    physics->wheels.back()->Object().DestroyNow();
    physics->wheels.pop_back();
    physics->wheels.shrink_to_fit();
    EXPECT_LT(leanInATurn(), 4) << "on three wheels";
}

TEST_F(HandlingTest, ATaxiRollsAndSteersOnALightThrottleAndTakesAKerb)
{
    Park(YellowTaxi);
    // The slab starts at z 105 - 100 = 5 and is centred on the ground, so 0.15 of its 0.3 height
    // stands up as the kerb.
    AddBox(Field + Vec3{0, 0, 105}, {200, 0.3, 200});
    ASSERT_TRUE(TryEnter());
    Drive({.Throttle = 0.38f});
    ASSERT_TRUE(RunUntil([&] { return At().z > 9; }, 5));
    Drive({.Throttle = 0.1f, .Steering = 1}, 1.5);
    EXPECT_GT(Heading(), 60);
    EXPECT_NEAR(At().y, 0.15, 0.04);
    EXPECT_EQ(vehicle->Dents().Total(), 0);
}

TEST_F(HandlingTest, TheScooterKeepsToItsLimitAndNeverReverses)
{
    Park(Scooter);
    ASSERT_TRUE(TryEnter({-1.25, 0, 0.1}));
    Drive({.Brake = 1, .Steering = 1}, 1);
    EXPECT_LT(At().Length(), 0.02f);
    EXPECT_NEAR(Heading(), 0, 0.5);

    Drive({.Throttle = 0.7f});
    ASSERT_TRUE(Reaches(8, 3));
    Drive({.Throttle = 1}, 4);
    EXPECT_NEAR(physics->SpeedKph(), 24.75, 0.75);
    Drive({.Throttle = 1, .Steering = 1}, 0.35);
    EXPECT_GT(Heading(), 2);
    EXPECT_TRUE(Stops(4));
}

TEST_F(HandlingTest, TheMotorcycleStaysUpThroughTurnsKerbsAndRamps)
{
    Park(Motorcycle);
    AddBox(Field + Vec3{0, 0, 20}, {50, 0.3, 4});
    // The ramp's top passes through the ground near z 40. Tilted by 8 degrees, one end rises about
    // 10 * sin 8 = 1.4 above it.
    AddBox(Field + Vec3{0, -0.5, 40}, {50, 1, 20}, Quat::Euler(-8, 0, 0));
    ASSERT_TRUE(TryEnter({-1.45, 0.1, -0.2}));
    Drive({.Throttle = 1}, 2);
    EXPECT_GT(At().z, 1.5f);
    Drive({.Throttle = 1, .Steering = 0.35f}, 0.6);
    EXPECT_GT(Heading(), 1);

    // A lean of more than about 37 degrees, whose cosine is 0.8, counts as a fall.
    const auto falls = [&] { return vehicle->Object().Up().y < 0.8f; };
    for (const float steering : {0.0f, -1.0f, 1.0f}) {
        Drive({.Throttle = 1, .Steering = steering});
        EXPECT_FALSE(RunUntil(falls, 4)) << steering;
        EXPECT_LT(Angle(physics->Body()->Velocity(), vehicle->Object().Forward()), 15) << steering;
    }
    EXPECT_TRUE(Stops(6));
}

// Sixteen riders, one for each mix of two models, two slopes, two headings and two steering
// directions, run at the same time on pads of their own. They ride up to a wall, must keep their
// heading without throttle, and then must get away with steering and throttle.
TEST_F(HandlingTest, ARiderWhoIsHeldUpTurnsRoundOnTheSpotAndRidesOff)
{
    struct Rider {
        std::string name;
        Ref<VehiclePhysics> vehicle;
        float steering;
        Pose held{};
        bool gone = false;
    };
    std::vector<Rider> riders;
    for (const auto model : {Scooter, Motorcycle})
        for (const float slope : {0.0f, 8.0f})
            for (const float heading : {0.0f, 45.0f})
                for (const float steering : {-1.0f, 1.0f}) {
                    // At a wall, or into a corner.
                    const Vec3 place = Field + Vec3(60.0f * float(riders.size()), 20, 0);
                    const Quat tilt = Quat::Euler(-slope, 0, 0);
                    // The centre lies 1 below the place along the tilt and the slab is 2 thick, so
                    // its top runs through the place. Slabs 50 wide at steps of 60 leave a gap of
                    // 10.
                    AddBox(place + tilt * Vec3::Down, {50, 2, 50}, tilt);
                    // The near faces stand 2.5 ahead and 2.5 to the right, so heading 0 meets a
                    // wall and heading 45 the corner.
                    AddBox(place + Vec3{0, 1, 3}, {20, 6, 1});
                    AddBox(place + Vec3{3, 1, 0}, {1, 6, 20});
                    auto& vehicle = Resources::Require<ObjectTemplate>(model)
                                        ->Instantiate({place, Quat::FromYaw(heading)})
                                        .Require<VehiclePhysics>();
                    vehicle.SetSimulation(true);
                    riders.push_back({fmt::format("{} at {}, up {}, steering {}", model, heading,
                                                  slope, steering),
                                      vehicle, steering});
                }
    // Sets the riders' input anew each time the condition is asked, and succeeds when all are
    // gone. A rider is gone once faster than 1 and over 4 from the held place, and stays so for
    // the rest of the ride with the throttle cut. Steering is given only below speed 1.
    const auto ride = [&](float throttle, bool steers, double seconds) {
        return RunUntil(
            [&] {
                for (Rider& rider : riders) {
                    const float speed = rider.vehicle->SignedSpeed();
                    EXPECT_GT(speed, -0.5f) << rider.name << " reverses";
                    rider.gone |=
                        speed > 1 && Distance(rider.vehicle->Position(), rider.held.position) > 4;
                    rider.vehicle->SetInput({.Throttle = rider.gone ? 0 : throttle,
                                             .Steering = steers && speed < 1 ? rider.steering : 0});
                }
                return std::ranges::all_of(riders, &Rider::gone);
            },
            seconds);
    };

    // This ride only brings the riders up to the walls. The held poses are still unset, so the
    // flags it leaves mean nothing and are cleared below.
    ride(1, false, 3);
    for (Rider& rider : riders) {
        rider.held = rider.vehicle->Object().WorldPose();
        rider.gone = false;
    }
    // Steering alone must not turn a vehicle that stands still.
    EXPECT_FALSE(ride(0, true, 2));
    for (const Rider& rider : riders)
        EXPECT_NEAR(Math::DeltaAngle(rider.held.rotation.Yaw(), rider.vehicle->Object().Yaw()), 0,
                    5)
            << rider.name;
    EXPECT_TRUE(ride(1, true, 12));
    for (const Rider& rider : riders)
        EXPECT_TRUE(rider.gone) << rider.name;
}

TEST_F(HandlingTest, TheJetSkiPlanesTurnsStopsAtTheShoreAndLeavesIt)
{
    // The ground lies level with the lake, so it is switched off to leave the craft to the water.
    ground->SetEnabled(false);
    {
        const ActivationHold hold;
        // A triangle with its shore along z 40 and its tip at z -50. The craft should halt about
        // 1.5 short of that shore.
        SceneObject::Create("Lake").Add<WaterSurface>().triangles = {
            Field + Vec3{-200, 0, 40}, Field + Vec3{200, 0, 40}, Field + Vec3{0, 0, -50}};
    }
    Park(JetSki, Vec3::Up * 0.08f);
    ASSERT_TRUE(TryEnter({-1.45, -1, -0.2}));
    Drive({.Throttle = 1}, 2);
    EXPECT_GT(At().z, 1.5f);
    Drive({.Throttle = 1, .Steering = 0.35f}, 0.6);
    EXPECT_GT(Heading(), 1);

    Drive({.Throttle = 1}, 5);
    EXPECT_NEAR(At().z, 38.5, 0.3);
    EXPECT_TRUE(Stops(1));
    EXPECT_NEAR(At().y, 0.08, 0.01);
    EXPECT_GT(vehicle->Object().Up().y, 0.99f);
    EXPECT_NEAR(seat->TryExitPosition().value().y, -1.02, 0.01);

    Drive({.Throttle = 1, .Steering = 1});
    EXPECT_TRUE(RunUntil([&] { return At().z < 30; }, 10)) << "it cannot leave the shore";
}

TEST_F(HandlingTest, AnOverturnedAmbulanceLetsItsDriverOut)
{
    Park(Ambulance);
    EXPECT_TRUE(seat->TryExitPosition());
    // Dropped on its roof from 2.5 up; two seconds let it come to rest before the exit is asked
    // for.
    physics->PlaceAtRest({Field + Vec3::Up * 2.5f, Quat::Euler(0, 0, 180)});
    RunFor(2);
    EXPECT_LT(vehicle->Object().Up().y, -0.9f);
    EXPECT_NEAR(seat->TryExitPosition().value().y, 0.12, 0.01);
}

TEST_F(HandlingTest, TheHoverCarLiftsOffToDriveAndLetsOutOnlyWhenLanded)
{
    Park(HoverCar, Vec3::Up * VehiclePhysics::LandingHeight);
    ASSERT_TRUE(TryEnter());
    Drive({.Throttle = 1}, 2);
    EXPECT_NEAR(physics->HoverClearance(), 1.1, 0.1);
    EXPECT_GT(At().z, 5);

    // Lift is held and then let go for two seconds, to show that the car stays at the ceiling by
    // itself. Nobody may get out up there.
    Drive({.Lift = 1}, 3);
    Drive({}, 2);
    EXPECT_NEAR(physics->HoverClearance(), VehiclePhysics::HoverCeiling, 0.05);
    EXPECT_FALSE(seat->TryExitPosition());

    Drive({.Handbrake = true}, 4);
    EXPECT_TRUE(physics->HoverLanded());
    EXPECT_TRUE(seat->TryExitPosition());

    // Parked 9 to the right, clear of the hover car. A sedan has wheels, and the flag set before
    // the simulation starts must switch them off.
    Park(Sedan, Vec3::Right * 9);
    physics->hovercraft = true;
    physics->SetSimulation(true);
    EXPECT_FALSE(physics->wheels.front()->Enabled()) << "whatever its model has";
}

TEST_F(HandlingTest, TheHoverCarsBodyIsFineUpCloseAndCoarserAtEachLevel)
{
    Park(HoverCar);
    const auto body = [&](int level) {
        return vehicle->Object()
            .Find(fmt::format("Body_LOD{}", level))
            ->Require<MeshRenderer>()
            .mesh;
    };
    EXPECT_GT(body(0)->VertexCount(), 5000u);
    EXPECT_LT(body(0)->TriangleCount(), 22'000u);
    EXPECT_GT(body(0)->TriangleCount(), body(1)->TriangleCount());
    EXPECT_GT(body(1)->TriangleCount(), body(2)->TriangleCount());
    for (const Vec3 normal : body(0)->Data().normals)
        ASSERT_NEAR(normal.Length(), 1, 0.01);
}

} // namespace
} // namespace Zolvan
