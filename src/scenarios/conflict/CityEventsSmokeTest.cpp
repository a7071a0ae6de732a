/*
 * Drives the city's service calls through their phases, then buys drinks at a club and tries to
 * drive. On a host the calls are first silenced and then started one at a time by hand, so that
 * chance plays no part; the player resolves the fire and the fight, and only watches the ambulance
 * and the police. The drinks come after the calls, and the drunkenness they leave is what the
 * driving check needs. A phone cannot start calls, so it waits for one, finds it in the journal
 * and buys a single drink by request.
 */
#include "engine/core/CommandLine.h"
#include "engine/core/MathFormat.h"
#include "engine/core/Text.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/conflict/army/ServiceVehicle.h"
#include "game/conflict/incidents/CityDispatch.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "hud/journal/QuestJournal.h"
#include "scenarios/conflict/ConflictSmokeTest.h"

namespace Zolvan {
namespace {

using enum DispatchPhase;

constexpr int64_t DrinkPrice = 15'000;
/// Just over the barman's pause.
constexpr double SecondsBetweenDrinks = 8.1;

/// The four service calls, each started by hand on a host, and an evening at the club. A phone
/// waits for a call that the server starts by itself.
class CityEventsSmokeTest final : public ConflictSmokeTest {
    Routine Script() override
    {
        // The registration takes no mode word, so the mode is set here, before the steps that
        // depend on it.
        mode = CommandLine::Has("android") ? "android" : "host";
        UseVenueStyles("events");
        co_await Connect("HostButton", "events-fixture.json");
        co_await EnterWorld("AUTH", 110);
        // Has to be set before the branch, as both paths use it without a null test.
        life = Own<NetworkLifestyle>();
        co_await (PhoneMode() ? Phone() : Host());
    }

    Routine Host()
    {
        co_await Seconds(1);
        std::vector<Ref<CityDispatch>> calls = CityDispatch::All();
        // The steps below pick calls by index: fire, medical, bank, fight. Sorting by kind gives
        // that order whatever order the list arrives in.
        std::ranges::sort(calls, {}, [](const Ref<CityDispatch>& call) { return call->kind; });
        Check(calls.size() == 4, "FOUR_CALL_TYPES");
        for (const Ref<CityDispatch>& call : calls) {
            // A call that started by itself would take one of the places that CheckStartRules
            // counts on.
            Silence(*call);
            Check(call->SafeRoute(), fmt::format("SAFE_ROUTE_{}", ToString(call->kind)));
        }
        Check(!life->DrinkOnServer(), "NO_DRINK_OUTSIDE_CLUB");

        co_await StandBack(calls[0], 4);
        CheckStartRules(*calls[0], *calls[1], *calls[2]);
        co_await PutOutFire(calls[0]);
        co_await WatchAmbulance(calls[1]);
        co_await WatchBankAlarm(calls[2]);
        co_await BreakUpFight(calls[3]);

        co_await GoToBar();
        co_await GetDrunk();
        co_await LeaveClub();
        // Also prepares the next step, which needs a drunk player.
        Check(life->Intoxication() == 3, "ALCOHOL_SURVIVES_EXIT");
        co_await TryToDrive();
        co_await PanelShot("business", [this] { hud->OpenBusiness(); });
    }

    // Shows that two calls may run at once and a third may not, then that a route through the
    // courtyard is refused. The fire is left burning, and PutOutFire relies on that.
    void CheckStartRules(CityDispatch& fire, CityDispatch& second, CityDispatch& third)
    {
        Check(fire.StartOnServer(), "FIRE_STARTED");
        Check(!fire.StartOnServer(), "NO_DUPLICATE_EVENT");
        Check(second.StartOnServer(), "SECOND_EVENT_ALLOWED");
        Check(!third.StartOnServer(), "CONCURRENCY_LIMIT");
        Silence(second);

        // The fire must be over before the route is tried, because a running call refuses a second
        // start anyway and the refusal would say nothing about the route.
        fire.EndOnServer();
        // The exchange puts the courtyard in as the first point and hands back the real one, which
        // is restored before the restart.
        const Vec3 depot = std::exchange(fire.route.front(), Courtyard);
        Check(!fire.StartOnServer(), "KREMLIN_ROUTE_REJECTED");
        fire.route.front() = depot;
        Check(fire.StartOnServer(), "FIRE_RESTART");
    }

