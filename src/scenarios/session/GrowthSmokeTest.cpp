/*
 * Plays through a character's growth on a real connection: practice that is cancelled, walking,
 * three deliveries, a completed practice, a reconnect and finally driving. The mode can cut this
 * down to the development view or to the cars. Each step leaves what the next one needs, such as
 * the rest period that a practice starts and that must outlast the reconnect. Progress is read
 * through growth, which Connect fetches anew for each connection.
 */
#include "engine/core/Text.h"
#include "game/characters/cameras/ThirdPersonCamera.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/economy/courier/CourierPoint.h"
#include "game/economy/courier/CourierRoute.h"
#include "game/economy/courier/NetworkCourierJob.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/world/environment/WorldClimate.h"
#include "scenarios/harness/SmokeTest.h"
#include "scenarios/session/GrowthVehicleDiagnostics.h"

namespace Zolvan {
namespace {

constexpr Vec3 SouthRoad{0, 0.2, -121};

/// How a character grows by practice, walking and deliveries, keeps it over a reconnect, and earns
/// nothing behind the wheel.
class GrowthSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        // These styles serve the calls below that pass none of their own, so they are set before
        // the first journey.
        travel = {.readyLabel = "GROUND_READY", .settleSeconds = 0.9};
        walk = {.speed = 3,
                .tolerance = 0.15f,
                .seconds = 15,
                .longestFrame = Clock::MaximumDelta,
                .pullDown = 6,
                .settleSeconds = 0.3,
                .blockedFormat = "Walk blocked"};
        shot = {.path = "Logs/Growth/{}.png",
                .phoneFile = "growth-{}.png",
                .leadSeconds = 0.5,
                .settleSeconds = 0.8};
        if (!PhoneMode())
            Press("ClientButton");
        co_await Connect();

        // The view run leaves the world by itself and skips everything below.
        if (mode.ends_with("view"))
            co_return co_await View();
        if (mode != "cars") {
            co_await PractiseAndWalk();
            // Three deliveries add 45 reputation and 30 communication, both past the 25 points of
            // level 2. After two, communication would stand at 20 and still be level 1.
            for (int delivery = 0; delivery < 3; ++delivery)
                co_await Deliver();
            Check(growth->RewardMultiplier() > 1 && growth->ServiceDurationMultiplier() < 1,
                  "SOCIAL_LEVEL_BONUSES");
            co_await CompletePractice();
            // Must follow the completed practice directly, as it checks that the rest after it is
            // still running.
            co_await LeaveAndReturn();
        }
        co_await DriveCars();
    }

    // Serves the first entry and the return.
    Routine Connect()
    {
        co_await EnterWorld("AUTHENTICATED_WORLD", 70);
        growth = Own<NetworkProgression>();
        co_await Seconds(1);
    }

    Routine View()
    {
        hud->OpenDevelopment();
        co_await CheckAfter(
            1, [&] { return hud->DevelopmentOpen() && player->ModalOpen(); },
            "DEVELOPMENT_VISIBLE");
        co_await Shot("progression");
        hud->Close();
        Check(!player->ModalOpen(), "DEVELOPMENT_CLOSED");

        Daylight();
        co_await Travel({17, 0.2, -172});
        co_await Shot("surface");
        WorldClimate::Active()->ClearPreview();
        co_await Leave(1);
    }

