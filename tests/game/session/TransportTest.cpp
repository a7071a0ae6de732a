/*
 * Takes a hosted player through bus, metro and owned car on one strip of open ground. Bus and
 * train positions are evaluated from a shared clock, so the tests wait for a phase of the ride and
 * place the player relative to the vehicle at that instant. The car tests begin with IssueCar,
 * which hosts the game itself, and the sprint tests go on to StartSprint, which needs that car.
 */
#include "content/kit/Kit.h"
#include "content/vehicles/VehicleTemplates.h"
#include "engine/physics/Walker.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Objects.h"
#include "engine/scene/Resources.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/characters/vehicles/VehicleSpawnPoint.h"
#include "game/characters/vehicles/VehicleSpawner.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/economy/events/CityEventCalendar.h"
#include "game/population/transit/CityBusTraffic.h"
#include "game/population/transit/CityBusVisual.h"
#include "game/population/transit/MetroLine.h"
#include "game/population/transit/MetroTrainVisual.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/session/progression/NetworkProgression.h"
#include "support/game/GameTest.h"

#include <gmock/gmock.h>

namespace Zolvan {
namespace {

using testing::StartsWith;

/// Open ground south of the starter room, where the sprint is held.
class Transport : public GameTest {
protected:
    // The box is 2 high around y -1, so its top lies at y 0, and it runs from z -50 to z -550.
    Transport() { Kit::AddSolid(street, "Ground", {0, -1, -300}, {400, 2, 500}); }

    NetworkProgression& Growth() const { return Own<NetworkProgression>(); }

    /// Takes the sedan out at a parking spot beside the start of the sprint.
    NetworkVehicle& IssueCar()
    {
        // Set before Host(), which loads the character together with the car it owns.
        backend.character.ownedCar = 1;
        Host();
        street.Add<VehicleSpawner>().vehicleTemplate =
            Resources::Require<ObjectTemplate>(VehicleTemplates::Sedan);
        SceneObject::Create("Parking").Add<VehicleSpawnPoint>().stableId = "city-fleet-0";
        Objects::FindOnly<VehicleSpawnPoint>().Object().SetPosition({0, 0, -145});
        Place({0, 0, -145});
        EXPECT_TRUE(Growth().TryGarageOnServer(NetworkProgression::IssueCar));
        RunFor(1.5);
        return *Growth().PersonalCar();
    }