    Routine PutOutFire(Ref<CityDispatch> call)
    {
        co_await UntilPhase(call, Assisting, "FIRE_TRUCK_ARRIVES", 45);
        co_await Shot("fire");
        Check(Role().SelectOnServer(CityRole::Firefighter), "ROLE_FIRE");
        co_await StandBack(call, 2);

        const Ref<CityIncident> fire = call->incident;
        // Read before the work begins, so the exact comparison below catches a reward that is
        // missing, wrong or paid twice.
        const int64_t before = Balance();
        Check(Role().BeginOnServer(fire->NetObject()), "PLAYER_CLAIMS_FIRE");
        co_await Until([&] { return !fire->Available(); }, "FIRE_EXTINGUISHED", 12);
        Check(Balance() == before + fire->Reward(), "FIRE_REWARD_ONCE");
        Check(!Role().BeginOnServer(fire->NetObject()), "RESOLVED_CANNOT_PAY_AGAIN");
        Silence(*call);
    }

    // The player only stands by. The crew finishes alone, and the balance must not change, since
    // the reward is for a player who does the work.
    Routine WatchAmbulance(Ref<CityDispatch> call)
    {
        co_await StandBack(call, 5);
        Check(call->StartOnServer(), "MEDICAL_STARTED");
        co_await UntilPhase(call, Assisting, "AMBULANCE_ARRIVES", 45);
        co_await Shot("medical");

        const int64_t before = Balance();
        co_await UntilPhase(call, Returning, "AUTO_MEDICAL_FINISH", 50);
        Check(!call->incident->Available() && Balance() == before, "NO_AUTO_REWARD");
        co_await UntilPhase(call, Quiet, "AMBULANCE_RETURNS", 35);
        // The call has run to its end here, so only its schedule needs pausing, where other steps
        // use Silence to cut a call short.
        call->PauseScheduleForTest();
    }

    Routine WatchBankAlarm(Ref<CityDispatch> call)
    {
        co_await StandBack(call, 4);
        Check(call->StartOnServer() && call->bank->AlarmActive() && !call->bank->Available(),
              "BANK_ALARM_AND_LOCK");
        co_await UntilPhase(call, Assisting, "POLICE_ARRIVES", 35);
        co_await Shot("bank");
        // Ending the call must lift both effects seen at its start, the alarm and the lock on the
        // bank.
        Silence(*call);
        Check(!CityDispatch::BankAlarm(*call->bank) && call->bank->Available(), "BANK_REOPENS");
    }

    Routine BreakUpFight(Ref<CityDispatch> call)
    {
        co_await StandBack(call, 4);
        Check(call->StartOnServer(), "CLUB_FIGHT_STARTED");
        co_await Shot("fight");
        Check(Role().SelectOnServer(CityRole::Police), "ROLE_POLICE");
        // Moves closer, from the 4 metres used for the picture to 2 for the action itself.
        co_await StandBack(call, 2);
        Check(Role().BeginOnServer(call->incident->NetObject()), "POLICE_BREAKS_FIGHT");
        co_await Until([&] { return !call->incident->Available(); }, "FIGHT_STOPPED", 6);
        Silence(*call);
    }

    Routine GetDrunk()
    {
        int64_t before = Balance();
        // Thrown by hand so that the failure tells where the player stood and what the game
        // answered. The Check after it only records the success under its label.
        if (!life->DrinkOnServer())
            throw std::runtime_error(DrinkRefusal());
        Check(true, "BUY_DRINK");
        Check(life->Intoxication() == 1 && PaidForOneDrink(before), "ALCOHOL_COST_AND_EFFECT");
        // Asked again at once, so the barman's pause must refuse it. The waits below then let the
        // second and third drinks through, which brings the level from 1 to 3.
        Check(!life->DrinkOnServer(), "DRINK_RATE_LIMIT");

        co_await Seconds(SecondsBetweenDrinks);
        Check(life->DrinkOnServer(), "SECOND_DRINK");
        co_await Seconds(SecondsBetweenDrinks);
        Check(life->DrinkOnServer() && life->Intoxication() == 3, "THIRD_DRINK");
        before = Balance();
        Check(!life->DrinkOnServer() && Balance() == before, "ALCOHOL_CAP_NO_CHARGE");
    }

