/*
 * A host and a client take the same bus for one leg, and each runs the same ride with its own
 * checks at every stage. The host picks a stop and tells the client, both board there, and both
 * ask to get off while the bus is moving. After they alight they board again, and the client then
 * leaves the game from its seat. The host checks that the seat is freed, and a returning run
 * checks that the player is back on foot. The bus's place comes from a timetable over shared time,
 * which both sides evaluate for themselves.
 */
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Physics.h"
#include "engine/render/WorldText.h"
#include "engine/scene/Scene.h"
#include "game/characters/input/MobileJoystick.h"
#include "game/population/transit/CityBusTraffic.h"
#include "game/population/transit/CityBusVisual.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/shared/Layers.h"
#include "game/world/environment/WorldClimate.h"
#include "scenarios/work/WorkScenarios.h"
#include "scenarios/work/transit/PassengerScenario.h"

namespace Zolvan {
namespace {

// Buses are numbered from one, so that 0 can stand in the checks as a number no bus has.
constexpr int Bus = 1;
constexpr const char* StopPrefix = "BUS_TEST_STOP:";
/// Both players are at the stop well within this time.
constexpr double HeadStartSeconds = 30;
constexpr double ArrivalSeconds = 140 + HeadStartSeconds;
constexpr double LegSeconds = 120;

/// Two players ride bus 1 for one leg; one of them disconnects in its seat and comes back on foot.
class BusPassengersScenario final : public PassengerScenario {
    Routine Scenario() override
    {
        // Set before anything else, as every helper that asks about the bus or its route reads it.
        traffic = CityBusTraffic::Active();
        Check(traffic && traffic->buses.size() == 9, "NINE_PERSISTENT_RED_BUSES");
        Check(traffic->Object().GetScene().Name().find("Master") != std::string::npos &&
                  traffic->stopIndices.size() == 6,
              "ROUTE_SURVIVES_CHUNK_UNLOAD");
        if (role == Role::Returning)
            Check(!player->InBus() && Walks(), "RECONNECT_ON_FOOT_NO_STALE_SEAT");
        else
            co_await Ride();
        co_await Leave(2);
    }

    Routine Ride()
    {
        // Taken before boarding and compared after the whole ride, including the second boarding,
        // so a fare charged at any point would show.
        const int64_t balance = Balance();
        const int stop =
            co_await (Hosts() ? ChooseStop() : HearStop(StopPrefix, "SERVER_STOP_RECEIVED", 50));
        co_await Board(stop);
        co_await CheckSeated();
        co_await (Hosts() ? CheckStaysAboard() : TakePictures());
        co_await Depart();
        co_await (Hosts() ? AlightAndWatchTheOther() : AlightAndBoardAgain());
        Check(Balance() == balance, "BUS_RIDE_IS_FREE");
    }

    Task<int> ChooseStop()
    {
        // Zero and 999 name no bus, while bus 1 exists but is too far away. All three must be
        // refused.
        Check(!player->TryBoardBusOnServer(0) && !player->TryBoardBusOnServer(999) &&
                  !player->TryBoardBusOnServer(Bus),
              "INVALID_AND_REMOTE_BOARDING_REJECTED");
        Announce("BUS_HOST_READY");
        co_await AwaitPlayers(2, "BUS_REMOTE_JOIN", 150);
        // Looks up where the bus will be in 30 seconds and takes the stop after that one, so both
        // players can get there first. The remainder wraps the route: with six stops, 5 + 1 gives
        // stop 0.
        const int stop = (BusIn(HeadStartSeconds).stop + 1) % int(traffic->stopIndices.size());
        co_await Seconds(2);
        SayStop(StopPrefix, stop);
        co_return stop;
    }

    Routine Board(int stop)
    {
        co_await Travel(StandAt(stop));
        // The stop is compared too, so doors that open at an earlier stop do not count.
        const auto open = [&] {
            return BusNow().stop == stop && CityBusTraffic::BoardingOpen(BusNow());
        };
        // Only for its last seconds is the bus near enough, so the host tries in every frame.
        const auto refusedUntilOpen = [&] {
            // Once the doors are open the test stops at its first half and no boarding is tried.
            // The host therefore stays off the bus here and boards later through the same request
            // as the client.
            CheckQuietly(open() || !player->TryBoardBusOnServer(Bus),
                         "MOVING_BUS_CANNOT_BE_BOARDED");
            return open();
        };
        if (Hosts())
            co_await Until(refusedUntilOpen, "MOVING_BUS_CANNOT_BE_BOARDED", ArrivalSeconds);
        // The host has just seen the doors open, so for it this passes at once. For the client it
        // is the real wait.
        co_await Until(open, "BUS_ARRIVES_AND_OPENS_DOORS", ArrivalSeconds);
        co_await Until([this] { return hud->BusPanelVisible(); }, "MOBILE_BOARD_BUTTON_VISIBLE", 5);
        co_await Seconds(DoorLagSeconds);
        co_await GetOn("BOARD_ACCEPTED_BY_SERVER");
    }

