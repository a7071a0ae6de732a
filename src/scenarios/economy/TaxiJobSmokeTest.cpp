/*
 * Plays a shift of three taxi orders in a car that is really driven, and checks each outcome
 * against the wallet. Board records the balance and TakeOrder the fare; the later steps measure
 * against these two, so the order of the calls in Script is fixed. The first order is completed
 * and paid. The second is cancelled from the seat and the third ended by leaving the car, and the
 * cancelled one must leave the balance where the first put it.
 */
#include "engine/core/MathFormat.h"
#include "engine/core/Text.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/economy/taxi/NetworkTaxiJob.h"
#include "game/economy/taxi/TaxiService.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/session/progression/NetworkProgression.h"
#include "hud/journal/QuestJournal.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {
namespace {

/// One taxi shift through the HUD and the car: refusals, a paid ride, a cancel and a walk-out.
class TaxiJobSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        shot = {.path = "taxi-{}.png",
                .phoneFile = "taxi-{}.png",
                .leadSeconds = 0.6,
                .settleSeconds = 0.8};
        travel = {.requestLabel = "APPROACH_TAXI", .readyLabel = "GROUND_READY"};
        PressConnect();
        co_await EnterWorld("AUTHENTICATED", 90);
        co_await Seconds(1);
        taxi = player->Get<NetworkTaxiJob>();
        Check(taxi, "PLAYER_JOB_COMPONENT");
        const auto taxis = Objects::FindAll<TaxiService>();
        Check(taxis.size() == 2, "TWO_WORKING_TAXIS");
        // The least name picks the same taxi whatever order FindAll returns them in.
        car = std::ranges::min(taxis, {}, [](const auto& each) {
                  return each->Name();
              })->Get<NetworkVehicle>();
        Daylight();