    Routine TryToDrive()
    {
        // Service vehicles and taken seats are left out, so that a refusal cannot come from either
        // of those.
        const Ref<VehicleSeat> seat = Objects::FindFirst<VehicleSeat>(
            [](const VehicleSeat& each) { return !each.Driver() && !each.Get<ServiceVehicle>(); });
        co_await Travel(seat->InteractionPosition().WithY(seat->Position().y));
        Check(!seat->TryInteractOnServer(*player->interactor) && !seat->Driver(),
              "DRUNK_DRIVING_REJECTED");
    }

    Routine Phone()
    {
        Check(CityDispatch::All().size() == 4, "FOUR_REPLICATED_CALLS");
        const auto responding = [] {
            return Objects::FindFirst<CityDispatch>(
                [](const CityDispatch& each) { return each.Phase() == Responding; });
        };
        // The search gives null while no call is on its way, and is repeated after the wait to get
        // the call itself. Only the first leg counts, so that the incident is still open when the
        // player arrives.
        co_await Until([&] { return bool(responding()); }, "SERVER_RANDOM_EVENT", 150);
        const Ref<CityDispatch> call = responding();
        co_await StandBack(call, 5);
        Check(call->Active() && call->incident->Available(), "REPLICATED_EVENT_TARGET");
        co_await Shot("event");

        Own<QuestJournal>().Toggle();
        co_await Seconds(1);
        Check(Text::Contains(Own<QuestJournal>().Listing(), call->Title()), "EVENT_IN_JOURNAL");
        co_await Shot("journal");
        Own<QuestJournal>().Close();

        co_await GoToBar();
        const int64_t before = Balance();
        // The request goes to the server, so the result is awaited instead of being read on the
        // next line as on a host.
        life->Request(LifestyleAction::Drink);
        co_await Until([&] { return life->Intoxication() == 1; }, "DRINK_REPLICATED", 10);
        Check(PaidForOneDrink(before), "DRINK_PRICE_AND_EFFECT");
        co_await LeaveClub();
    }

    Routine GoToBar()
    {
        const CityVenue club = co_await EnterVenue(VenueKind::Club, "CLUB_ENTER");
        co_await Travel(club.Counter() + Vec3::Back * 2);
    }

    Routine LeaveClub()
    {
        co_await PanelShot("club-menu", [this] { hud->OpenLifestyle(); });
        co_await LeaveVenue("CLUB_EXIT");
    }

    // Back is a direction of the world, not of the incident, so the player stands on the same side
    // whichever way the incident faces.
    Routine StandBack(Ref<CityDispatch> call, float metres)
    {
        return Travel(call->incident->Position() + Vec3::Back * metres);
    }

    Routine UntilPhase(Ref<CityDispatch> call, DispatchPhase phase, std::string label,
                       double seconds)
    {
        // The call and the phase are captured by value, because this function returns before the
        // wait has finished. A phase that has already passed does not count, so callers must wait
        // for phases in the order they occur.
        return Until([call, phase] { return call->Phase() == phase; }, std::move(label), seconds);
    }

    /// Ends the call, and keeps it from starting by itself.
    static void Silence(CityDispatch& call)
    {
        call.EndOnServer();
        call.PauseScheduleForTest();
    }

    // Asks for the exact price, so a drink charged twice fails, and for a walk that has been
    // slowed.
    bool PaidForOneDrink(int64_t before) const
    {
        return Balance() == before - DrinkPrice && life->AlcoholWalkMultiplier() < 1;
    }

    std::string DrinkRefusal() const
    {
        const CityVenue* venue = life->Current();
        // A distance of -1 means that the player was in no venue at all.
        return fmt::format("BUY_DRINK: {} position={} venue={} distance={}", life->Notice(),
                           player->Position(), life->Inside(),
                           venue ? Distance(player->Position(), venue->Counter()) : -1);
    }

    Ref<NetworkLifestyle> life;
};

const bool registered = SmokeRegistry::Add<CityEventsSmokeTest>({.flag = "-zolvan-events-smoke",
                                                                 .modeWord = ModeWord::None,
                                                                 .objectName = "EventsSmoke",
                                                                 .word = "EVENTS",
                                                                 .deadline = 420});

} // namespace
} // namespace Zolvan
