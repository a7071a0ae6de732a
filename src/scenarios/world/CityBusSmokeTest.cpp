/*
 * Checks the bus fleet from one client: its size and route, its place on the shared clock, its
 * doors and wheels, and its hiding from distant viewers. Bus positions follow from a time value,
 * so the test can compare the buses with the clock and can also present chosen moments of its own.
 * For the latter it switches the traffic off, poses it by hand and switches it on again, after
 * which the first bus must be back on the clock. The last trips go out of sight of the buses, back
 * to a moving one and out of the world.
 */
#include "engine/render/WorldText.h"
#include "game/population/transit/CityBusTraffic.h"
#include "game/population/transit/CityBusVisual.h"
#include "game/session/connection/NetworkConnectionUI.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/world/environment/WorldClimate.h"
#include "game/world/streaming/WorldChunkStreamer.h"
#include "scenarios/harness/SmokeRegistry.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {
namespace {

/// The first bus stands at its first stop then, with its doors open.
constexpr double AtStop = 2;
// The route is checked to stay below z = -250, so this point at z = 534 is more than 784 away from
// it.
constexpr Vec3 Embankment{360, -14, 534};

/// The fleet as one client sees it: on the shared clock, with working doors and wheels, and
/// hidden from afar.
class CityBusSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        travel = {.requestLabel = "{}",
                  .readyLabel = "",
                  .seconds = setup.deadline,
                  .settleSeconds = 0.6};
        shot = {.path = "bus-{}.png",
                .inCaptureFolder = true,
                .leadSeconds = 0.5,
                .settleSeconds = 3,
                .line = CaptureLine::Before};
        PressConnect();
        co_await EnterWorld();
        traffic = Objects::FindFirst<CityBusTraffic>();
        Check(traffic && traffic->buses.size() == 9, "NINE_RED_BUSES");
        Check(traffic->stopIndices.size() == 6 &&
                  std::ranges::all_of(traffic->route, [](Vec3 point) { return point.z < -250; }),
              "SIX_STOPS_AWAY_FROM_MOSQUE");
        bus = traffic->buses.front();

        const BusPose stop = traffic->Evaluate(AtStop, 0);
        Daylight(12);
        // Nine to the side and nine ahead in the bus's own frame, so the viewpoint follows the
        // direction of the stop.
        co_await Travel(stop.ToWorld({9, 0, 9}), "VISIT_BUS_STOP");
        Check(Objects::FindFirst<WorldText>(
                  [](WorldText& sign) { return sign.Name() == "BusStop407"; }),
              "STOP_CHUNK_LOADED");
        for (int index = 0; index < std::ssize(traffic->buses); ++index)
            Check(OnTime(index), fmt::format("SHARED_CLOCK_BUS_{}", index));

        // Switched off so that the traffic's own updates do not overwrite the poses set by hand.
        traffic->SetEnabled(false);
        co_await PoseByHand(stop.position);
        traffic->SetEnabled(true);
        co_await NextFrame();
        co_await NextFrame();
        Check(OnTime(0), "RETURN_TO_SHARED_CLOCK");

        co_await Travel(Embankment, "TRAVEL_TO_EMBANKMENT");
        // `traffic` is tested first because the object may be gone by the time the condition runs;
        // AllHidden reads through it.
        co_await CheckAfter(
            3, [&] { return traffic && AllHidden(); }, "BUSES_HIDDEN_AT_EMBANKMENT");
        // The target is where the first bus is at the moment of the request; it drives on during
        // the trip.
        co_await Travel(traffic->Evaluate(CityBusTraffic::SharedTime(), 0).ToWorld({10, 0, 0}),
                        "RETURN_TO_MOVING_BUS");
        co_await CheckAfter(
            0.5, [&] { return bus->visual->ActiveSelf() && OnTime(0); },
            "BUS_REAPPEARS_WITHOUT_CLOCK_RESET");

