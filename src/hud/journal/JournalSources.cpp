/*
 * Turns the state of one player and the city's objects into the journal's list, in a fixed order
 * from the player's own tasks to plain places. GatherJournalEntries calls a helper for each
 * source, which appends entries or nothing. The contract, army and case entries point to shared
 * markers, which PlaceJournalMarkers moves. Some entries keep references to the player's
 * components for a later check, so that check must not be called once those are gone. TaskLeadsTo
 * separately answers whether a point is the goal of a running task.
 */
#include "hud/journal/JournalSources.h"

#include "engine/scene/Objects.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/combat/WeaponVendor.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/incidents/CityDispatch.h"
#include "game/conflict/incidents/CityIncident.h"
#include "game/conflict/justice/CivicLocations.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/courier/CourierPoint.h"
#include "game/economy/courier/CourierRoute.h"
#include "game/economy/courier/NetworkCourierJob.h"
#include "game/economy/living/NetworkCityLiving.h"
#include "game/economy/taxi/NetworkTaxiJob.h"
#include "game/economy/work/WorkRoutes.h"
#include "game/population/places/CityDestination.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/shared/Money.h"
#include "hud/panels/city/CityEventPresentation.h"

#include <fmt/format.h>

#include <algorithm>

namespace Zolvan {
namespace {

using Entries = std::vector<JournalEntry>;

constexpr float SamePlaceMetres = 1;
constexpr const char* CivicPath = "Меню → Город → Работа и службы → Армия и закон";

// The sort is stable, so objects with equal keys stay in the order FindAll gave them.
template <class T, class Key>
std::vector<Ref<T>> AllOrderedBy(Key key)
{
    std::vector<Ref<T>> found = Objects::FindAll<T>();
    std::ranges::stable_sort(found, {}, [&](const Ref<T>& each) { return key(*each); });
    return found;
}

void AddContract(Entries& entries, const NetworkBusiness& business, SceneObject& marker)
{
    const WorkContract* work = business.ActiveWork();
    if (!work)
        return;
    const std::string& step = WorkRoutes::Step(work);
    entries.push_back({WorkEntryId, WorkRoutes::Name(work),
                       fmt::format("{}\n\n{} · {} монет.\nУ цели оставайтесь на месте; после "
                                   "завершения получите выплату в бирже.",
                                   WorkRoutes::Brief(*work), step, Money::Rubles(work->reward)),
                       step, marker});
}

// This entry is present even without an order; its status then depends on whether the player
// already serves. The check reads the live role at each call, so it turns false once the order
// ends.
void AddArmy(Entries& entries, const NetworkCityRole& role, SceneObject& marker)
{
    const bool onDuty = role.ArmyOrder() > 0;
    const char* idle =
        role.Role() == CityRole::Army ? "Доступно на Северной базе" : "Вступление у КПП";
    entries.push_back({"army", "Армия • Наряды",
                       fmt::format("{}\nУправление: {}.", role.ArmySummary(), CivicPath),
                       onDuty ? "Выполняется" : idle, marker,
                       [&role] { return role.ArmyOrder() > 0; }});
}

void AddOwnCase(Entries& entries, const NetworkCityRole& role, SceneObject& marker)
{
    // Without charges there is no case to show. Detention decides only the status, while the check
    // asks for charges alone and so holds both before and during it.
    if (role.State().charges == 0)
        return;
    entries.push_back(
        {"justice", "Моё дело • Юридическая помощь",
         fmt::format("{}\nЗапрос защиты: {} → Моё дело.", role.CaseSummary(), CivicPath),
         role.Detained() ? "Заключение" : "Розыск", marker,
         [&role] { return role.State().charges != 0; }});
}

void AddCourier(Entries& entries, const NetworkCourierJob& job)
{
    if (!job.Route())
        return;
    // A running delivery leads to its current goal, an idle one to the route's terminal. If that
    // point is empty, the entry has no target.
    const Ref<CourierPoint> point = job.Active() ? job.Goal() : job.Route()->terminal;
    // The job is captured by reference but its state by value. The check compares the two and
    // fails as soon as the delivery moves to another state, after which a fresh entry is needed.
    entries.push_back({"courier", "Доставка в Кул-Шариф",
                       "Возьмите посылку у курьера на площади и отнесите её внутрь Кул-Шарифа. "
                       "Награда: от " +
                           Money::Spelled(NetworkCourierJob::Reward) +
                           " ₽. Взаимодействие — E или кнопка на экране.",
                       job.Active() ? "Выполняется" : "Доступно",
                       point ? &point->Object() : nullptr,
                       [&job, state = job.State()] { return job.State() == state; }});
}

void AddTaxi(Entries& entries, const NetworkTaxiJob& job)
{
    if (!job.Active())
        return;
    entries.push_back(
        {"taxi", "Такси • Заказ",
         fmt::format("Оплата: {} ₽. Остановитесь у метки на 2 секунды для посадки или "
                     "высадки. Выход из автомобиля отменяет заказ без оплаты. "
                     "Управление заказом: Меню → Город → Работа и службы → Вакансии.",
                     Money::Rubles(job.Fare())),
         job.Goal(), job.Target()});
}

void AddVendors(Entries& entries, const NetworkCombat& combat)
{
    const std::string price = Money::Spelled(WeaponVendor::Price);
    for (const Ref<WeaponVendor>& vendor :
         AllOrderedBy<WeaponVendor>(std::mem_fn(&WeaponVendor::vendorName))) {
        if (!vendor->IsSpawned())
            continue;
        // The id is the object's name, while the order and title come from vendorName, so changing
        // the displayed name leaves the id as it was.
        entries.push_back(
            {vendor->Name(), vendor->vendorName + " • Оружие",
             fmt::format("Продавец оружия на южной улице. Подойдите и нажмите E или кнопку "
                         "покупки. Нужны {} ₽ и свободное место в рюкзаке. Личный пистолет "
                         "сохраняется после выхода. Полицейскому служебный бластер выдаётся на "
                         "время службы.",
                         price),
             combat.OwnsPersonalWeapon() ? "Личный пистолет уже куплен"
                                         : fmt::format("Пистолет • {} ₽", price),
             vendor->Object()});
    }
}

const char* IncidentTitle(IncidentKind kind)
{
    switch (kind) {
    case IncidentKind::Fire:
        return "МЧС • Пожар";
    case IncidentKind::Criminal:
        return "Полиция • Подозреваемый";
    case IncidentKind::Civilian:
        return "Бандит • Прохожий";
    case IncidentKind::Bank:
        return "Бандит • Ограбление банка";
    // Kinds without a case of their own are shown as medical.
    default:
        return "Врач • Пострадавший";
    }
}

// The first reason that applies wins, so the order matters. An unavailable incident says so
// whoever works on it, and one taken by another player says that rather than name the role it
// needs. A cooldown of 40 is shown as 40 seconds; with 0 no time is given.
std::string IncidentStatus(const CityIncident& incident, const NetworkCityRole& role)
{
    if (!incident.Available())
        return incident.CooldownSeconds() > 0
                   ? fmt::format("Недоступно ещё {} с", incident.CooldownSeconds())
                   : "Недоступно";
    if (incident.Worker() == role.NetObject())
        return fmt::format("Выполняется • {}%", role.Progress());
    if (incident.Worker())
        return "Занято другим игроком";
    if (role.Role() != incident.RequiredRole())
        return fmt::format("Роль: {}", NetworkCityRole::Name(incident.RequiredRole()));
    // The weapon is looked up last, so only a player in the right role is told that one is
    // missing.
    const bool unarmed = incident.NeedsWeapon() && !role.Require<NetworkCombat>().HasFirearm();
    return unarmed ? "Нужен личный пистолет" : "Доступно";
}

std::string IncidentDescription(const CityIncident& incident)
{
    // Duration and reward come from the incident, but the 60 m, 90 s and 10 min are plain text and
    // do not follow a change in the rules of the robbery.
    if (incident.kind == IncidentKind::Bank) {
        return fmt::format(
            "Личный пистолет • {:.0f} с • {} ₽\nУ кассы нажмите H или кнопку действия.\n"
            "Тревога сразу. Вынесите сумку на 60 м за 90 с, чтобы получить деньги.\n"
            "Задержание, обморок или выход: добыча теряется.\nПовтор: 10 мин.",
            incident.Duration(), Money::Spelled(incident.Reward()));
    }
    std::string text = fmt::format("{} • {:.0f} с • {} ₽\nПодойдите к цели, нажмите H или кнопку "
                                   "действия и оставайтесь рядом. ",
                                   NetworkCityRole::Verb(incident.RequiredRole()),
                                   incident.Duration(), Money::Rubles(incident.Reward()));
    if (incident.kind == IncidentKind::Civilian) {
        text += "Прохожий останавливается и поднимает руки. Розыск начинается сразу, даже если "
                "прервать действие. Повторное ограбление этого NPC — через 2 минуты.";
    }
    return text;
}

void AddIncidents(Entries& entries, const NetworkCityRole& role)
{
    // The kind is compared first and the name only within a kind, which groups the list. std::tie
    // holds references, so Name() has to return a reference and not a temporary.
    const auto order = [](const CityIncident& incident) {
        return std::tie(incident.kind, incident.Name());
    };
    for (const Ref<CityIncident>& incident : AllOrderedBy<CityIncident>(order)) {
        if (incident->IsSpawned() && !incident->eventControlled) {
            entries.push_back({incident->Name(), IncidentTitle(incident->kind),
                               IncidentDescription(*incident), IncidentStatus(*incident, role),
                               incident->Object()});
        }
    }
}

void AddServiceCalls(Entries& entries)
{
    for (const Ref<CityDispatch>& call :
         AllOrderedBy<CityDispatch>(std::mem_fn(&CityDispatch::kind))) {
        if (!call->IsSpawned() || !call->Active())
            continue;
        // An active call has to carry an incident: the role, the reward and the object to walk to
        // come from it, while the title and status come from the call.
        const CityIncident& incident = *call->incident;
        entries.push_back(
            {fmt::format("dispatch{}", call->ObjectId()), std::string(call->Title()),
             fmt::format("Случайное городское событие. {} может помочь: H у цели. Награда "
                         "{} ₽. Без участия игрока вызов завершит прибывший экипаж.",
                         NetworkCityRole::Name(incident.RequiredRole()),
                         Money::Rubles(incident.Reward())),
             std::string(call->Status()), incident.Object()});
    }
}

// One player can yield up to three entries at once. The prefix keeps their ids apart: object 42
// may give defense42, wanted42 and patient42.
void AddOtherPlayer(Entries& entries, const NetworkCityRole& other, CityRole ownRole)
{
    const auto add = [&](const char* prefix, const char* title, std::string status,
                         std::string description) {
        // JournalEntry takes the description before the status, the reverse of this helper's
        // arguments.
        entries.push_back({prefix + std::to_string(other.ObjectId()), title, std::move(description),
                           std::move(status), other.Object()});
    };
    // Only a lawyer sees requests for defence; the wanted and wounded entries below appear
    // whatever the player's own role is.
    if (ownRole == CityRole::Lawyer && other.DefensePending()) {
        add("defense", "Адвокат • Запрос защиты", "Клиент дал согласие",
            fmt::format("Подойдите к заключённому на 4 м и изучите дело 10 секунд. Один пересмотр "
                        "уменьшает срок на четверть; оплата адвокату — {} ₽.",
                        Money::Spelled(JusticeState::LawyerFee)));
    }
    if (other.WantedSeconds() > 0) {
        add("wanted", "Полиция • Игрок в розыске",
            fmt::format("Розыск: {} с", other.WantedSeconds()),
            "Полицейский может задержать разыскиваемого игрока. Подойдите и нажмите H. Похищенные "
            "деньги изымаются.");
    }
    if (const auto& health = other.Require<NetworkHealth>();
        health.CurrentHealth() < health.MaximumHealth()) {
        add("patient", "Врач • Раненый игрок", "Нужна помощь",
            "Врач восстанавливает здоровье игрока за 5 секунд. Подойдите и нажмите H. Оплата за "
            "помощь игрокам не начисляется.");
    }
}

// With materials on board the economy names the delivery step; otherwise the portions are counted,
// so a cargo of 12 reads as 12 portions to deliver.
std::string AwaitedBatch(const BusinessLedger& shop)
{
    return BusinessEconomy::CarriesMaterials(shop)
               ? BusinessEconomy::DeliveryStep(shop)
               : fmt::format("Доставить партию: {} порций", shop.cargo);
}

void AddPlaces(Entries& entries, const BusinessLedger& shop)
{
    const auto name = [](const CityDestination& place) { return std::string_view(place.Name()); };
    for (const Ref<CityDestination>& place : AllOrderedBy<CityDestination>(name)) {
        // The object has to be named exactly CoffeePoint for a waiting batch to show. Other
        // places, and this one without cargo, carry the same general status.
        const bool awaitsBatch = shop.cargo > 0 && place->Name() == "CoffeePoint";
        entries.push_back({place->Name(), place->title, place->description,
                           awaitsBatch ? AwaitedBatch(shop) : "Место в городе", place->Object()});
    }
}

} // namespace

void PlaceJournalMarkers(const NetworkPlayer& player, JournalMarkers markers)
{
    const NetworkCityRole& role = player.Require<NetworkCityRole>();
    // Without an order the army marker stands at the recruiting place. The prison marker likewise
    // has two places, the cell for a detained player and the release point otherwise.
    markers.army.SetPosition(role.ArmyOrder() > 0 ? role.ArmyTarget() : CivicLocations::Recruit);
    markers.prison.SetPosition(role.Detained() ? CivicLocations::Cell : CivicLocations::Release);
    // Without an active contract its marker stays where it last was.
    if (const NetworkBusiness& business = player.Require<NetworkBusiness>();
        business.ContractActive())
        markers.contract.SetPosition(business.WorkDestination());
}

// Each goal is tested only while its task runs, so a leftover destination from a finished one does
// not match. The distance must be under a metre: 0.8 m counts, exactly 1 m does not.
bool TaskLeadsTo(const NetworkPlayer& player, Vec3 place)
{
    const NetworkBusiness& business = player.Require<NetworkBusiness>();
    const NetworkCityRole& role = player.Require<NetworkCityRole>();
    const NetworkTaxiJob& taxi = player.Require<NetworkTaxiJob>();
    const Ref<CourierPoint> delivery = player.Require<NetworkCourierJob>().Goal();
    const NetworkCityLiving& living = player.Require<NetworkCityLiving>();
    const CityEventRun& event = player.Require<NetworkProgression>().EventRun();

    const auto at = [place](Vec3 goal) { return Distance(goal, place) < SamePlaceMetres; };
    // Zoo stages count from one, so stage 1 reads care entry 0, and the test for a positive stage
    // has to come before the lookup. In the same way event.step serves as an index only after
    // RaceTarget has accepted the event.
    return (business.ContractActive() && at(business.WorkDestination())) ||
           (business.State().cargo > 0 && at(NetworkBusiness::Shop)) ||
           (role.ArmyOrder() > 0 && at(role.ArmyTarget())) ||
           (taxi.Active() && at(taxi.Destination())) || (delivery && at(delivery->Position())) ||
           (living.ZooStage() > 0 && at(living.catalog->care.at(living.ZooStage() - 1).point)) ||
           (CityEventPresentation::RaceTarget(event) &&
            at(NetworkProgression::EventRaceRoute[event.step]));
}

std::vector<JournalEntry> GatherJournalEntries(const NetworkPlayer& player, JournalMarkers markers)
{
    const NetworkBusiness& business = player.Require<NetworkBusiness>();
    const NetworkCityRole& role = player.Require<NetworkCityRole>();

    Entries entries;
    AddContract(entries, business, markers.contract);
    AddArmy(entries, role, markers.army);
    AddOwnCase(entries, role, markers.prison);
    AddCourier(entries, player.Require<NetworkCourierJob>());
    AddTaxi(entries, player.Require<NetworkTaxiJob>());
    AddVendors(entries, player.Require<NetworkCombat>());
    AddIncidents(entries, role);
    AddServiceCalls(entries);
    for (const NetworkCityRole& other : Objects::Each<NetworkCityRole>()) {
        // The player's own role is recognised by its address and skipped, since AddOwnCase has
        // dealt with their charges.
        if (&other != &role && other.IsSpawned())
            AddOtherPlayer(entries, other, role.Role());
    }
    AddPlaces(entries, business.State());
    return entries;
}

} // namespace Zolvan