    Routine CheckSeated()
    {
        const auto signs = Model().GetAllInChildren<WorldText>(Inactive::Include);
        const auto hiddenByWalls = [](const WorldText& sign) {
            return sign.MainMaterial() && sign.MainMaterial()->ShaderName() == Shaders::WorldSign;
        };
        // A model without signs would satisfy Every on an empty list, so the list is checked
        // first.
        Check(!signs.empty() && Every(signs, hiddenByWalls), "BUS_SIGNS_KEEP_WORLD_DEPTH_SHADER");
        Check(!Own<MobileJoystick>().Enabled(), "PASSENGER_JOYSTICK_DISABLED");
        Check(player->BusNumber() == Bus && !Walks() && !player->CanUseActions() &&
                  !player->interactor->CanAct(),
              "PASSENGER_MOVEMENT_AND_ACTIONS_LOCKED");
        Check(!Stream().DevelopmentTeleportTo(Vec3::Zero), "PASSENGER_CANNOT_TELEPORT_AWAY");

        // The two riders are indexed just below, so both must have been replicated before the list
        // is taken.
        co_await Until([this] { return Riders().size() == 2; }, "BOTH_PASSENGERS_REPLICATED", 12);
        const auto riders = Riders();
        Check(riders[0]->BusSeatIndex() != riders[1]->BusSeatIndex() &&
                  NetworkPlayer::BusOccupants(Bus) == 2,
              "SERVER_ASSIGNS_DISTINCT_SEATS");
    }

    Routine CheckStaysAboard()
    {
        // The second bus is far away, but this one's door is open beside the player.
        player->Object().SetPosition(Model().PointToWorld(CityBusVisual::BoardingOffset));
        Check(!player->TryBoardBusOnServer(2) && !player->TryBoardBusOnServer(Bus),
              "NO_SECOND_BUS_WHILE_SEATED");

        SceneObject& wall = SceneObject::Create("TestBlockedBusExit");
        wall.SetLayer(Layers::Environment);
        // Placed and turned in the bus's own axes so that it covers the exit whichever way the bus
        // faces. Centred at 2.8 to the side and 3 wide, it reaches from 1.3 to 4.3.
        wall.SetPose(Model().PointToWorld({2.8, 1.2, 2.1}), Model().Rotation());
        wall.Add<BoxCollider>().SetSize({3, 4, 8});
        // The exit is tried in this same frame, so the physics must learn of the new wall first.
        Physics::Sync();
        // The doors must still be open. Otherwise they could be the cause of the refusal, and the
        // wall would have proved nothing.
        Check(CityBusTraffic::BoardingOpen(BusNow()) && !player->TryLeaveBusOnServer() &&
                  player->InBus(),
              "BLOCKED_EXIT_REJECTED");
        wall.Destroy();
        // Gives the removal a frame to take effect before the ride goes on.
        co_await NextFrame();
    }

    Routine TakePictures()
    {
        Daylight();
        co_await Seconds(0.5);
        co_await PresentationShot("bus-red-city", Model().PointToWorld({7, 3, 9}),
                                  Model().Position() + Vec3::Up * 1.6f);
        co_await PresentationShot("bus-passenger-cabin", Model().PointToWorld({0, 2.45, -4.3}),
                                  Model().PointToWorld({0, 1.5, 2.3}));
    }

    Routine Depart()
    {
        co_await Until([this] { return BusNow().speed > 3; }, "BUS_DEPARTS_WITH_PASSENGERS", 25);
        co_await CheckCarried("RIDE_MOVES_PLAYER_THROUGH_CITY");

        // Riders are put on their seats late in the frame.
        co_await EndOfFrame();
        for (const Ref<NetworkPlayer>& rider : Riders()) {
            // The seat is worked out from the timetable and not from the drawn model, so a rider
            // that follows a lagging model fails as well.
            const Vec3 seat = BusNow().ToWorld(CityBusVisual::SeatOffset(rider->BusSeatIndex()));
            Check(Distance(rider->Position(), seat) < 1.6f,
                  fmt::format("PEERS_FOLLOW_AUTHORITATIVE_BUS_{}", rider->ObjectId()));
        }
    }

