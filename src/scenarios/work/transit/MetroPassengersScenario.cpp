/*
 * Takes two players, one hosting and one joining, through a metro trip and checks the server's
 * rules and the replicated state at each step. The host picks a station and names it in the chat.
 * The client waits for that message, so both go down to the same platform. From then on neither
 * tells the other where the train is: each works it out from the timetable at the shared time.
 * Afterwards the host stays to see the client drop out and come back in the returning role, which
 * skips the ride.
 */
#include "game/characters/motor/PlayerSwimming.h"
#include "game/population/transit/MetroLine.h"
#include "game/population/transit/MetroTrainVisual.h"
#include "scenarios/work/WorkScenarios.h"
#include "scenarios/work/transit/PassengerScenario.h"

namespace Zolvan {
namespace {

// Train ids start at 1, while `line->trains` and the timetable calls count from 0, hence `Train -
// 1` there.
constexpr int Train = 1;
constexpr const char* StopPrefix = "METRO_TEST_STOP:";
/// Both players are on the platform well within this time.
constexpr double HeadStartSeconds = 60;
// Upper limit for one leg. Board adds the head start to it, so the train has 260 seconds to
// appear.
constexpr double LegSeconds = 200;

/// Two players go down to a platform, ride train 1 for one leg and come up into another street.
class MetroPassengersScenario final : public PassengerScenario {
    Routine Scenario() override
    {
        line = MetroLine::Active();
        Check(line && line->stations.size() == 11, "METRO_ELEVEN_STATIONS");
        const auto threeCars = [](const MetroTrainVisual& train) { return train.cars.size() == 3; };
        Check(line->trains.size() == 2 && Every(line->trains, threeCars), "TWO_THREE_CAR_TRAINS");

        // The returning player must come back on foot, neither seated in the train nor with its
        // character controller still switched off.
        if (role == Role::Returning)
            Check(!player->InMetroRide() && Walks(), "RECONNECT_NO_STALE_METRO_SEAT");
        else
            co_await Ride();
        if (Hosts())
            co_await AwaitReturn();
        co_await Leave(2);
    }

    Routine Ride()
    {
        // Read before the first portal, so that the comparison at the end covers both portals and
        // the ride.
        const int64_t balance = Balance();
        const int stop =
            co_await (Hosts() ? ChooseStation() : HearStop(StopPrefix, "METRO_STOP_RECEIVED", 60));
        co_await GoDown(stop);
        co_await Board(stop);
        if (!Hosts())
            co_await TakePictures(stop);
        co_await Depart();
        co_await Alight();
        // The arrival station is read from the timetable after both have left the train, not
        // derived from the boarding stop.
        co_await GoUp(TrainNow().station);
        Check(Balance() == balance, "METRO_FREE_ALPHA");
    }

    // Runs on the host. The refusals are tried first, while the player is still in the street, and
    // the stop is chosen once the second player has joined, so that its head start is not spent on
    // waiting.
    Task<int> ChooseStation()
    {
        Check(!player->TryBoardMetroOnServer(0) && !player->TryBoardMetroOnServer(999) &&
                  !player->TryBoardMetroOnServer(Train),
              "METRO_INVALID_AND_REMOTE_BOARD_REJECTED");
        // With eleven stations the indices run from 0 to 10: -1 does not exist, while 10 does and
        // must be refused because the player is not there.
        Check(!player->TryMetroPortalOnServer(-1, true) &&
                  !player->TryMetroPortalOnServer(10, true),
              "REMOTE_METRO_PORTAL_REJECTED");
        Announce("METRO_HOST_READY");
        co_await AwaitPlayers(2, "METRO_REMOTE_JOIN", 150);
        const int stop = FirstStationInReach();
        co_await Seconds(2);
        SayStop(StopPrefix, stop);
        co_return stop;
    }

    // Picks the station that train 1 reaches soonest, leaving out those it reaches before the
    // players could. Waits of 40, 75 and 130 seconds count as infinity, 75 and 130, so station 1
    // wins. On a tie the lower index stays.
    int FirstStationInReach() const
    {
        const auto wait = [this](int station) {
            const float seconds =
                line->Arrival(MetroLine::SharedTime(), station, Train - 1).seconds;
            return seconds >= HeadStartSeconds ? seconds : Math::Infinity;
        };
        int first = 0;
        for (int station = 1; station < std::ssize(line->stations); ++station)
            if (wait(station) < wait(first))
                first = station;
        return first;
    }

    Routine GoDown(int stop)
    {
        // `at` throws on an index outside the list, which matters on the client, whose number
        // arrived as chat text.
        const MetroStation station = line->stations.at(stop);
        // Offsets of -0.6 and 0.6 put the players 1.2 apart, more than BodyWidth. On the platform
        // 3.5 and 4.8 do the same.
        co_await Travel(station.entrance + Vec3::Right * (0.6f * Side()));
        co_await Until([this] { return hud->MetroPanelVisible(); }, "METRO_MOBILE_ENTRY_BUTTON", 8);
        player->RequestMetroPortal(stop, true);
        co_await UntilTransferred(station.PlatformPoint(0, -39), "METRO_ENTER_REAL_PORTAL");
        Check(!PlayerSwimming::InWater(player->Object()), "UNDERGROUND_NOT_RIVER");
        co_await Travel(station.PlatformPoint(-4, Hosts() ? 3.5f : 4.8f));
    }

