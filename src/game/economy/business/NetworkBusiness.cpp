/*
 * Connects a player's coffee point and contract work to the network. An owner's request travels
 * through an RPC to a handler, which checks it before anything changes. For the business, the
 * ledger is settled up to now, BusinessEconomy decides, the wallet pays, and only then is the new
 * ledger committed. Contract work is handed to agent, which exists only after InitializeWork has
 * found the backend settings. Other methods answer where and whether the player may trade or work.
 */
#include "game/economy/business/NetworkBusiness.h"

#include "engine/core/RecordJson.h"
#include "engine/scene/Objects.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/Driving.h"
#include "game/economy/Payments.h"
#include "game/economy/work/WorkAgent.h"
#include "game/economy/work/WorkRoutes.h"
#include "game/session/backend/BackendSettings.h"
#include "game/session/player/Engagements.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/player/NetworkWallet.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/shared/Reach.h"

namespace Zolvan {
namespace {

constexpr double SettlementSeconds = 1;
constexpr float CounterReach = 3.2f;

constexpr float WorkReach = 3.5f;
constexpr float LoadingReach = 7;

} // namespace

// Defined here, where WorkAgent is a complete type, because destroying agent needs its destructor.
NetworkBusiness::NetworkBusiness() = default;
NetworkBusiness::~NetworkBusiness() = default;

void NetworkBusiness::OnServerStarted()
{
    // Whatever initial holds when the server starts becomes the ledger, so it must be filled in
    // before that.
    ledger.Set(initial);
}

void NetworkBusiness::OnFrame()
{
    if (!IsServer())
        return;
    // Sales are booked about once a second, whereas agent ticks on every frame.
    if (settlement.TryStart(SettlementSeconds))
        Settle();
    if (agent)
        agent->Tick();
}

std::string NetworkBusiness::Notice() const
{
    if (!notice->empty())
        return notice.Value();
    return State().owned > 0 ? "Бизнес оформлен на вас."
                             : "Купите личную кофейную точку у прилавка.";
}

bool NetworkBusiness::AtShop() const
{
    return Reach::Clear(Position(), Shop, CounterReach);
}

bool NetworkBusiness::AtWarehouse() const
{
    return Reach::Clear(Position(), Warehouse, CounterReach);
}

void NetworkBusiness::Request(BusinessAction action)
{
    if (IsOwner())
        requests.Send(ActionRpc, action);
}

void NetworkBusiness::HandleAction(BusinessAction action)
{
    // The action arrives as a bare byte, so values beyond the last enumerator are dropped before
    // the rules see them.
    if (action > BusinessAction::Upgrade || !requests.TryTake())
        return;
    // Supplies are picked up at the warehouse; every other action takes place at the shop.
    const bool atPlace = action == BusinessAction::Supply ? AtWarehouse() : AtShop();
    if (WorkBusy() || !Available() || !atPlace) {
        notice.Set("Подойдите пешком к нужной точке. Завершите задание и снимите розыск.");
        return;
    }

    // Brings in sales due since the last periodic settlement, so that Collect pays them out and
    // Supply sees the space they freed.
    Settle();
    const BusinessEconomy::Owner owner{
        Require<NetworkWallet>().BalanceKopeks(),
        NetworkProgression::Level(Require<NetworkProgression>().Skills().communication)};
    const auto deal = BusinessEconomy::Apply(State(), action, owner, Clock::UnixSeconds());
    // The wallet comes before the ledger: if it refuses, goods and level stay as they were. A
    // refusal by the rules moves 0 kopeks and passes through to show its notice.
    if (!SettleWithPlayer(Object(), deal.kopeks, deal.finishedJobs))
        return;
    Commit(deal.state);
    notice.Set(deal.notice);
}

bool NetworkBusiness::Available() const
{
    using enum Engagement;
    return !Engaged(Object(), {Unconscious, Transport, Detained, RoleAction, Loot, Wanted,
                               CourierOrder, TaxiOrder, WorkContract, Home, Training, Swimming});
}

void NetworkBusiness::Settle()
{
    Commit(BusinessEconomy::Advance(State(), Clock::UnixSeconds()));
}

void NetworkBusiness::Commit(const BusinessLedger& next)
{
    // An unchanged ledger is neither set nor announced, so the settlement each second raises
    // Changed only when something was sold or rescheduled.
    if (next == State())
        return;
    ledger.Set(next);
    Changed.Raise();
}

std::string NetworkBusiness::WorkNotice() const
{
    return workNotice->empty() ? "Биржа: подработки и заказы владельцев бизнеса."
                               : workNotice.Value();
}

const std::string& NetworkBusiness::WorkIdentity() const
{
    // Without an agent, the identity comes from the parsed board.
    return agent ? agent->Identity() : board.actor;
}

bool NetworkBusiness::TakingContract() const
{
    return agent && agent->TakingContract();
}

Vec3 NetworkBusiness::WorkDestination() const
{
    const WorkContract* work = ActiveWork();
    if (!work)
        return Position();
    // An accepted contract leads to its pickup point, any other active one to its destination.
    // With no contract the player's own position is returned, so there is no distance to cover.
    return work->IsAccepted() ? WorkRoutes::Pickup(work->job) : WorkRoutes::Destination(work->job);
}

bool NetworkBusiness::WorkAvailable(int job) const
{
    using enum Engagement;
    // A raid makes its own worker wanted.
    const bool qualified = WorkRoutes::Kind(job) == WorkRoutes::Raid
                               ? Require<NetworkCityRole>().Role() == CityRole::Bandit
                               : !Engaged(Object(), {Wanted});
    // Unlike Available, this allows transport and a running work contract, since cargo is loaded
    // from a driven car and a contract must not block its own steps.
    return IsSpawned() && qualified &&
           !Engaged(Object(), {Unconscious, Detained, RoleAction, Loot, CoffeeBatch, CourierOrder,
                               TaxiOrder, Home, Venue, Training, DebugFlight, Swimming});
}

bool NetworkBusiness::WorkAt(Vec3 point, int job) const
{
    if (!WorkAvailable(job))
        return false;

    const NetworkPlayer& player = Require<NetworkPlayer>();
    // Cargo needs the player at the wheel of a slow car near the point. Other work is done on
    // foot, with no wall between and outside the peace zone.
    if (WorkRoutes::Kind(job) == WorkRoutes::Cargo) {
        const Ref<VehicleSeat> seat = DrivenCarSeat(player);
        return seat && SpeedKph(*seat) < LoadingSpeedKph &&
               Distance(seat->Position(), point) < LoadingReach;
    }
    return !player.InTransport() && Reach::Clear(Position(), point, WorkReach, Reach::Walls) &&
           !KremlinPeaceZone::Contains(point, 0);
}

float NetworkBusiness::WorkDistance() const
{
    return agent ? agent->Travelled() : 0;
}

void NetworkBusiness::RequestWork(const std::string& action, const std::string& id, int job,
                                  int64_t amount)
{
    if (IsOwner())
        workRequests.Send(WorkRpc, action, id, job, amount);
}

void NetworkBusiness::HandleWork(const std::string& action, const std::string& id, int32_t job,
                                 int64_t amount)
{
    if (agent)
        agent->Handle(action, id, job, amount);
}

// Without backend settings no agent is made, and HandleWork then ignores requests.
void NetworkBusiness::InitializeWork(const std::string& characterId)
{
    if (const Ref<BackendSettings> settings = Objects::FindFirst<BackendSettings>())
        agent = std::make_unique<WorkAgent>(*this, characterId, settings);
}

void NetworkBusiness::WorkSaved(const WorkMutation& mutation)
{
    // A confirmation counts only if it matches the mutation now pending, so one for an earlier
    // change cannot complete a later one.
    if (agent && pendingWork == mutation)
        agent->MutationSaved();
}

void NetworkBusiness::ParseBoard()
{
    // Text that cannot be read as a board gives an empty one instead of keeping the old.
    board = RecordJson::Read<WorkBoard>(boardJson.Value()).value_or(WorkBoard{});

    // The account service may run on another machine, whose clock shows another time.
    const int64_t ahead = board.serverNow - Require<NetworkHealth>().RecoveryNow();
    // If the service's clock shows 1000 and the one here 940, ahead is 60: an expiry at 1300
    // becomes 1240 and is still 300 seconds away.
    for (int64_t* time : {&board.npcAvailableAt, &board.active.expires, &board.active.pickedAt})
        *time -= ahead;
}

} // namespace Zolvan