    Routine AlightAndWatchTheOther()
    {
        // Tried directly on the server while the bus moves. The request after it is the proper way
        // out, and is kept until the next stop.
        Check(!player->TryLeaveBusOnServer() && player->InBus(),
              "SERVER_REJECTS_EXIT_WHILE_MOVING");
        player->RequestBusExit();
        co_await UntilOff("HOST_AND_REMOTE_EXIT_AT_SAME_STOP");
        co_await Until([this] { return Riders().empty(); }, "BOTH_EXITED", 5);
        // Both leave by the same door at the same stop, so the server has to set them down apart.
        Check(GapToOtherPlayer() >= BodyWidth, "SIMULTANEOUS_EXITS_DO_NOT_OVERLAP");
        co_await Seconds(0.8);
        co_await GetOn("HOST_REBOARDS");

        co_await AwaitPlayers(1, "REMOTE_DISCONNECT_RELEASES_SEAT", 20);
        // The one occupant left is the host itself. A seat still held for the departed client
        // would make it 2.
        Check(NetworkPlayer::BusOccupants(Bus) == 1, "DISCONNECTED_SEAT_FREE");
        player->RequestBusExit();
        // At an open door the exit may happen before the request is ever seen as pending, so
        // either sign will do.
        co_await Until([this] { return player->BusExitRequested() || !player->InBus(); },
                       "IMMEDIATE_EXIT_ACKNOWLEDGED", 4);
        co_await UntilOff("HOST_EXITS_AT_STOP");

        Announce("BUS_RECONNECT_READY");
        co_await AwaitPlayers(2, "BUS_ACCOUNT_RECONNECTS", 100);
        co_await AwaitPlayers(1, "BUS_RECONNECTED_CLIENT_LEAVES", 50);
    }

    Routine AlightAndBoardAgain()
    {
        player->RequestBusExit();
        co_await Until([this] { return player->BusExitRequested(); }, "EXIT_QUEUED_ON_SERVER", 8);
        // A second after the server has taken the request the rider must still be seated, which
        // shows that the request waits for a stop.
        co_await Seconds(1);
        Check(player->InBus(), "EXIT_REQUEST_DOES_NOT_EJECT_IN_MOTION");

        co_await UntilOff("AUTOMATIC_EXIT_AT_NEXT_STOP");
        Check(Walks() && player->CanUseActions(), "WALKING_RESTORED_AFTER_RIDE");
        // The ray starts 0.3 above the player's position and is 1.4 long, so it finds ground down
        // to 1.1 below.
        Check(CastAtWorld(player->Position() + Vec3::Up * 0.3f, Vec3::Down, 1.4f),
              "EXIT_HAS_SOLID_GROUND");
        co_await Seconds(0.7);
        Check(!player->InBus() && Walks(), "EXIT_STATE_REMAINS_STABLE");
        // Leaves the client seated on purpose: the scenario ends by disconnecting, and the host is
        // waiting to see that seat released.
        co_await GetOn("REBOARD_FREED_SEAT");
        WorldClimate::Active()->ClearPreview();
    }

    Routine GetOn(std::string label)
    {
        player->RequestBus(Bus);
        co_await Until([this] { return player->InBus(); }, label, 8);
    }

    // Allows a whole leg, because a rider is let off only when the bus next stops.
    Routine UntilOff(std::string label)
    {
        return Until([this] { return !player->InBus(); }, std::move(label), LegSeconds);
    }

    /// Beside the front door, the client a little ahead of the host.
    Vec3 StandAt(int stop) const
    {
        const std::vector<Vec3>& route = traffic->route;
        const size_t point = traffic->stopIndices.at(stop);
        // The heading runs from the route point before the stop to the one after it, which evens
        // out a bend. A stop must therefore not be the first or last point of the route, or at()
        // throws.
        const Quat heading = Quat::LookRotation(route.at(point + 1) - route.at(point - 1));
        // The host stands at 3.2 along the bus and the client at 4.5, which keeps them 1.3 apart.
        return route[point] + heading * Vec3{2.3, 0, Hosts() ? 3.2 : 4.5};
    }

    std::vector<Ref<NetworkPlayer>> Riders() const
    {
        return Where(Players(), [](const NetworkPlayer& each) { return each.BusNumber() == Bus; });
    }

    BusPose BusIn(double seconds) const
    {
        // Evaluate counts buses from zero, so bus 1 is asked for as 0. A positive time looks ahead
        // on the timetable.
        return traffic->Evaluate(CityBusTraffic::SharedTime() + seconds, Bus - 1);
    }
    BusPose BusNow() const { return BusIn(0); }
    SceneObject& Model() const { return traffic->GetBus(Bus)->Object(); }

    Ref<CityBusTraffic> traffic;
};

} // namespace

WorkSmokeTest& WorkScenarios::AddBusPassengers(SceneObject& object)
{
    return object.Add<BusPassengersScenario>();
}

} // namespace Zolvan
