/*
 * Links a player's business on the server with the work service. `Tick` polls the board, and while
 * a contract is active it records raids, measures the way travelled and sends the next step once
 * the player has stayed at the goal. Requests take one of two paths: `Act` posts an action and
 * polls again, while `CarryOut` settles money and leaves a mutation in `pendingWork` until
 * `MutationSaved` is called. Both set `workBusy`, which holds back new requests, polls and goal
 * steps until they are done.
 */
#include "game/economy/work/WorkAgent.h"

#include "engine/core/Guid.h"
#include "engine/core/RecordJson.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/Driving.h"
#include "game/economy/Payments.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/work/CityContracts.h"
#include "game/economy/work/WorkRoutes.h"
#include "game/session/backend/BackendHttp.h"
#include "game/session/backend/BackendSettings.h"
#include "game/session/player/Engagements.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/player/NetworkWallet.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <utility>

namespace Zolvan {
namespace {

constexpr double PollSeconds = 4;
constexpr double HoldSeconds = 3;
constexpr double RepairSeconds = 8;
constexpr int64_t ShortestDeliverySeconds = 20;
constexpr int64_t RaidWantedSeconds = 180;
/// A longer gap between two samples says nothing of the way between them.
constexpr double LongestSampleSeconds = 2;

struct WorkRequest {
    std::string actor;
    std::string order;
    std::string action;
    int32_t job = 0;
};
BOOST_DESCRIBE_STRUCT(WorkRequest, (), (actor, order, action, job))

/// When each bandit picked up the goods of each raid on record, so that a reconnect is no new
/// offence. Never saved.
std::map<std::pair<std::string, std::string>, int64_t> recordedRaids;

} // namespace

WorkAgent::WorkAgent(NetworkBusiness& business, std::string identity, Ref<BackendSettings> settings)
    : business(business), identity(std::move(identity)), settings(std::move(settings))
{
}

void WorkAgent::Tick()
{
    // `nextPoll` is started only when an answer has come, so without the `Running` test every tick
    // during a request would send another.
    if (!business.WorkBusy() && !routinePoll.Running() && nextPoll.Ready())
        routinePoll = business.Run(Poll());

    const WorkContract* work = business.ActiveWork();
    if (!work) {
        // Forgetting the order makes the next contract start with a fresh measurement and a fresh
        // hold.
        measuredOrder.clear();
        hold.reset();
        return;
    }
    RecordRaid(*work);
    // Measured before the goal is checked, so that the check includes this tick's movement.
    Measure(*work);
    WatchGoal(*work);
}

void WorkAgent::Handle(const std::string& action, const std::string& id, int job, int64_t amount)
{
    if (business.WorkBusy() || !business.workRequests.TryTake())
        return;
    if (action == "refresh") {
        // Only ends the wait; the poll itself is started by a later `Tick`. It comes before the
        // readiness test, so a board that has not loaded can be asked for again.
        nextPoll.Reset();
        return;
    }
    if (!business.WorkReady()) {
        business.workNotice.Set("Дождитесь загрузки биржи.");
        return;
    }

    const int64_t balance = business.Require<NetworkWallet>().BalanceKopeks();
    if (action == "post")
        CarryOut(WorkDeals::Post(business.Board(), business.State(), balance, job, amount));
    else if (action == "claim")
        CarryOut(
            WorkDeals::Claim(business.Board(), business.State(), balance, Clock::UnixSeconds()));
    else if (action == "npc")
        Take(action, Guid::New().ToString(), job);
    else if (action == "accept")
        Take(action, id, job);
    else if (action == "cancel" && Guid::IsValid(id))
        business.Run(Act(action, id, 0));
}

void WorkAgent::Take(const std::string& action, std::string order, int job)
{
    if (business.ContractActive()) {
        business.workNotice.Set("Сначала завершите текущий контракт.");
        return;
    }
    if (action == "accept") {
        const std::vector<WorkContract>& offers = business.Board().offers;
        const auto offer = std::ranges::find(offers, order, &WorkContract::id);
        if (offer == offers.end() || !offer->IsOpen() || offer->employer == identity)
            return;
        // The job comes from the offer on the board, replacing the one in the request, so the
        // checks below judge the work actually on offer.
        job = offer->job;
    }

    const int kind = WorkRoutes::Kind(job);
    // The first check that fails decides the notice, and nothing is sent to the service.
    if (Engaged(business.Object(), {Engagement::Home, Engagement::Venue})) {
        business.workNotice.Set("Контракт можно принять, только выйдя на улицу.");
    } else if (!CityContracts::Valid(job) || !business.WorkAvailable(job)) {
        business.workNotice.Set(std::string(WorkRoutes::Refusal(job)));
    } else if (kind == WorkRoutes::Cargo && !DrivenCarSeat(business.Require<NetworkPlayer>())) {
        business.workNotice.Set("Для грузовой работы нужен автомобиль или фургон.");
    } else {
        routineTake = business.Run(Act(action, std::move(order), job));
    }
}

void WorkAgent::CarryOut(const Deal<WorkChange>& deal)
{
    // Money first: if the settlement fails, neither the notice nor the work state changes.
    if (!SettleWithPlayer(business.Object(), deal.kopeks, deal.finishedJobs))
        return;
    business.workNotice.Set(deal.notice);
    if (!deal.state.mutation)
        return;

    // Until the save lands and the board is read again, the board still lists what was just taken.
    Occupy();
    // Stays here, with the business busy, until `MutationSaved` clears both.
    business.pendingWork = deal.state.mutation;
    business.workFresh.Set(false);
    business.ledger.Set(deal.state.ledger);
    business.Changed.Raise();
}

void WorkAgent::MutationSaved()
{
    business.pendingWork.reset();
    business.workBusy.Set(false);
    // Lets the next tick poll at once; `workFresh` stays false until that poll succeeds.
    nextPoll.Reset();
    business.workNotice.Set("Сохранено. Биржа обновляется.");
    business.Changed.Raise();
}

void WorkAgent::Occupy()
{
    business.workBusy.Set(true);
    // Its answer would show the board as it was before the request.
    routinePoll.Stop();
}

Routine WorkAgent::Poll()
{
    const BackendResult result =
        co_await BackendHttp::Send({.url = settings->ServerUrl() + "/internal/work/" + identity,
                                    .method = "GET",
                                    .server = true});
    // A failed poll keeps the last board but marks it as not fresh.
    business.workFresh.Set(result.Success());
    if (result.Success())
        business.boardJson.Set(result.Json.value_or(""));
    else
        business.workNotice.Set("Биржа временно недоступна. Заказы и выплаты хранятся на сервере.");
    // Counted from the answer, so polls are 4 s apart plus the time each request takes.
    nextPoll.Start(PollSeconds);
}

// The strings are taken by value because the routine outlives the caller's: they must last across
// the wait for the reply.
Routine WorkAgent::Act(std::string action, std::string order, int job)
{
    Occupy();
    // Whatever the outcome, the next step needs a full hold of its own.
    hold.reset();
    const BackendResult result = co_await BackendHttp::Send(
        {.url = settings->ServerUrl() + "/internal/work/action",
         .body = RecordJson::Write(WorkRequest{identity, order, action, job}),
         .server = true});

    // A failure does not tell whether the service carried out the action, so the board is read
    // again in either case.
    if (!result.Success())
        business.workNotice.Set(
            "Не подтверждено. Обновляем состояние; повторная оплата не требуется.");
    else if (action == "complete")
        business.workNotice.Set("Заказ завершён. Заберите оплату в бирже.");
    else
        business.workNotice.Set("Действие подтверждено.");
    co_await Poll();
    // Released only after the poll, so no new action is chosen from the board as it was before
    // this one.
    business.workBusy.Set(false);
}

void WorkAgent::RecordRaid(const WorkContract& work)
{
    const int64_t lapsed = Clock::UnixSeconds() - RaidWantedSeconds;
    // Only a raid picked up within the last 180 s matters: at 1000 s, one picked up at 820 s has
    // lapsed.
    if (WorkRoutes::Kind(work.job) != WorkRoutes::Raid || !work.IsPicked() ||
        work.pickedAt <= lapsed)
        return;
    const std::pair pickup(identity, work.id);
    if (recordedRaids.contains(pickup))
        return;

    // Whoever is in custody has answered for it.
    NetworkCityRole& role = business.Require<NetworkCityRole>();
    // An offence that is not accepted is not put on record, so the next tick tries again.
    if (!role.Detained() && !role.RecordContractOffence(work.pickedAt))
        return;
    // Lapsed entries can go, because the age test above already turns such raids away before the
    // record is consulted.
    std::erase_if(recordedRaids, [lapsed](const auto& raid) { return raid.second <= lapsed; });
    recordedRaids[pickup] = work.pickedAt;
}

void WorkAgent::Measure(const WorkContract& work)
{
    const NetworkPlayer& player = business.Require<NetworkPlayer>();
    const Ref<VehicleSeat>& seat = player.VehicleSeat();
    // Height is dropped, so climbing adds nothing to the distance.
    const Vec3 position = (seat ? seat->Position() : player.Position()).Flat();
    const double now = Clock::Unscaled();
    const bool cargo = WorkRoutes::Kind(work.job) == WorkRoutes::Cargo;

    // Cargo must travel in one vehicle: getting out or changing it restarts the measurement. Other
    // work is measured across such changes.
    if (work.id != measuredOrder || (cargo && seat != measuredSeat)) {
        measuredOrder = work.id;
        measuredSeat = seat;
        odometer.Restart(position, now);
    }

    // Movement before the pickup, after a gap of 2 s or more, or, for cargo, without driving does
    // not count. The odometer is still given the new place and time.
    const bool counts = work.IsPicked() &&
                        odometer.SecondsSinceSample(now) < LongestSampleSeconds &&
                        (!cargo || DrivenCarSeat(player)) && business.WorkAvailable(work.job);
    if (counts)
        odometer.Advance(position, now, cargo ? Odometer::DrivingLimit : Odometer::WalkingLimit);
    else
        odometer.Skip(position, now);
}

void WorkAgent::WatchGoal(const WorkContract& work)
{
    if (!business.WorkAt(business.WorkDestination(), work.job)) {
        hold.reset();
        return;
    }
    // The last action is still under way. Going on would start a new hold and could send the same
    // step twice.
    if (business.WorkBusy())
        return;

    // Both are needed after the pickup: 20 s since then and the route covered. Before it, the
    // result is not used.
    const bool travelled =
        Clock::UnixSeconds() - work.pickedAt >= ShortestDeliverySeconds &&
        odometer.Covers(WorkRoutes::Pickup(work.job), WorkRoutes::Destination(work.job));
    if (work.IsPicked() && !travelled) {
        business.workNotice.Set(std::string(WorkRoutes::RouteNotTravelled));
        hold.reset();
        return;
    }
    // The status is part of the hold, so time spent on the pickup does not count towards
    // completion.
    if (!hold || hold->order != work.id || hold->status != work.status) {
        hold = {work.id, work.status, Clock::Unscaled()};
        return;
    }

    const bool repairing = work.IsPicked() && WorkRoutes::Kind(work.job) == WorkRoutes::Technician;
    // Held since 100 s for 3 s, at 101.2 s there are 1.8 s left, shown as 2; from 103 s the step
    // is sent. The longer repair time applies only once the work is picked up.
    const double left = hold->since + (repairing ? RepairSeconds : HoldSeconds) - Clock::Unscaled();
    business.workNotice.Set(
        fmt::format("{}: {} с", WorkRoutes::Step(&work), std::max(0, Math::CeilToInt(left))));
    if (left <= 0)
        business.Run(Act(work.IsAccepted() ? "pickup" : "complete", work.id, work.job));
}

} // namespace Zolvan