    // Seats the player from 1.9 to the left of the car's middle, then moves the event clock
    // 172,800 s past the start: the tests begin on a Wednesday and the sprint is held on a Friday.
    void StartSprint(NetworkVehicle& car)
    {
        Place(car.Object().PointToWorld({-1.9, 0, 0.1}));
        ASSERT_TRUE(car.Seat()->TryInteractOnServer(*player->interactor));
        Growth().DevelopmentEventClock(static_cast<int64_t>(StartUtc) + 2 * 86'400);
        ASSERT_TRUE(Growth().TryStartEventOnServer(CityEventCalendar::Race));
    }

    SceneObject& street = SceneObject::Create("Street");
};

TEST_F(Transport, ABusIsBoardedAtItsOpenDoorAndLeftAtTheNextStop)
{
    Host();
    CityBusTraffic* traffic = nullptr;
    {
        // Route, stops and buses are all set before the hold ends, so the component does not start
        // on an empty route.
        const ActivationHold hold;
        traffic = &street.Add<CityBusTraffic>();
        traffic->route = {{0, 0, -100}, {60, 0, -100}, {60, 0, -160}, {0, 0, -160}};
        traffic->stopIndices = {0, 2};
        auto& visual = street.CreateChild("Bus").Add<CityBusVisual>();
        visual.visual = visual.Object().CreateChild("Body");
        traffic->buses = {visual};
    }
    const auto bus = [&] { return traffic->Evaluate(CityBusTraffic::SharedTime(), 0); };
    // The clock may stand anywhere in the timetable, so wait for the beginning of a stop.
    Await([&] { return bus().speed > 2; }, 30);
    Await([&] { return CityBusTraffic::BoardingOpen(bus()); }, 120);

    // The offset is in the bus's own frame and turns with it. At 4.6 to the side the request is
    // answered by a chat line, at 3 it is near enough.
    Place(bus().position + bus().rotation * Vec3{4.6, 0, 3.8});
    player->RequestBus(1);
    Await([&] { return !player->ChatLines().empty(); });
    EXPECT_FALSE(player->InBus());

    Place(bus().position + bus().rotation * Vec3{3, 0, 3.8});
    // Boarding numbers buses from 1 though Evaluate counts from 0, so 2 names a bus that does not
    // exist.
    EXPECT_FALSE(player->TryBoardBusOnServer(2));
    ASSERT_TRUE(player->TryBoardBusOnServer(1));
    EXPECT_FALSE(player->CanUseActions() || player->characterController->Enabled());

    // A request made in motion is only remembered; the rider stays aboard until the next stop.
    Await([&] { return bus().speed > 2; }, 30);
    player->RequestBusExit();
    RunFor(0.5);
    EXPECT_TRUE(player->InBus() && player->BusExitRequested());
    EXPECT_LT(Distance(player->Position(), bus().position), 3);

    Await([&] { return !player->InBus(); }, 60);
    EXPECT_TRUE(player->characterController->Enabled());
    EXPECT_LT(Distance(player->Position(), bus().position), 8);
}

TEST_F(Transport, TheMetroSeatsItsRiderAndPutsOffOneWhoFaints)
{
    Host();
    frameSeconds = 0.05;
    auto& line = street.Add<MetroLine>();
    line.stations = {{.center = {0, 0, -400}, .entrance = {50, 0, -400}},
                     {.center = {0, 0, -150}, .entrance = {50, 0, -150}}};
    line.trains = {street.CreateChild("Train").Add<MetroTrainVisual>()};
    const auto train = [&] { return line.Evaluate(MetroLine::SharedTime(), 0); };

    // The entrance is at z -400, so 3.5 away is too far and 2 away is accepted. Even there, a
    // station that does not exist and the opposite direction are refused.
    Place({50, 0, -396.5});
    EXPECT_FALSE(player->TryMetroPortalOnServer(0, true));
    Place({50, 0, -398});
    EXPECT_FALSE(player->TryMetroPortalOnServer(2, true) ||
                 player->TryMetroPortalOnServer(0, false));
    EXPECT_TRUE(player->TryMetroPortalOnServer(0, true));

    Await([&] { return train().speed > 2; }, 30);
    Await([&] { return train().Open(); }, 60);
    // With two stations the next one is 1 - boardedAt: whoever boards at 0 is put off at 1.
    const int boardedAt = train().station;
    Place(MetroLine::DoorPoint(train(), 0).WithY(0) + Vec3::Right);
    EXPECT_FALSE(player->TryBoardMetroOnServer(2));
    player->RequestMetro(1);
    Await([&] { return player->InMetroRide(); }, 1);

    Await([&] { return train().speed > 10; }, 40);
    EXPECT_LT(Distance(player->Position(), train().position), 25);
    // The damage falls at speed, yet the rider must end up near the next station's centre, not
    // beside the track.
    ASSERT_TRUE(player->health->ApplyDamageOnServer(100));
    Await([&] { return !player->InMetroRide(); }, 60);
    EXPECT_LT(Distance(player->Position(), line.stations[1 - boardedAt].center), 7);
    EXPECT_TRUE(player->characterController->Enabled());
}

TEST_F(Transport, TheSedanIsIssuedOnceStoredFromNearbyAndLeavesWithItsOwner)
{
    // The car appears 6 to the side of the parking spot. Storing it is refused from x -7, which is
    // 13 away, and accepted from x 3.
    EXPECT_LT(FlatDistance(IssueCar().Position(), {6, 0, -145}), 0.3f);
    EXPECT_FALSE(Growth().TryGarageOnServer(NetworkProgression::IssueCar));
    Place({-7, 0, -145});
    EXPECT_FALSE(Growth().TryGarageOnServer(NetworkProgression::StoreCar));
    Place({3, 0, -145});
    EXPECT_TRUE(Growth().TryGarageOnServer(NetworkProgression::StoreCar));
    Step(2);

    ASSERT_TRUE(Growth().TryGarageOnServer(NetworkProgression::IssueCar));
    EXPECT_LT(FlatDistance(Growth().PersonalCar()->Position(), {-6, 0, -145}), 0.3f)
        << "The player stands in the first place";
    player->NetObject()->Despawn();
    Step(2);
    EXPECT_TRUE(Objects::FindAll<NetworkVehicle>().empty());
}

TEST_F(Transport, TheSedanIsNotStoredWithADriverInIt)
{
    NetworkVehicle& car = IssueCar();
    Place(car.Object().PointToWorld({-1.9, 0, 0.1}));
    ASSERT_TRUE(car.Seat()->TryInteractOnServer(*player->interactor));
    // Or the garage would refuse the owner for not being on foot, and never look at the seat.
    player->SetVehicleSeat(nullptr);
    // Only the player's side of the link was cleared, so the seat still has its driver and the
    // refusal must come from there.
    EXPECT_FALSE(Growth().TryGarageOnServer(NetworkProgression::StoreCar));
    EXPECT_THAT(Growth().GarageNotice(), StartsWith("Для хранения выйдите"));
}

TEST_F(Transport, ASprintPaysForEveryMarkerPassed)
{
    NetworkVehicle& car = IssueCar();
    StartSprint(car);
    // There are 28 placements, from z -150 to -285. Steps of 5 every 0.2 s make 25 a second, which
    // does not count as a jump.
    for (float z = -150; z > -290; z -= 5) {
        car.Physics()->PlaceAtRest({{6, 0.1, z}, {}});
        RunFor(0.2);
    }
    EXPECT_THAT(Growth().EventNotice(), StartsWith("Пятничный спринт: "));
    EXPECT_EQ(Saved().balance, 80'000);
}

TEST_F(Transport, AJumpEndsASprint)
{
    NetworkVehicle& car = IssueCar();
    StartSprint(car);
    // The car was issued near z -145, so this is 35 in one go, seven times the step used in the
    // test above.
    car.Physics()->PlaceAtRest({{6, 0.1, -180}, {}});
    RunFor(0.5);
    EXPECT_THAT(Growth().EventNotice(), StartsWith("Заезд прерван: скачок позиции"));
}

} // namespace
} // namespace Zolvan