        co_await CheckOnFoot();
        co_await Board();
        // Read before the order is taken, since Ride measures the gain of the finished trip
        // against it.
        const PlayerSkills skills = Own<NetworkProgression>().Skills();
        co_await TakeOrder();
        if (mode == "host")
            co_await CheckTeleport();
        co_await Ride(skills);
        co_await EndUnpaidOrders();
    }

    Routine CheckOnFoot()
    {
        hud->OpenJobs();
        Check(hud->JobsOpen() && player->ModalOpen() && !hud->TaxiOrderButton()->interactable,
              "VACANCIES_ON_FOOT");
        co_await Shot("vacancies");
        hud->Close();
        // Copied before the request, because a changed notice is the sign of the answer. The
        // request goes round the button, which is disabled on foot, to see that the order itself
        // is refused.
        const std::string notice = taxi->Notice();
        taxi->RequestOrder();
        co_await AwaitRefusal(0.5, [&] { return taxi->Notice() != notice; });
        Check(!taxi->Active(), "ON_FOOT_ORDER_REJECTED");
    }

    Routine Board()
    {
        co_await Travel(DriverSide(*car));
        co_await EnterVehicle(car, {.by = EntryBy::Button});
        before = Balance();
    }

    Routine TakeOrder()
    {
        hud->OpenJobs();
        co_await CheckAfter(
            0.4, [&] { return hud->TaxiOrderButton()->interactable; }, "TAXI_ORDER_ENABLED");
        hud->TaxiOrderButton()->Click();
        co_await UntilActive(true, "ORDER_ACCEPTED");
        fare = taxi->Fare();
        Check(fare > 0, "SERVER_FARE");
        hud->Close();
        // Sent while an order is already active. A new order could show as a different fare, a
        // payment as a changed balance.
        taxi->RequestOrder();
        co_await Seconds(0.6);
        Check(taxi->Fare() == fare && Balance() == before, "DUPLICATE_START_NO_REWARD");

        co_await Until([this] { return taxi->Phase() == TaxiPhase::Driving; },
                       "PASSENGER_BOARDS_STOPPED_CAR", 8);
        Check(TracksTaxi(), "AUTO_NAVIGATION");
        const auto isPassenger = [](const AmbientCitizen& rider) {
            return rider.Name().starts_with("TaxiPassenger");
        };
        Check(!Where(car->Object().GetAllInChildren<AmbientCitizen>(), isPassenger).empty(),
              "PASSENGER_VISIBLE_IN_CAR");
        hud->OpenJobs();
        co_await Shot("order");
        hud->Close();
        co_await FramedShot("passenger", car->Object().PointToWorld({2.7, 1.7, 2.8}),
                            car->Position() + Vec3::Up * 0.9f);
    }

    Routine CheckTeleport()
    {
        const Pose parked = car->Object().WorldPose();
        // Only the ground position is the destination's; height and rotation stay those of the
        // parked car. For over three seconds the order must neither complete nor pay. The car then
        // goes back, so that the fare has to be earned by driving.
        WarpCar({taxi->Destination().WithY(parked.position.y), parked.rotation});
        co_await Seconds(3.2);
        Check(taxi->Active() && Balance() == before, "TELEPORT_CANNOT_COMPLETE_ORDER");
        WarpCar(parked);
        co_await Seconds(0.6);
    }

    Routine Ride(PlayerSkills skills)
    {
        co_await PassWaypoint({14, 0, -175}, 3);
        co_await PassWaypoint({3, 0, -190}, 4);
        co_await PassWaypoint(taxi->Destination(), 4);
        co_await StopVehicle(car, "STOP_FOR_DROPOFF", 12, 1);
        co_await Until([this] { return !taxi->Active(); }, "TRIP_COMPLETES", 8);

        // With 5,000 on boarding and a fare of 300, exactly 5,300 must be there. The same
        // comparison two seconds later catches a second payment, which would make it 5,600.
        Check(Balance() == before + fare, "EXACT_SINGLE_PAYMENT");
        const PlayerSkills now = Own<NetworkProgression>().Skills();
        Check(now.communication == skills.communication + 10 &&
                  now.reputation == skills.reputation + 15,
              "SOCIAL_SKILL_REWARD");
        Check(!TracksTaxi(), "FINISHED_MARKER_CLEARED");
        co_await Seconds(2);
        Check(Balance() == before + fare, "NO_REPEAT_PAYMENT");
    }

    Routine EndUnpaidOrders()
    {
        taxi->RequestOrder();
        co_await UntilActive(true, "SECOND_ORDER");
        co_await Seconds(0.5);
        taxi->RequestCancel();
        co_await UntilActive(false, "CANCEL_ORDER");
        // The sum still includes the fare of the finished ride. It is the balance from before the
        // second order, so cancelling must neither add nor take anything.
        Check(Balance() == before + fare, "CANCEL_NO_REWARD");
        co_await Seconds(0.5);

        taxi->RequestOrder();
        co_await UntilActive(true, "THIRD_ORDER");
        // No cancel is sent here: leaving the seat has to end the order by itself.
        car->Seat()->RequestExit();
        co_await Until([this] { return !player->VehicleSeat() && !taxi->Active(); },
                       "EXIT_ENDS_SHIFT", 10);
        hud->OpenJobs();
        Check(Text::Contains(hud->JobsText(), "Смена завершена"), "CANCELLATION_REASON");
        co_await Shot("complete");
        hud->Close();
        Check(player->CanUseActions(), "WALKING_RESTORED");
    }

    Routine PassWaypoint(Vec3 goal, float radius)
    {
        co_await DriveTo(car, goal, {.radius = radius});
        Mark("CHECK DRIVEN_WAYPOINT");
    }

    void WarpCar(const Pose& pose)
    {
        car->Physics()->PlaceAtRest(pose);
        car->AnnounceTeleport();
    }

    Routine UntilActive(bool active, std::string label)
    {
        return Until([this, active] { return taxi->Active() == active; }, std::move(label), 10);
    }

    // Used both ways: it must hold while the passenger is driven and no longer hold once the trip
    // is over.
    bool TracksTaxi() const { return Own<QuestJournal>().Tracked() == taxi->Target(); }

    Ref<NetworkTaxiJob> taxi;
    Ref<NetworkVehicle> car;
    int64_t before = 0;
    int64_t fare = 0;
};

// Begin hands the deadline to SetDeadline, and Watch fails the test once it has passed, whatever
// step is then waiting.
const bool registered = SmokeRegistry::Add<TaxiJobSmokeTest>(
    {.flag = "-zolvan-taxi-smoke", .objectName = "TaxiSmoke", .word = "TAXI", .deadline = 250});

} // namespace
} // namespace Zolvan
