/*
 * Builds the bus fleet and the metro in a scene and checks them against a hosted player, physics,
 * cameras and platform signs. Vehicles follow the shared clock, so a test waits until the pose
 * evaluated for that clock is the one it needs, then places the player relative to it and calls
 * the server-side boarding or leaving methods. Evaluate counts vehicles from 0, while GetBus and
 * the boarding calls count from 1.
 */
#include "content/population/transit/Buses.h"
#include "content/population/transit/Metro.h"
#include "engine/input/InputScript.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/WorldText.h"
#include "engine/scene/Objects.h"
#include "engine/ui/Ui.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/economy/lifestyle/CityVenueCatalog.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/population/transit/CityBusTraffic.h"
#include "game/population/transit/CityBusVisual.h"
#include "game/population/transit/MetroLine.h"
#include "game/population/transit/MetroTrainVisual.h"
#include "hud/CompactCityHud.h"
#include "support/game/DrivingTest.h"

namespace Zolvan {
namespace {

class Transit : public GameTest {
protected:
    // The hold lasts until the function returns, so it spans the whole of add and ends before the
    // test goes on.
    void Build(void (*add)(SceneObject&), SceneObject& root)
    {
        const ActivationHold hold;
        add(root);
    }

    // Makes the player's present position the entrance of the one venue in the catalogue. Call it
    // after Host and after Place, since a later move leaves the door behind.
    void PutADoorHere(VenueKind kind)
    {
        const Vec3 spot = player->Position();
        Own<NetworkLifestyle>().catalog = std::make_shared<CityVenueCatalog>(CityVenueCatalog{
            {{.kind = kind, .entrance = spot, .interior = spot + Vec3::Up * 300}}});
    }