    Routine PractiseAndWalk()
    {
        Check(Skills().strength == 0 && Skills().reputation == 0, "FRESH_SKILLS");
        // The values fit a threshold of 25 times (level - 1) squared: 25 for level 2 and 25 * 81 =
        // 2025 for level 10.
        Check(NetworkProgression::Level(24) == 1 && NetworkProgression::Level(25) == 2 &&
                  NetworkProgression::Level(2025) == 10,
              "LEVEL_BOUNDARIES");
        Check(!growth->TryPracticeOnServer(), "CLIENT_CANNOT_AWARD_PRACTICE");

        co_await Travel(SouthRoad);
        // Lets points that arrive late from the journey come in before endurance is noted.
        co_await Seconds(1.2);
        const int endurance = Skills().endurance;
        co_await Seconds(2);
        Check(Skills().endurance == endurance, "IDLE_NO_XP");

        growth->RequestPractice();
        co_await Until([this] { return growth->Training(); }, "TRAINING_STARTED", 8);
        // Walking is what has to break off the training.
        co_await Walk({0, 0, -124});
        co_await Until([this] { return !growth->Training(); }, "MOVEMENT_CANCELS_TRAINING", 8);
        Check(Skills().strength == 0, "CANCELLED_NO_STRENGTH");
        // The cancelled practice earned nothing, yet it must still start the rest period.
        co_await CheckPracticeRefused(0.8, "COOLDOWN_BLOCKS_REPEAT");

        co_await Walk({0, 0, -139});
        // Compared with the value from before both walks, so the 3 units to -124 and the 15 to
        // -139 count together.
        co_await CheckAfter(
            1.3, [&] { return Skills().endurance > endurance; }, "WALKING_EARNS_XP");
    }

