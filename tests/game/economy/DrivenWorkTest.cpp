#include "engine/core/DateTime.h"
#include "engine/core/RecordJson.h"
#include "engine/render/WorldText.h"
#include "engine/scene/Objects.h"
#include "engine/ui/UiText.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/events/CityEventCalendar.h"
#include "game/economy/taxi/NetworkTaxiJob.h"
#include "game/economy/work/WorkRoutes.h"
#include "game/session/progression/NetworkProgression.h"
#include "hud/CompactCityHud.h"
#include "hud/markers/EventRaceMarker.h"
#include "hud/markers/TaxiStopMarker.h"
#include "support/game/DrivingTest.h"
#include "support/game/TestChunks.h"

namespace Zolvan {
namespace {

/// A driver on ground that reaches the south street, where the cargo routes and the sprint run.
class DrivenWorkTest : public DrivingTest {
protected:
    static constexpr int CargoJob = 1;

    DrivenWorkTest()
    {
        AddGround({0, 0, -280});
        // Installed before any test asks for work, so that each work request meets the board kept
        // in this fixture.
        backend.intercept = [this](const StandInBackend::Request& request) {
            return Answer(request);
        };
    }

    // Only work paths are answered here; an empty result leaves other requests to the backend.
    // Taking an order and loading it both write a new active order, 'complete' clears it, and any
    // other action returns the board as it is with a fresh server time.
    std::optional<StandInBackend::Reply> Answer(const StandInBackend::Request& request)
    {
        if (!request.path.starts_with("/internal/work/"))
            return std::nullopt;
        const std::string action = request.body["action"].AsString();
        if (action == "npc" || action == "pickup") {
            board.active = {.id = "order",
                            .status = action == "npc" ? "accepted" : "picked",
                            .job = CargoJob,
                            .expires = Clock::UnixSeconds() + 900,
                            .pickedAt = Clock::UnixSeconds()};
        } else if (action == "complete") {
            board.active = {};
        }
        board.serverNow = Clock::UnixSeconds();
        return {{200, RecordJson::ToJson(board)}};
    }

    void BoardAt(Vec3 point)
    {
        // Park() takes an offset from Field, so the world position is converted first.
        Park(VehicleTemplates::Sedan, point - Field);
        RunFor(1);
        ASSERT_TRUE(TryEnter());
        RunFor(1);
    }

    /// Along +z, at a speed from which the car stops within a few metres.
    void DriveUpTo(float z)
    {
        Await(
            [&] {
                // Throttle is given only below 20 km/h, and the wait ends three metres short,
                // which leaves room to brake at the mark.
                Drive({.Throttle = physics->SpeedKph() < 20 ? 1.0f : 0.0f});
                return vehicle->Position().z > z - 3;
            },
            60);
        ASSERT_TRUE(Stops(5));
    }

    void AskForCargoWork()
    {
        // A request is sent only once the business reports it is ready for work; the second that
        // follows gives the reply time to arrive.
        Await([&] { return Business().WorkReady(); });
        Business().RequestWork("npc", {}, CargoJob);
        RunFor(1);
    }

    NetworkBusiness& Business() const { return Own<NetworkBusiness>(); }

