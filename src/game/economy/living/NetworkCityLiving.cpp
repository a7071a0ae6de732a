#include "game/economy/living/NetworkCityLiving.h"

#include "engine/scene/Objects.h"
#include "game/conflict/incidents/CityIncident.h"
#include "game/economy/Payments.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/housing/NetworkHousing.h"
#include "game/session/player/Engagements.h"
#include "game/session/player/NetworkIdentity.h"
#include "game/session/player/NetworkWallet.h"
#include "game/shared/Reach.h"
#include "game/shared/StoredTime.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr float PlaceReach = 3.5f;
constexpr int64_t ZooBreakSeconds = 180;
constexpr double CareSeconds = 3;

} // namespace

void NetworkCityLiving::OnServerStarted()
{
    ledger.Set(initial);
    zooStage.Set(0);
}

void NetworkCityLiving::OnFrame()
{
    if (!IsServer() || !nextWaitCheck.TryStart(1))
        return;
    CityLivingState next = State();
    LimitWait(next.zooAvailableAt, Clock::UnixSeconds(), ZooBreakSeconds);
    Commit(next);
}

std::string NetworkCityLiving::Notice() const
{
    return notice->empty() ? "Работайте, развивайте навыки, покупайте жильё и расширяйте бизнес."
                           : notice.Value();
}

bool NetworkCityLiving::GoalReady(int goal) const
{
    return CityLivingRules::GoalReady(goal, State(), Achieved());
}

int NetworkCityLiving::NearestBank() const
{
    if (!catalog || catalog->banks.empty())
        return -1;
    const auto distance = [this](const LivingPlace& bank) {
        return DistanceSquared(bank.point, Position());
    };
    return static_cast<int>(std::ranges::min_element(catalog->banks, {}, distance) -
                            catalog->banks.begin());
}

bool NetworkCityLiving::AtBank() const
{
    const int bank = NearestBank();
    return (bank >= 0 && Near(catalog->banks[bank].point)) ||
           Objects::FindFirst<CityIncident>([this](const CityIncident& desk) {
               return desk.ServesCustomers() && Near(desk.Position());
           });
}

bool NetworkCityLiving::Near(Vec3 point) const
{
    return Reach::Clear(Position(), point, PlaceReach);
}

void NetworkCityLiving::Request(LivingAction action, int goal)
{
    if (IsOwner())
        requests.Send(ActionRpc, action, goal);
}

void NetworkCityLiving::CompletedJob()
{
    if (!IsServer())
        return;
    CityLivingState next = State();
    next.jobs = std::min(next.jobs + 1, CityLivingRules::MaximumJobs);
    Commit(next);
}

void NetworkCityLiving::HandleAction(LivingAction action, int32_t goal)
{
    using enum Engagement;
    if (action > LivingAction::CancelZoo || !requests.TryTake())
        return;

    const int64_t balance = Require<NetworkWallet>().BalanceKopeks();
    if (action == LivingAction::CancelZoo) {
        zooStage.Set(0);
        notice.Set("Смена отменена. Повторная заявка после перерыва.");
    } else if (!Available()) {
        notice.Set("Действие доступно пешком, без розыска и служебных действий.");
    } else if (action <= LivingAction::Withdraw10000) {
        if (AtBank())
            CarryOut(CityLivingRules::Transfer(State(), action, balance));
        else
            notice.Set("Подойдите к кассе банка или банкомату.");
    } else if (action == LivingAction::ClaimGoal) {
        CarryOut(CityLivingRules::ClaimGoal(State(), goal, Achieved(), balance));
    } else if (Engaged(Object(), {CourierOrder, TaxiOrder, CoffeeBatch, WorkContract})) {
        notice.Set("Сначала завершите текущую доставку или поездку.");
    } else if (action == LivingAction::StartZoo) {
        StartZooShift();
    } else {
        CareAtZooStand();
    }
}

bool NetworkCityLiving::Available() const
{
    using enum Engagement;
    return !Engaged(Object(), {Unconscious, Transport, Detained, RoleAction, Loot, Wanted, Home,
                               Training, Swimming, DebugFlight});
}

CityLivingRules::Achievements NetworkCityLiving::Achieved() const
{
    return {Require<NetworkIdentity>().Created(), Require<NetworkHousing>().OwnedHome(),
            Require<NetworkBusiness>().State().owned};
}

void NetworkCityLiving::StartZooShift()
{
    const int64_t now = Clock::UnixSeconds();
    if (ZooStage() > 0 || !catalog || !Near(catalog->zooEntrance) || now < State().zooAvailableAt) {
        notice.Set(
            "Смена начинается у служебной стойки зоопарка. Перерыв между заявками — 3 минуты.");
        return;
    }

    CityLivingState next = State();
    next.zooAvailableAt = now + ZooBreakSeconds;
    Commit(next);
    zooStage.Set(1);
    nextCare.Start(CareSeconds);
    notice.Set("Помощник смотрителя: доставьте корм к трём служебным стойкам.");
}

void NetworkCityLiving::CareAtZooStand()
{
    const int stage = ZooStage();
    if (stage == 0 || stage > std::ssize(catalog->care) || !nextCare.Ready() ||
        !Near(catalog->care[stage - 1].point))
        return;

    if (stage < std::ssize(catalog->care)) {
        zooStage.Set(stage + 1);
        nextCare.Start(CareSeconds);
        notice.Set(
            "Корм передан смотрителю. Следующую стойку покажет кнопка «Показать цель на карте».");
    } else if (SettleWithPlayer(Object(), CityLivingRules::ZooWage, 1)) {
        zooStage.Set(0);
        notice.Set(fmt::format("Смена завершена: +{} ₽, опыт общения и репутации.",
                               Money::Spelled(CityLivingRules::ZooWage)));
    } else {
        notice.Set("Освободите место для выплаты.");
    }
}

void NetworkCityLiving::CarryOut(const Deal<CityLivingState>& deal)
{
    if (!SettleWithPlayer(Object(), deal.kopeks, 0))
        return;
    Commit(deal.state);
    if (!deal.notice.empty())
        notice.Set(deal.notice);
}

void NetworkCityLiving::Commit(const CityLivingState& next)
{
    if (next == State())
        return;
    ledger.Set(next);
    Changed.Raise();
}

} // namespace Zolvan