    Routine Deliver()
    {
        NetworkCourierJob& job = Own<NetworkCourierJob>();
        const PlayerSkills before = Skills();
        // Worked out before the job starts, because its reputation may raise the multiplier. At a
        // multiplier of 1.1 the pay would be 55,000.
        const int64_t paid = Balance() + Math::RoundToInt(growth->RewardMultiplier() * 50'000.0f);

        co_await Use(job.Route()->terminal);
        // Some routes hand the parcel over at the terminal; the others need a second stop to fetch
        // it.
        if (!job.Route()->handoverAtTerminal)
            co_await Use(job.Route()->pickup);
        Check(job.State() == CourierState::Delivering, "PARCEL_ISSUED");
        co_await Use(job.Route()->FindDelivery(job.DestinationId()));
        Check(job.State() == CourierState::None && Balance() == paid, "REPUTATION_PAY_BONUS");
        // The pay is checked at once, but the skill points get up to 8 seconds to arrive.
        co_await Until(
            [&] {
                return Skills().reputation == before.reputation + 15 &&
                       Skills().communication == before.communication + 10;
            },
            "SOCIAL_XP_ON_COMPLETION", 8);

        // Asks again on the same spot, where the finished job must not pay out points twice.
        player->interactor->RequestInteraction();
        co_await Seconds(0.6);
        Check(Skills().reputation == before.reputation + 15, "NO_DUPLICATE_XP");
    }

    Routine Use(Ref<CourierPoint> point)
    {
        // Stands 1.7 units short of the point along z, so that the unturned rotation set next
        // looks straight at it.
        co_await Travel(point->Position() + Vec3{0, 0.1, -1.7});
        Face(Quat::Identity);
        co_await Seconds(0.8);
        Check(player->interactor->Current() == point, "COURIER_TARGET");
        player->interactor->RequestInteraction();
        co_await Seconds(1);
    }

    Routine CompletePractice()
    {
        co_await Travel(SouthRoad);
        // Waits out the rest that the cancelled practice began.
        co_await Until([this] { return growth->PracticeWait() == 0; }, "PRACTICE_COOLDOWN_FINISHED",
                       65);
        hud->OpenDevelopment();
        // With the motor off the player cannot walk, and so cannot cancel the training that
        // follows.
        Check(hud->DevelopmentOpen() && player->ModalOpen() && !player->motor->Enabled(),
              "DEVELOPMENT_MODAL");
        growth->RequestPractice();
        co_await Until([this] { return growth->Training(); }, "VALID_PRACTICE", 8);
        // Exactly 10 shows that one practice was counted and the cancelled one was not.
        co_await Until([this] { return !growth->Training() && Skills().strength == 10; },
                       "COMPLETED_PRACTICE_XP", 16);
        co_await Shot("progression");
        hud->Close();
        Check(!hud->DevelopmentOpen() && !player->ModalOpen(), "CLOSE_RESTORES_INPUT");
    }

    Routine LeaveAndReturn()
    {
        // A copy, since Skills gives a reference into growth and Connect replaces growth.
        const PlayerSkills skills = Skills();
        const int64_t balance = Balance();
        co_await Seconds(2);
        ui->CancelAccountConnection();
        co_await Until([] { return !WorldChunkStreamer::ActiveOwner(); }, "DISCONNECTED", 8);
        co_await Seconds(2);
        ui->RequestAccountConnection(false);
        co_await Connect();
        Check(Skills() == skills && Balance() == balance, "RECONNECT_RESTORES_SKILLS_AND_COOLDOWN");
        // The rest from CompletePractice must have survived the new connection.
        co_await CheckPracticeRefused(0.6, "RELOGIN_CANNOT_SKIP_REST");
    }

    Routine DriveCars()
    {
        Daylight();
        auto cars =
            Where(Objects::FindAll<NetworkVehicle>(), GrowthVehicleDiagnostics::IsGrowthCar);
        // Sorting by name makes the cars come in the same order on each run.
        std::ranges::stable_sort(cars, {},
                                 [](const Ref<NetworkVehicle>& car) { return car->Name(); });
        Check(cars.size() == 4, "TWO_SUV_TWO_CABRIOLET");
        for (const Ref<NetworkVehicle>& car : cars)
            co_await Drive(car);
        WorldClimate::Active()->ClearPreview();
        co_await Leave(2);
    }

    // The car is taken by value, so the routine keeps its own reference while it is suspended.
    Routine Drive(Ref<NetworkVehicle> car)
    {
        const std::string name = car->Name();
        co_await Travel(DriverSide(*car, 1.95f));
        Face(car->Rotation());
        co_await EnterVehicle(car,
                              {.promptSeconds = 6, .seatedLabel = "ENTER_" + name, .seconds = 8});

        // Noted before driving off and compared after the car has stopped.
        const int endurance = Skills().endurance;
        co_await CheckPracticeRefused(0.6, "NO_TRAINING_IN_VEHICLE");

        HoldControls({.Throttle = 0.7f});
        const Vec3 start = car->Position();
        co_await Until([&] { return SpeedOf(*car) > 5; }, "ACCELERATE_" + name, 12);
        // Lets the car roll on before the distance is measured, so that a brief jump in speed is
        // not enough.
        co_await Seconds(1.2);
        Check(Distance(car->Position(), start) > 1, "MOVING_" + name);

        co_await StopVehicle(car, "BRAKES_" + name, 15);
        // Gives late points time to show up before they are ruled out.
        co_await Seconds(1.2);
        Check(Skills().endurance == endurance, "DRIVING_NO_WALK_XP");
        // Cars of the same kind share one picture name.
        co_await Shot(Text::Contains(name, "SUV") ? "suv" : "cabriolet");

        co_await ExitVehicle(car, "EXIT_" + name, 8);
    }

    // A request brings no answer, so a refusal shows as training that has not begun after the
    // wait. Too short a wait would pass before a granted request had taken effect.
    Routine CheckPracticeRefused(double seconds, std::string label)
    {
        growth->RequestPractice();
        co_await Seconds(seconds);
        Check(!growth->Training(), label);
    }

    void Face(Quat rotation)
    {
        player->Object().SetRotation(rotation);
        // Brings the camera round to the new direction as well.
        player->cameraController->ResetView();
    }

    // The reference shows values as they change; copy it to compare before and after.
    const PlayerSkills& Skills() const { return growth->Skills(); }

    Ref<NetworkProgression> growth;
};

// The deadline has to cover the long waits: up to 70 for each of two entries and 65 for the rest
// between practices.
const bool registered = SmokeRegistry::Add<GrowthSmokeTest>({.flag = "-zolvan-growth-smoke",
                                                             .objectName = "GrowthSmoke",
                                                             .word = "GROWTH",
                                                             .deadline = 360});

} // namespace
} // namespace Zolvan
