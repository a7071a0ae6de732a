/*
 * Parks vehicles in a hosted game and checks who may sit in them, how a driver gets out, when a
 * vehicle returns to its place and what a crash does to it. Park points vehicle, seat and physics
 * at the newest vehicle and leaves earlier ones standing; the fixture's helpers work on those
 * three. Many steps are a request, a short run of frames and a look at the outcome. The last two
 * tests run on the bare engine, where the peace zone is in force.
 */
#include "content/Content.h"
#include "engine/net/NetworkConnection.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/characters/vehicles/VehicleDeformation.h"
#include "game/characters/vehicles/VehicleSpawner.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/justice/CivicLocations.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/lifestyle/CityVenueCatalog.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/session/progression/PlayerGarage.h"
#include "game/world/WaterSurface.h"
#include "support/game/DrivingTest.h"

namespace Zolvan {
namespace {

class VehicleTest : public DrivingTest {
protected:
    VehicleTest() { Park(VehicleTemplates::Sedan); }

    bool Exits()
    {
        seat->RequestExit();
        RunFor(0.35);
        return !seat->Driver();
    }

    // Goes through the interactor as a player does: it gets time to find the seat before the
    // request, and the request gets time to be answered.
    bool EntersByTheOffer()
    {
        RunFor(0.2);
        player->interactor->RequestInteraction();
        RunFor(0.4);
        return bool(seat->Driver());
    }

