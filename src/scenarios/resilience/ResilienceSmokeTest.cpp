/*
 * Plays one client through a failure that the runner stages, with the mode choosing the path. Cue
 * prints a marker and then waits for a file of that name, which is how the script and the runner
 * keep step. The first goal's reward serves as the proof of saved progress: it is earned once,
 * then looked for after a return or an outage. Nearly every path ends with an idle connection and
 * a visible login panel.
 */
#include "engine/core/Files.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/economy/living/NetworkCityLiving.h"
#include "game/session/connection/AccountLoginUI.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {
namespace {

constexpr double WaitSeconds = 60;
constexpr int64_t FirstGoalReward = 10'000;
constexpr int Returns = 3;

/// A player to whom the runner lets things happen: the service dies, the server is told to quit or
/// is full, packets go missing. The runner gives its cues as files in the data folder, and judges
/// what the service has stored.
class ResilienceSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        // The surplus player is refused first and then, after the retry cue, logs in like the
        // others; it earns nothing.
        if (mode == "surplus")
            co_await BeTurnedAway();
        Press("LoginButton");
        co_await EnterWorld("JOINED", 2 * WaitSeconds);
        hud->Close();

        if (mode == "lossy") {
            co_await PlayALittle();
            co_await Cue("leave");
            co_await LeaveAndReturn();
        } else if (mode == "returning") {
            // No claim is made in this mode, so the balance can only come from an earlier visit.
            Check(Balance() == FirstGoalReward, "REWARD_RESTORED");
        } else if (mode != "surplus") {
            co_await Cue("earn");
            co_await Earn();
        }

        if (mode == "staying") {
            co_await Cue("leave");
            Check(player && player->IsSpawned() && Balance() == FirstGoalReward, "STILL_PLAYING");
        }
        // An evicted player does not disconnect by itself: the wait below must be met without its
        // help.
        if (mode != "evicted")
            ui->CancelAccountConnection();
        co_await Await([this] { return ui->IsIdle() && ui->PanelVisible(); }, "AT_LOGIN_PANEL");
    }

    Routine BeTurnedAway()
    {
        Press("LoginButton");
        Check(!ui->IsIdle(), "TRIES_TO_JOIN");
        co_await Await([this] { return ui->IsIdle(); }, "TURNED_AWAY");
        Check(ui->PanelVisible() &&
                  ui->Login()->Message() == "Соединение закрыто. Можно войти повторно.",
              "TOLD_ON_LOGIN_PANEL");
        co_await Cue("retry");
    }

    Routine Earn()
    {
        // A start from zero makes the later balance of 10,000 proof of exactly one payment.
        Check(Balance() == 0, "STARTS_WITH_NOTHING");
        Own<NetworkCityLiving>().Request(LivingAction::ClaimGoal, 0);
        co_await Await([this] { return Balance() == FirstGoalReward; }, "EARNED");
    }

    Routine PlayALittle()
    {
        const Ref<NetworkVehicle> car =
            Nearest(network->Client().Objects().With<NetworkVehicle>(), {-1.625, 0, -126});
        co_await WalkInto(car);
        co_await DriveOff(car);

        constexpr std::string_view Greeting = "Слышно меня?";
        // Counts lines whose body equals the greeting, so a repeated delivery shows as 2.
        const auto echoes = [&] {
            return std::ranges::count(player->ChatLines(), Greeting, &CityChatLine::body);
        };
        player->SendChat(fmt::format("/g {}", Greeting));
        co_await Await([&] { return echoes() > 0; }, "CHAT_CAME_BACK");
        co_await Earn();
        // Counted only after Earn, whose wait gives a second copy time to arrive.
        Check(echoes() == 1, "CHAT_CAME_ONCE");
    }

    /// A goodbye that got lost would leave a ghost, which keeps its own player out.
    Routine LeaveAndReturn()
    {
        for (int visit = 0; visit < Returns; ++visit) {
            co_await Reconnect(0);
            co_await EnterWorld("RETURNED", WaitSeconds);
            Check(Balance() == FirstGoalReward, "REWARD_RESTORED");
        }
    }

    /// The server seats only a player whom it has seen arrive.
    Routine WalkInto(Ref<NetworkVehicle> car)
    {
        // The offsets are in the car's own axes, 1.8 to its side, but the height is then set to
        // 0.12 in the world, whatever the car's tilt.
        const auto beside = [&](float along) {
            return car->Object().PointToWorld({-1.8, 0, along}).WithY(0.12f);
        };
        // Starts 10 behind the point beside the car and covers the rest on foot; the two seconds
        // after the walk let the new position get through before the seat is requested.
        co_await Travel(beside(-10));
        co_await Walk(beside(0));
        co_await RealSeconds(2);
        co_await EnterVehicle(car, {.by = EntryBy::RawRequest,
                                    .seatedLabel = "WALKED_TO_THE_CAR",
                                    .seconds = WaitSeconds});
    }

    Routine DriveOff(Ref<NetworkVehicle> car)
    {
        const Vec3 start = car->Position();
        HoldControls({.Throttle = 1});
        // Full throttle without steering, so the car needs a clear straight of 60 and some room to
        // brake.
        co_await Await([&] { return Distance(start, car->Position()) > 60; }, "DROVE");
        co_await StopVehicle(car, "STOPPED", WaitSeconds);
        co_await RealSeconds(1);
        co_await ExitVehicle(car, "GOT_OUT", WaitSeconds);
    }

    Routine Cue(std::string name)
    {
        // The marker comes first, since it tells the runner which file to create. Nothing here
        // deletes the file, so a second cue of the same name in one run would pass at once.
        Mark("AWAITS " + name);
        co_await Until([&] { return Files::Exists(Files::DataPath(name)); });
    }

    Routine Await(Condition condition, std::string what)
    {
        return Until(std::move(condition), std::move(what), WaitSeconds);
    }
};

const bool registered =
    SmokeRegistry::Add<ResilienceSmokeTest>({.flag = "-zolvan-resilience-smoke",
                                             .objectName = "ResilienceSmokeTest",
                                             .word = "RESILIENCE"});

} // namespace
} // namespace Zolvan