        WorldClimate::Active()->ClearPreview();
        co_await Leave(1);
        // After leaving, the traffic may no longer exist, and that counts as hidden too.
        Check(!traffic || AllHidden(), "BUSES_HIDDEN_ON_DISCONNECT");
    }

    // Needs the traffic switched off by the caller. `viewer` is the position from which the buses
    // are judged near or far, apart from where the player stands.
    Routine PoseByHand(Vec3 viewer)
    {
        traffic->Present(AtStop, viewer);
        co_await NextFrame();
        // The smallest opening is tested, so a single leaf that stays shut fails the check.
        Check(std::ranges::min(DoorOpenings()) > 0.6f && bus->LastPose().speed == 0,
              "DOORS_OPEN_ONLY_WHEN_STOPPED");
        Check(bus->visual->ActiveSelf() &&
                  Every(bus->visual->GetAllInChildren<Renderer>(), MaterialsSupported),
              "BUS_MATERIALS_SUPPORTED");
        co_await Capture("stop");

        // A tenth of a second before the stop ends the doors must already be shut; here the
        // largest opening decides, so one leaf left ajar fails.
        traffic->Present(traffic->dwellSeconds - 0.1, viewer);
        Check(std::ranges::max(DoorOpenings()) < 0.01f, "DOORS_CLOSE_BEFORE_DEPARTURE");
        // Wheel and position are noted at the stop, to compare with a moment 4.1 seconds later on
        // the timetable. No real time has to pass in between.
        const Quat wheel = bus->wheels.at(0)->LocalRotation();
        const Vec3 position = bus->Position();
        traffic->Present(traffic->dwellSeconds + 4, viewer);
        Check(Distance(bus->Position(), position) > 5 &&
                  Angle(wheel, bus->wheels.at(0)->LocalRotation()) > 1,
              "BUS_DEPARTS_WHEELS_TURN");
        co_await Capture("driving");

        WorldClimate::Active()->SetPreview(WorldSeason::Summer, WorldWeather::Sun, 23);
        // Goes back to the earlier moment, so that the night picture shows the bus at its stop
        // again.
        traffic->Present(AtStop, viewer);
        co_await Capture("night");

        // Same moment, with the viewer ten thousand away: distance alone must hide the buses.
        traffic->Present(AtStop, Vec3{0, 0, 10'000});
        Check(AllHidden(), "DISTANCE_CULLING");
    }

    // The camera point is worked out from the bus's pose at the time of the call, which suits a
    // bus that is held still by hand.
    Routine Capture(std::string name)
    {
        return FramedShot(std::move(name), bus->Object().PointToWorld({11, 5, 15}),
                          bus->Position() + Vec3::Up * 1.5f);
    }

    // Within 0.8 of the place the timetable gives for this instant.
    bool OnTime(int index) const
    {
        const Vec3 due = traffic->Evaluate(CityBusTraffic::SharedTime(), index).position;
        return Distance(traffic->buses[index]->Position(), due) < 0.8f;
    }

    bool AllHidden() const
    {
        return std::ranges::none_of(traffic->buses, [](const Ref<CityBusVisual>& each) {
            return each->visual->ActiveSelf();
        });
    }

    // How far each door leaf has moved from its closed position. The list must not be empty,
    // because the callers take its minimum and maximum. `at` throws if a leaf has no stored closed
    // position.
    std::vector<float> DoorOpenings() const
    {
        CheckQuietly(!bus->doors.empty(), "BUS_HAS_DOORS");
        std::vector<float> openings;
        for (size_t leaf = 0; leaf < bus->doors.size(); ++leaf)
            openings.push_back(
                Distance(bus->doors[leaf]->LocalPosition(), bus->closedDoorPositions.at(leaf)));
        return openings;
    }

    // Both are set in Script once the world is entered; the helpers below it read them without a
    // test of their own.
    Ref<CityBusTraffic> traffic;
    Ref<CityBusVisual> bus;
};

// The initialiser registers the test at program start; the variable itself is not read here.
const bool registered = SmokeRegistry::Add<CityBusSmokeTest>({
    .flag = "-zolvan-bus-smoke",
    .objectName = "BusSmokeTest",
    .word = "BUS",
    .deadline = 150,
});

} // namespace

} // namespace Zolvan