    /// Its bed is the field, 3.5 m down.
    static void AddRiver()
    {
        const ActivationHold hold;
        SceneObject::Create("River").Add<WaterSurface>().triangles = {
            Field + Vec3{30, 3.5, -30}, Field + Vec3{30, 3.5, 30}, Field + Vec3{90, 3.5, 0}};
    }
};

TEST_F(VehicleTest, RefusesWhoeverIsFarWalledOffHurtOrNotItsOwner)
{
    // Five refusals follow, one reason at a time: distance, wall, injury, rolling and owner. The
    // wall and the injury are removed again, or they would hide what the later checks show.
    // RejectedEntries counts all five at the end.
    EXPECT_FALSE(TryEnter({-4, 0, 0.1}));

    Collider& wall = AddBox(Field + Vec3{-1.5, 1, 0}, {0.1, 2, 4});
    EXPECT_FALSE(TryEnter({-2, 0, 0.1}));
    wall.Object().DestroyNow();

    player->health->ApplyImpactOnServer(30, player->Object().PointToWorld({0.22, 1.2, 0}),
                                        InjuryCause::Blunt);
    EXPECT_FALSE(TryEnter());
    EXPECT_EQ(seat->ActionTextFor(*player->interactor), "За руль после лечения");
    player->health->TreatInjuriesOnServer();

    physics->Body()->SetVelocity({0, 0, 0.7});
    EXPECT_FALSE(seat->TryInteractOnServer(*player->interactor)) << "it is rolling";

    vehicle->InitializePrivateCar(SpawnBystander(Field + Vec3::Right * 9).NetObject());
    EXPECT_FALSE(TryEnter());
    vehicle->InitializePrivateCar(player->NetObject());
    EXPECT_TRUE(TryEnter());
    EXPECT_EQ(seat->RejectedEntries(), 5);
}

TEST_F(VehicleTest, WhoeverHasBeenLetIntoAVenueTakesNoSeatAtItsDoor)
{
    NetworkLifestyle& life = Own<NetworkLifestyle>();
    // The entrance lies where the sedan is parked, and the interior 300 m below. The same TryEnter
    // works after Exit, so the visit is what bars the seat.
    life.catalog = std::make_shared<CityVenueCatalog>(
        CityVenueCatalog{{{.entrance = Field, .interior = Field + Vec3::Down * 300}}});
    Place(Field + Vec3::Left * 2);
    ASSERT_TRUE(life.ApplyOnServer(LifestyleAction::Enter, 0));
    EXPECT_FALSE(TryEnter());
    ASSERT_TRUE(life.ApplyOnServer(LifestyleAction::Exit, -1));
    EXPECT_TRUE(TryEnter());
}

TEST_F(VehicleTest, AnArmyVehicleRefusesACivilian)
{
    Park(VehicleTemplates::ArmyJeep, {20, 0, 0});
    EXPECT_FALSE(TryEnter());
}

TEST_F(VehicleTest, LetsTheDriverOutOnlyAtRestAndWhereThereIsRoom)
{
    ASSERT_TRUE(TryEnter());
    Drive({.Throttle = 1}, 1);
    EXPECT_FALSE(Exits());
    EXPECT_TRUE(Own<VehicleInputController>().Notice().starts_with("Для выхода остановитесь"));
    ASSERT_TRUE(Stops(5));

    const auto exit = [&](int index) { return seat->exitPoints[index]->Position(); };
    // Blocks three exit points, one with a person and two with boxes. Freeing point 1 must then
    // lead the driver there, as 0 and 2 are still taken.
    SpawnBystander(exit(0));
    Collider& wall = AddBox(exit(1) + Vec3::Up, {1, 2, 1});
    AddBox(exit(2) + Vec3::Up, {1, 2, 1});
    EXPECT_FALSE(Exits());

    wall.Object().DestroyNow();
    EXPECT_TRUE(Exits());
    EXPECT_LT(Distance(player->Position(), exit(1)), 0.2f);
    EXPECT_TRUE(player->motor->Enabled());
}

TEST_F(VehicleTest, OffersItsSeatWhereTheDriverGetsOutBesideAWall)
{
    float x = 0;
    for (const auto name : {VehicleTemplates::Sedan, VehicleTemplates::FireEngine,
                            VehicleTemplates::Scooter, VehicleTemplates::HoverCar}) {
        SCOPED_TRACE(name);
        Park(name, {x += 20, 0, 0});
        RunFor(1);
        ASSERT_TRUE(TryEnter());
        // With the first exit point walled up the driver comes out elsewhere, and the seat must be
        // offered from that very spot.
        AddBox(seat->exitPoints.front()->Position() + Vec3::Up, {0.9, 2, 8});
        ASSERT_TRUE(Exits());
        ASSERT_TRUE(EntersByTheOffer());
        ASSERT_TRUE(Exits());
    }
}

TEST_F(VehicleTest, SeatsAndLetsOutWhoeverHasRoomToStandAtItsDoor)
{
    ASSERT_TRUE(TryEnter() && Exits());
    constexpr float Gap = 0.7f;
    const Bounds hull = vehicle->Require<Collider>().WorldBounds();
    // The middle of the gap, 0.35 m from the hull and from the wall. The box below is 1 m wide, so
    // the extra 0.5 in its centre puts its near face exactly Gap away.
    const Vec3 besideDoor{hull.min.x - Gap / 2, Field.y, Field.z};
    AddBox({hull.min.x - Gap - 0.5f, 1, Field.z}, {1, 2, 8});
    Place(besideDoor);
    ASSERT_TRUE(EntersByTheOffer());
    ASSERT_TRUE(Exits());
    EXPECT_GT(player->Position().x, hull.max.x) << "there is more room";
    ASSERT_TRUE(EntersByTheOffer());

    // Now the right side is just as narrow, and the box behind starts 0.1 m from the hull, so the
    // driver has to make do with the gap at the door.
    AddBox({hull.max.x + Gap + 0.5f, 1, Field.z}, {1, 2, 8});
    AddBox({Field.x, 1, hull.min.z - 0.6f}, {8, 2, 1});
    ASSERT_TRUE(Exits());
    EXPECT_LT(Distance(player->Position(), besideDoor), 0.3f);
    EXPECT_TRUE(EntersByTheOffer());
}

TEST_F(VehicleTest, TakesInputFromItsDriverAloneAndPutsOutOneWhoFaints)
{
    EXPECT_FALSE(vehicle->AcceptInput(player->Owner(), {.Throttle = 1}, 1));
    ASSERT_TRUE(TryEnter());
    EXPECT_FALSE(vehicle->AcceptInput(network->Server().AcceptDetached(), {.Throttle = 1}, 1));
    EXPECT_FALSE(vehicle->AcceptInput(nullptr, {.Throttle = 1}, 1));

    Drive({.Throttle = 1}, 3);
    player->health->ApplyDamageOnServer(100);
    RunFor(0.6);
    // Fainting cuts the throttle first; the driver is put out later, when the car has slowed down.
    EXPECT_EQ(physics->AppliedInput(), VehicleInputState::Stop);
    EXPECT_TRUE(seat->Driver()) << "still too fast";
    EXPECT_TRUE(RunUntil([&] { return !seat->Driver(); }));
}

TEST_F(VehicleTest, ASeatFreedWithoutAnExitLeavesTheDriverWhereItWas)
{
    ASSERT_TRUE(TryEnter());
    Step();
    player->Owner()->Disconnect();
    seat->ServerTick();
    EXPECT_FALSE(seat->Driver());
    EXPECT_LT(Distance(player->Position(), Field), 2);
}

TEST_F(VehicleTest, AResetNeedsRestAndAFreePlace)
{
    const auto resets = [&] {
        vehicle->RequestDevelopmentReset();
        RunFor(0.4);
        return At().Length() < 0.05f;
    };
    ASSERT_TRUE(TryEnter());
    Drive({.Throttle = 1}, 2);
    EXPECT_FALSE(resets());
    ASSERT_TRUE(Stops(5));

    // Lets the first notice expire, so the one read below must come from the second refusal.
    RunFor(8);
    EXPECT_EQ(Own<VehicleInputController>().Notice(), "") << "The last refusal is long ago";
    NetworkPlayer& bystander = SpawnBystander(Field + Vec3::Right * 2);
    EXPECT_FALSE(resets());
    EXPECT_TRUE(Own<VehicleInputController>().Notice().starts_with("Для возврата остановитесь"));
    bystander.NetObject()->Despawn();
    EXPECT_TRUE(resets());
    EXPECT_LT(physics->SpeedKph(), 0.1f);
}

TEST_F(VehicleTest, ReturnsEmptyFromDeepWaterOnceItsPlaceIsFree)
{
    const Vec3 bed{50, 0, 0};
    AddRiver();
    // Park moves the fixture on to the jet ski, so the sedan is kept here. To go back, vehicle,
    // seat and physics must be set together, or the helpers would speak of different vehicles.
    const auto car = vehicle;
    Park(VehicleTemplates::JetSki, bed + Vec3{10, 3.5, 0});
    RunFor(1);
    EXPECT_NEAR(At().y, 3.5, 0.5) << "a boat is at home there";

    vehicle = car;
    seat = car->Seat();
    physics = car->Physics();
    ASSERT_TRUE(TryEnter());
    // The river bed, 3.5 m under water. The car stays there while it is occupied, and then while
    // the bystander stands by its place; it goes home once both are gone.
    physics->PlaceAtRest({Field + bed, {}});
    RunFor(1);
    EXPECT_NEAR(At().x, bed.x, 0.1) << "someone sits in it";

    NetworkPlayer& bystander = SpawnBystander(Field + Vec3::Right * 2);
    ASSERT_TRUE(Exits());
    RunFor(1);
    EXPECT_NEAR(At().x, bed.x, 0.1);
    bystander.NetObject()->Despawn();
    RunFor(0.2);
    EXPECT_LT(At().Length(), 0.05f);
}

TEST_F(VehicleTest, WhatIsParkedAtThePrisonIsThereForEachWhoIsReleased)
{
    AddGround(CivicLocations::Release);
    // Park takes an offset from Field, so Field is subtracted to land at the prison. That spot
    // becomes SpawnPosition, and the next line takes the motorcycle away from it.
    Park(VehicleTemplates::Motorcycle, CivicLocations::Release + Vec3::Right * 40 - Field);
    physics->PlaceAtRest({Field + Vec3::Right * 20, {}});
    NetworkPlayer& rider = SpawnBystander(Field + Vec3::Right * 25);
    for (const bool standsBy : {true, false}) {
        if (!standsBy)
            rider.NetObject()->Despawn();
        Own<NetworkCityRole>().ReleaseFromPrison();
        RunFor(0.2);
        // Covers both rounds: with the rider 5 m off the motorcycle stays away, and without the
        // rider it is back within 1 m.
        EXPECT_EQ(Distance(vehicle->Position(), vehicle->SpawnPosition()) > 1, standsBy);
    }
}

TEST_F(VehicleTest, AnOwnSedanCanBeStoredFromAshoreOnceItLiesInDeepWater)
{
    AddRiver();
    SceneObject::Create("Spawner").Add<VehicleSpawner>().vehicleTemplate =
        Resources::Require<ObjectTemplate>(VehicleTemplates::Sedan);
    auto& parking = SceneObject::Create("Parking").Add<VehicleSpawnPoint>();
    parking.stableId = "city-fleet-test";
    parking.Object().SetPosition(Field);
    Place(Field + Vec3::Back * 6);
    auto& garage = Own<PlayerGarage>();
    garage.Restore(1);
    ASSERT_TRUE(garage.Try(NetworkProgression::IssueCar));

    const Vec3 home = garage.Car()->Position();
    const auto stored = [&](Vec3 place) {
        garage.Car()->Physics()->PlaceAtRest({Field + place, {}});
        RunFor(0.3);
        return garage.Try(NetworkProgression::StoreCar);
    };
    // A second sedan fills the home place. Otherwise the car could return from the water by
    // itself, as in the river test above, before it is stored.
    Park(VehicleTemplates::Sedan, home - Field);
    EXPECT_FALSE(stored({-50, 0, 0})) << "it is far away, on dry land";
    EXPECT_TRUE(stored({50, 0, 0}));
    EXPECT_TRUE(garage.Try(NetworkProgression::IssueCar));
}

TEST_F(VehicleTest, ACrashDentsCopiesOfTheBodyWhereItHit)
{
    const auto body = vehicle->Object().Find("Body_LOD0")->Get<MeshRenderer>();
    // Held to show that the crash swaps in a copy: body->mesh must change while this mesh keeps
    // its points. The vector below copies the numbers, so it cannot change with either.
    const auto shared = body->mesh;
    const std::vector<Vec3> undamaged = shared->Data().positions;
    const SceneObject& leftLamp = *vehicle->Object().Find("Headlamp");
    const Vec3 lampPlace = leftLamp.LocalPosition();
    // Spans x from -2.3 to -0.3, so it meets just the left part of the front and dents one zone.
    AddBox(Field + Vec3{-1.3, 1, 3}, {2, 2, 1});
    physics->Body()->SetVelocity({0, 0, 8.3});
    RunFor(0.2);

    EXPECT_NEAR(vehicle->Dents().frontLeft, 0.34, 0.04);
    EXPECT_EQ(vehicle->Dents().Total(), vehicle->Dents().frontLeft);
    EXPECT_EQ(vehicle->Require<VehicleDeformation>().MeshCount(), 3);
    EXPECT_NE(body->mesh->Data().positions, undamaged);
    EXPECT_EQ(shared->Data().positions, undamaged);
    EXPECT_LT(leftLamp.LocalPosition().z, lampPlace.z - 0.02f) << "it goes in with the wing";

    RunFor(1);
    EXPECT_FALSE(vehicle->ApplyDentOnServer(vehicle->Position(), std::nanf("")));
    EXPECT_FALSE(vehicle->ApplyDentOnServer(vehicle->Position() + Vec3::Right * 60, 1));

    KremlinPeaceZone::LiftWhileAlive(Tracked()); // Only the starter room had it lifted.
    physics->PlaceAtRest({});
    // One metre away and finite, so neither reason above applies and the zone is what refuses.
    EXPECT_FALSE(vehicle->ApplyDentOnServer(vehicle->Position() + Vec3::Right, 1));
}

TEST_F(VehicleTest, WaitsForItsRoadAndComesBackAfterFallingThroughIt)
{
    RunFor(0.1);
    // While the road is marked as not ready the car hangs in place, though its ground is gone.
    // Once marked ready it falls and is brought back to its place.
    physics->SetRoadReady(false);
    ground->SetEnabled(false);
    RunFor(1);
    EXPECT_NEAR(At().y, 0, 0.02);

    physics->SetRoadReady(true);
    ASSERT_TRUE(RunUntil([&] { return At().y < -10; }));
    ground->SetEnabled(true);
    RunFor(1.5);
    EXPECT_EQ(physics->RoadRecoveries(), 1);
    EXPECT_LT(At().Length(), 0.05f);
}

TEST_F(VehicleTest, ComesBackAgainWhenItFallsBeforeItHasLanded)
{
    RunFor(0.1);
    for (const int fall : {1, 2}) {
        ground->SetEnabled(false);
        // A body at rest may be asleep and would not notice that the ground has gone.
        physics->Body()->Wake();
        ASSERT_TRUE(RunUntil([&] { return At().y < -10; }));
        ground->SetEnabled(true);
        // Waits for the count and not for a landing, so the second fall can begin while the car is
        // still in the air.
        ASSERT_TRUE(RunUntil([&] { return physics->RoadRecoveries() == fall; }, 1));
    }
}

/// Without the starter room, which lifts the peace zone.
using PeaceGuardTest = EngineTest;

TEST_F(PeaceGuardTest, AJumpAcrossTheZoneIsUndoneUnlessItIsAReset)
{
    RegisterContent();
    const Vec3 south{0, 0, -200};
    const Vec3 north{0, 0, 900};
    ASSERT_TRUE(KremlinPeaceZone::Crosses(south, north, 3));
    auto& car = Resources::Require<ObjectTemplate>(VehicleTemplates::Sedan)
                    ->Instantiate({south, {}})
                    .Require<VehiclePhysics>();
    car.SetSimulation(true);
    EXPECT_FALSE(car.EnforcePeaceBoundary());

    // Moves the body directly, which counts as a drive across the zone and is undone. PlaceAtRest
    // below starts afresh from the new place, so the same jump stands.
    car.Body()->SetPosition(north);
    EXPECT_TRUE(car.EnforcePeaceBoundary());
    EXPECT_LT(Distance(car.Position(), south), 0.01f);

    car.PlaceAtRest({north, {}});
    EXPECT_FALSE(car.EnforcePeaceBoundary());
}

TEST_F(PeaceGuardTest, ARiderWhomTheZoneHasStoppedTurnsRoundAndLeaves)
{
    RegisterContent();
    AddGround();
    auto& motorcycle = Resources::Require<ObjectTemplate>(VehicleTemplates::Motorcycle)
                           ->Instantiate({{0, 0, -140}, {}})
                           .Require<VehiclePhysics>();
    motorcycle.SetSimulation(true);
    // Rides until goal is passed, northwards when straight and southwards when turning, for 12 s
    // at most. The sign flips the comparison: at z = -130 with goal -127 the turn is done, since
    // -3 * -1 > 0.
    const auto ride = [&](float steering, float goal) {
        return RunUntil(
            [&, tick = 0]() mutable {
                if (++tick % 2 == 0)
                    motorcycle.SetInput({.Throttle = 1, .Steering = steering});
                return (motorcycle.Position().z - goal) * (steering == 0 ? 1 : -1) > 0;
            },
            12);
    };
    EXPECT_FALSE(ride(0, -110));
    EXPECT_TRUE(ride(1, motorcycle.Position().z - 3));
}

} // namespace
} // namespace Zolvan