    WorkBoard board;
};

TEST_F(DrivenWorkTest, CargoIsTakenLoadedAndDeliveredAtTheWheel)
{
    // Asked for on foot, so the order is refused and the notice names the vehicle that is needed.
    AskForCargoWork();
    EXPECT_EQ(Business().WorkNotice(), "Для грузовой работы нужен автомобиль или фургон.");

    BoardAt(WorkRoutes::Pickup(CargoJob));
    AskForCargoWork();
    // The test sends no pickup request: standing at the mark in the car is enough for the game to
    // send it, and delivery below works the same way.
    Await([&] { return board.active.IsPicked(); });
    DriveUpTo(WorkRoutes::Destination(CargoJob).z);
    // Read at the destination, so the 90 metres are the way covered and not the way left.
    EXPECT_NEAR(Business().WorkDistance(), 90, 5);
    Await([&] { return !Business().ContractActive(); }, 15);
    EXPECT_EQ(Business().WorkNotice(), "Заказ завершён. Заберите оплату в бирже.");
}

TEST_F(DrivenWorkTest, TheCardTellsAWantedDriverWhoHasStoppedWhyThatIsNotEnough)
{
    CompactCityHud& hud = Own<CompactCityHud>();
    StreamTheRoom(*player);
    hud.Close();
    // A reference to the live text, so each wait below sees what the card currently says.
    const std::string& line = hud.Object().FindDescendant("ContractAction")->Require<UiText>().text;
    BoardAt(WorkRoutes::Pickup(CargoJob));
    AskForCargoWork();
    Own<NetworkCityRole>().RecordOffenceOnServer(GameOffence::Assault);
    Await([&] { return line == "Завершите другие задания и снимите розыск."; });

    // While the car moves, the advice is to stop at the mark. Only a stopped driver is told that
    // being wanted blocks the order, so the text must change again after braking.
    Drive({.Throttle = 1});
    Await([&] { return line == "Останови автомобиль у метки"; });
    ASSERT_TRUE(Stops(5));
    EXPECT_TRUE(RunUntil([&] { return line.starts_with("Завершите"); }, 1)) << line;
}

TEST_F(DrivenWorkTest, ATaxiOrdersStopIsMarkedWhileItRuns)
{
    const TaxiStopMarker& marker = Objects::FindOnly<TaxiStopMarker>();
    NetworkTaxiJob& taxi = Own<NetworkTaxiJob>();
    Park(VehicleTemplates::YellowTaxi, NetworkTaxiJob::Stops[1] - Field);
    RunFor(1);
    ASSERT_TRUE(TryEnter());
    EXPECT_FALSE(marker.Visible());

    taxi.RequestOrder();
    Await([&] { return marker.Visible(); });
    const std::string& caption = marker.Object().GetInChildren<WorldText>()->text;
    // The order begins at the stop where the car already stands, so the marker shows but has no
    // caption.
    EXPECT_EQ(caption, "") << "the car is at the stop";

    Await([&] { return taxi.Phase() == TaxiPhase::Driving; });
    // A second request during the ride must leave the phase, marker and destination as they are.
    taxi.RequestOrder();
    RunFor(0.5);
    EXPECT_EQ(taxi.Phase(), TaxiPhase::Driving) << "a second order took the place of the first";
    EXPECT_TRUE(marker.Visible());
    EXPECT_EQ(marker.Position(), taxi.Destination());
    EXPECT_TRUE(caption.starts_with(taxi.DestinationName())) << caption;

    taxi.RequestCancel();
    RunFor(0.5);
    EXPECT_FALSE(marker.Visible());
}

TEST_F(DrivenWorkTest, TheRaceGateStandsOnTheNextCheckpointWhileTheSprintRuns)
{
    const EventRaceMarker& gate = Objects::FindOnly<EventRaceMarker>();
    NetworkProgression& progression = Own<NetworkProgression>();
    // Two days after the fixture's start is a race day, and the clock must be there before the
    // event is started.
    progression.DevelopmentEventClock(static_cast<int64_t>(StartUtc) + 2 * DateTime::SecondsPerDay);
    BoardAt(NetworkProgression::EventRaceRoute[0]);
    EXPECT_FALSE(gate.Visible());

    ASSERT_TRUE(progression.TryStartEventOnServer(CityEventCalendar::Race));
    RunFor(0.2);
    ASSERT_TRUE(gate.Visible());
    // The driver starts on point 0 of the route, so the gate stands on point 1 and the caption
    // counts that as the first of four.
    EXPECT_EQ(gate.Position(), NetworkProgression::EventRaceRoute[1]);
    EXPECT_EQ(gate.Object().GetInChildren<WorldText>()->text, "Отметка 1 / 4");

    progression.RequestCancelEvent();
    RunFor(0.5);
    EXPECT_FALSE(gate.Visible());
}

} // namespace
} // namespace Zolvan