    Routine Board(int stop)
    {
        // Capturing by reference works here because `stop` lives in this coroutine's frame until
        // the wait is over.
        co_await Until([&] { return TrainNow().station == stop && TrainNow().Open(); },
                       "METRO_ARRIVES_ON_TIMETABLE", LegSeconds + HeadStartSeconds);
        co_await Seconds(DoorLagSeconds);
        player->RequestMetro(Train);
        co_await Until([this] { return player->InMetroRide(); }, "METRO_SERVER_BOARD_ACCEPTED", 8);
        // Each side waits until it sees both riders itself; the seat comparison below indexes two
        // entries and relies on that.
        co_await Until([this] { return Riders().size() == 2; }, "METRO_BOTH_RIDERS_REPLICATE", 12);
        Check(Riders()[0]->MetroSeat() != Riders()[1]->MetroSeat(), "METRO_DISTINCT_SEATS");
        // The teleport is really attempted, and the check passes when it is refused.
        Check(!player->CanUseActions() && !Walks() && !Stream().DevelopmentTeleportTo(Vec3::Zero),
              "METRO_NO_WALK_OR_TELEPORT_IN_RIDE");
    }

    Routine TakePictures(int stop)
    {
        co_await PresentationShot("metro-platform",
                                  line->stations[stop].PlatformPoint(3, 12) + Vec3::Up * 1.8f,
                                  TrainNow().position + Vec3::Up);
        // The cabin camera is placed in the front car's own coordinates, so it sits inside
        // whichever way the track runs.
        const SceneObject& car = *line->trains[Train - 1]->cars.front();
        co_await PresentationShot("metro-cabin", car.PointToWorld({0, 1.8, -7}),
                                  car.PointToWorld({0, 1.3, 4}));
    }

    Routine Depart()
    {
        // Waiting for speed 3 keeps the standing time out of the measurement: a train holding that
        // speed covers 9 in three seconds, just over the 8 that CheckCarried asks for.
        co_await Until([this] { return TrainNow().speed > 3; }, "METRO_DEPARTS", 30);
        co_await CheckCarried("METRO_ACTUALLY_TRANSPORTS_PLAYER");

        // Riders are put on their seats late in the frame.
        co_await EndOfFrame();
        for (const Ref<NetworkPlayer>& rider : Riders()) {
            // Seat and rider are compared with no wait in between, since the train moves on with
            // the shared time.
            const Pose seat =
                line->SeatPoint(MetroLine::SharedTime(), Train - 1, rider->MetroSeat());
            Check(Distance(rider->Position(), seat.position) < 2, "METRO_PEERS_FOLLOW_TRAIN");
        }
    }

    Routine Alight()
    {
        if (Hosts())
            Check(!player->TryLeaveMetroOnServer(), "METRO_MOVING_EXIT_REJECTED");
        // Asked for while the train is moving, so the request has to wait. The check a second
        // later shows that it did not put the player out between stations.
        player->RequestMetroExit();
        co_await Until([this] { return player->MetroExitRequested(); }, "METRO_EXIT_QUEUED", 8);
        co_await Seconds(1);
        Check(player->InMetroRide(), "METRO_QUEUE_DOES_NOT_EJECT");

        co_await Until([this] { return !player->InMetroRide(); }, "METRO_NEXT_STATION_EXIT",
                       LegSeconds);
        // The gap between the players means something only once both are out, so this wait comes
        // before it.
        co_await Until([this] { return Riders().empty(); }, "METRO_BOTH_EXITED", 8);
        Check(Walks() && player->CanUseActions(), "METRO_WALKING_RESTORED");
        if (Hosts())
            Check(GapToOtherPlayer() > BodyWidth, "METRO_SIMULTANEOUS_EXIT_NO_OVERLAP");
    }

    Routine GoUp(int arrived)
    {
        const MetroStation station = line->stations.at(arrived);
        // The offset is turned with the station, so that the players stand side by side across the
        // portal, 1.0 apart.
        co_await Travel(station.ExitPortal() + station.rotation * Vec3::Right * (0.5f * Side()));
        player->RequestMetroPortal(arrived, false);
        co_await UntilTransferred(station.entrance, "METRO_RETURN_TO_CORRECT_STREET");
    }

    Routine AwaitReturn()
    {
        // The fall to one player has to be seen first: a count of two still holds from the first
        // session and would pass for the reconnect at once.
        co_await AwaitPlayers(1, "METRO_REMOTE_DISCONNECT", 30);
        Announce("METRO_RECONNECT_READY");
        co_await AwaitPlayers(2, "METRO_RECONNECT", 120);
        co_await AwaitPlayers(1, "METRO_RECONNECT_LEAVES", 50);
    }

    Routine UntilTransferred(Vec3 point, std::string label)
    {
        // This is a plain function that hands on the routine from Until, so `point` is captured by
        // value; a reference would dangle once the function returns.
        return Until([this, point] { return Distance(player->Position(), point) < 2 && Settled(); },
                     std::move(label), 35);
    }

    std::vector<Ref<NetworkPlayer>> Riders() const
    {
        return Where(Players(),
                     [](const NetworkPlayer& each) { return each.MetroTrain() == Train; });
    }

    /// The two stand on either side of each portal.
    float Side() const { return Hosts() ? -1 : 1; }
    // Comes from the timetable, not from the visible train, and is worked out anew on each call.
    MetroPose TrainNow() const { return line->Evaluate(MetroLine::SharedTime(), Train - 1); }

    // Set at the start of Scenario, before any step that reads it.
    Ref<MetroLine> line;
};

} // namespace

// The scenario class is local to this file, so callers get it as its base type.
WorkSmokeTest& WorkScenarios::AddMetroPassengers(SceneObject& object)
{
    return object.Add<MetroPassengersScenario>();
}

} // namespace Zolvan