    SceneObject& city = SceneObject::Create("City");
};

TEST_F(Transit, AShuttleThatComesAndGoesLeavesTheCityFleetActive)
{
    Build(Buses::AddFleet, city);
    const Ref<CityBusTraffic> fleet = CityBusTraffic::Active();
    ASSERT_TRUE(fleet);
    SceneObject& technopark = SceneObject::Create("Technopark");
    Build(Buses::AddShuttle, technopark);
    EXPECT_EQ(CityBusTraffic::Active(), fleet);
    // The shuttle goes while the fleet stays, and its removal must not clear or replace the active
    // fleet.
    technopark.DestroyNow();
    EXPECT_EQ(CityBusTraffic::Active(), fleet);
    // Bus numbers start at 1, so both 0 and 10 fall outside the fleet and give null.
    EXPECT_FALSE(fleet->GetBus(0) || fleet->GetBus(10));
}

TEST_F(Transit, ARiderIsSetDownOnlyWhereThereIsGroundAndRoom)
{
    Host();
    const BusPose bus{.position = {0, 0, -300}};
    // Nothing has been built under the bus yet, so there is no ground to set the rider down on.
    EXPECT_FALSE(CityBusTraffic::TryExit(*player, bus));

    // The box is 2 high and centred 1 below the bus, which puts its top level with the bus's
    // position.
    AddBox(bus.position + Vec3::Down, {50, 2, 50});
    const std::optional<Vec3> first = CityBusTraffic::TryExit(*player, bus);
    ASSERT_TRUE(first);
    // With the first spot taken, the next answer has to lie at least 0.85 m from it.
    SpawnBystander(*first);
    EXPECT_GE(FlatDistance(CityBusTraffic::TryExit(*player, bus).value(), *first), 0.85f);

    // A wall 20 m long beside the bus, 1.7 to its side, leaves no room, and the result is empty
    // rather than a spot behind the wall.
    AddBox(bus.ToWorld({1.7, 1, 0}), {0.1, 2, 20});
    EXPECT_FALSE(CityBusTraffic::TryExit(*player, bus));
}

TEST_F(Transit, ABusNeverSqueezesTheCameraOfItsRider)
{
    frameSeconds = 0.05;
    Ui::Install();
    Host();
    Own<CompactCityHud>().Close();
    Build(Buses::AddFleet, city);
    const CityBusTraffic& fleet = *CityBusTraffic::Active();
    const auto pose = [&] { return fleet.Evaluate(CityBusTraffic::SharedTime(), 0); };
    // Waiting for movement first makes the next wait catch a stop from its beginning; a bus
    // already standing could close its doors before the rider is placed.
    Await([&] { return pose().speed > 1; }, 60);
    Await([&] { return CityBusTraffic::BoardingOpen(pose()); }, 200);
    // Gives the player something to stand on at this stop, and the camera a floor to meet.
    AddBox(pose().position + Vec3::Down, {60, 2, 60});
    Place(pose().ToWorld({2.2, 0.05, 3.8}), pose().rotation.Yaw());
    ASSERT_TRUE(player->TryBoardBusOnServer(1));
    // The camera's position in the bus's own frame, where a negative z is behind the bus and a
    // positive x is the side the rider boards from.
    const auto eye = [&] {
        return fleet.GetBus(1)->Object().PointToLocal(player->localCamera->Position());
    };

    RunFor(1.5);
    InputScript::Shared().Queue("key Up 0.6");
    Await([] { return InputScript::Shared().Idle(); });
    // The view is tilted up by more than 23 degrees, which lowers the camera towards the ground,
    // yet it has to stay over 10 m behind the bus.
    EXPECT_GT(player->localCamera->Object().Forward().y, 0.4f);
    EXPECT_LT(eye().z, -10);

    ASSERT_TRUE(player->TryLeaveBusOnServer());
    RunFor(0.7);
    EXPECT_GT(Distance(player->localCamera->Position(), player->Position()), 4);
    EXPECT_GT(eye().x, 1.5f) << "on the rider's side of the bus";
}

using BusLane = DrivingTest;

TEST_F(BusLane, ABusSendsCarsAndPeopleAsideAndLeavesTheNextLaneAlone)
{
    SceneObject& city = SceneObject::Create("City");
    {
        const ActivationHold hold;
        Buses::AddFleet(city);
    }
    CityBusVisual& bus = *CityBusTraffic::Active()->GetBus(1);
    // Stops the traffic from placing the bus by its timetable; from here the loop below is what
    // moves it.
    CityBusTraffic::Active()->SetEnabled(false);
    Own<CompactCityHud>().Close();
    Park(VehicleTemplates::Sedan, {-3, 0, 20});
    // Kept before the second Park, which makes vehicle refer to the new car.
    const Ref<NetworkVehicle> neighbour = vehicle;
    // This car stands 0.4 right of the bus's middle and the player 0.3 left of it, so each should
    // be pushed to the nearer side.
    Park(VehicleTemplates::Sedan, {0.4f, 0, 20});
    Place(Field + Vec3{-0.3f, 0.05f, 60});
    RunFor(2);
    // The car must have come to rest, so that what moves it later is the bus.
    ASSERT_TRUE(physics->Body()->IsSleeping());

    constexpr float Speed = 7;
    // Each step covers Speed times the frame's length, so the distance moved agrees with the speed
    // that Apply is told.
    for (float along = 0; along < 100; along += Speed * static_cast<float>(frameSeconds)) {
        bus.Apply({.position = Field + Vec3::Forward * along, .speed = Speed}, false);
        Step();
    }
    EXPECT_GT(At().x, 2);
    // The car started at z 20 and the bus runs to 100: it must be put aside, not carried along in
    // front.
    EXPECT_LT(At().z, 50);
    EXPECT_NEAR(At().y, 0, 0.1);
    const Vec3 person = player->Position() - Field;
    EXPECT_LT(person.x, -1.5);
    EXPECT_LT(person.z, 65);
    EXPECT_LT(Distance(neighbour->Position(), Field + Vec3{-3, 0, 20}), 0.1);
}

TEST_F(Transit, NoTunnelReachesIntoAStation)
{
    Build(AddMetro, city);
    const MetroLine& line = *MetroLine::Active();
    for (const Ref<SceneObject>& tunnel : line.tunnels) {
        for (const MetroStation& station : line.stations) {
            // Takes a vertex from the tunnel's frame to the world and on to the platform's, where
            // Abs folds both halves together. The hall counts as 18 wide and 99.9 long; a vertex
            // at exactly 50 along it is outside, and height is ignored.
            const auto inHall = [&](Vec3 point) {
                const Pose platform{station.center, station.rotation};
                const Vec3 local = Abs(platform.ToLocal(tunnel->PointToWorld(point)));
                return local.x < 9 && local.z < 49.95f;
            };
            const MeshData& mesh = tunnel->Require<MeshRenderer>().mesh->Data();
            EXPECT_TRUE(std::ranges::none_of(mesh.positions, inHall)) << station.title;
        }
    }
}

TEST_F(Transit, OnlyTheDoorThatLetsRidersInOpensAndThePlatformShowsWhere)
{
    Build(Buses::AddFleet, city);
    for (const Vec3 leaf : CityBusTraffic::Active()->GetBus(1)->closedDoorPositions)
        EXPECT_LT(FlatDistance(leaf, CityBusVisual::BoardingOffset), 1);

    Build(AddMetro, city);
    const MetroLine& line = *MetroLine::Active();
    // One entry for each train, station and direction, so a stop seen in several samples is
    // checked once.
    std::set<std::array<int, 3>> stops;
    for (double time = 0; time < line.Cycle(); time += 5) {
        for (const int train : {0, 1}) {
            const MetroPose pose = line.Evaluate(time, train);
            // The order matters: a pose with closed doors leaves before insert, otherwise the stop
            // would count as seen and its open doors would go unchecked.
            if (!pose.Open() || !stops.insert({train, pose.station, pose.next}).second)
                continue;
            const Vec3 door = MetroLine::DoorPoint(pose, train);
            // Moves the scene's trains and signs to the sampled time; before this the leaves would
            // still stand where an earlier sample left them.
            line.Present(time, pose.position);
            for (const Ref<SceneObject>& leaf : line.trains[train]->doors)
                EXPECT_LT(FlatDistance(leaf->Position(), door), 1.6f);
            const Ref<SceneObject>& hall = line.stations[pose.station].hall;
            // The sign reads "boarding" and must hang within 1 m of the door in plan.
            EXPECT_TRUE(std::ranges::any_of(
                hall->GetAllInChildren<WorldText>(), [&](const Ref<WorldText>& sign) {
                    return sign->text == "ПОСАДКА" && FlatDistance(sign->Position(), door) < 1;
                }));
        }
    }
    // Twenty stops for each of two trains, as eleven stations give when the nine inner ones are
    // served both ways and the two ends once.
    EXPECT_EQ(stops.size(), 40u);
}

TEST_F(Transit, ATrainIsBoardedAtItsOpenDoorAndLeftAtTheNextStation)
{
    frameSeconds = 0.1;
    Host();
    Build(AddMetro, city);
    const MetroLine& line = *MetroLine::Active();
    const auto train = [&] { return line.Evaluate(MetroLine::SharedTime(), 0); };
    Await([&] { return train().speed > 5; }, 40);
    Await([&] { return train().Open(); }, 170);
    // Both stations are looked up while the train stands; after departure the same expressions
    // would name others.
    const MetroStation& here = line.stations[train().station];
    const MetroStation& next = line.stations[train().next];

    Place(here.PlatformPoint(-4, 12));
    EXPECT_FALSE(player->TryBoardMetroOnServer(1)) << "too far from the door";
    // Same side of the platform as before but 8 m nearer along it, which is within reach of the
    // open door.
    Place(here.PlatformPoint(-4, 4));
    EXPECT_FALSE(player->TryBoardMetroOnServer(2)) << "that train is elsewhere";
    PutADoorHere(VenueKind::Club);
    ASSERT_TRUE(Own<NetworkLifestyle>().ApplyOnServer(LifestyleAction::Enter, 0));
    EXPECT_FALSE(player->TryBoardMetroOnServer(1)) << "on the way into the club";
    // Leaving the venue at once frees the player to board while the doors are still open.
    Own<NetworkLifestyle>().ApplyOnServer(LifestyleAction::Exit, -1);
    ASSERT_TRUE(player->TryBoardMetroOnServer(1));

    Await([&] { return train().speed > 5; }, 40);
    EXPECT_FALSE(player->TryLeaveMetroOnServer());
    // Asked for in motion, where leaving has just been refused; the request is kept until the
    // train reaches the next station.
    player->RequestMetroExit();
    Await([&] { return !player->InMetroRide(); }, 170);
    RunFor(1);
    EXPECT_LT(Distance(player->Position(), next.PlatformPoint(-3.9f, 4)), 0.3f);
}

TEST_F(Transit, TheKeyHelpsAFriendOnThePlatformUpBeforeItOpensADoor)
{
    Ui::Install();
    // Set before Host, which brings the player in with this stored character.
    backend.character.profile =
        CharacterProfile{.name = "Азат", .strength = 3, .reputation = 3, .customizationVersion = 1};
    Host();
    Build(AddMetro, city);
    const MetroStation& station = MetroLine::Active()->stations[0];
    NetworkPlayer& friendOnFloor = SpawnBystander(station.PlatformPoint(0, -20));
    friendOnFloor.health->ApplyDamageOnServer(100);
    // The player stands 1.3 m from the friend and faces along the platform towards him, with the
    // venue's door on the same spot, so one key press could mean either action.
    Place(station.PlatformPoint(0, -21.3f), station.rotation.Yaw());
    PutADoorHere(VenueKind::Mall);
    const auto pressKey = [&] {
        InputScript::Shared().Queue("key E");
        RunFor(1);
    };

    pressKey();
    EXPECT_TRUE(friendOnFloor.health->IsAlive());
    EXPECT_EQ(Own<NetworkLifestyle>().Inside(), 0);
    // With the friend on his feet again, the same key now reaches the door.
    pressKey();
    EXPECT_EQ(Own<NetworkLifestyle>().Inside(), 1);
}

} // namespace

} // namespace Zolvan
