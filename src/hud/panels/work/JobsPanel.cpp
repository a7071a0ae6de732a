/*
 * Lists the jobs a player can take and runs the buttons of the taxi job; the courier and city
 * services entries close the panel and hand over to the journal or the role HUD. The order itself
 * lives in NetworkTaxiJob: the panel sends requests to it, and Refresh reads the state back.
 * FollowTaxiOrder runs on that job's GoalChanged event, so the journal's tracking follows the
 * order without a press here.
 */
#include "hud/panels/work/JobsPanel.h"

#include "engine/scene/Objects.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/economy/courier/CourierPoint.h"
#include "game/economy/courier/CourierRoute.h"
#include "game/economy/courier/NetworkCourierJob.h"
#include "game/economy/taxi/NetworkTaxiJob.h"
#include "game/economy/taxi/TaxiRoutes.h"
#include "game/economy/taxi/TaxiService.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Money.h"
#include "hud/journal/QuestJournal.h"
#include "hud/markers/TaxiStopMarker.h"
#include "hud/views/CityRoleHud.h"

namespace Zolvan {
namespace {

// With no taxi free, a press at second 100 keeps the message up until 104.
constexpr double NoTaxiMessageSeconds = 4;

// Scans the taxis once, skipping those with a driver. The first free one is taken without a
// comparison; after that the strict < keeps the earlier of two equally near. With none free the
// result is empty.
Ref<TaxiService> NearestFreeTaxi(Vec3 point)
{
    Ref<TaxiService> nearest;
    for (TaxiService& taxi : Objects::Each<TaxiService>())
        if (!taxi.Require<VehicleSeat>().Driver() &&
            (!nearest || Distance(taxi.Position(), point) < Distance(nearest->Position(), point)))
            nearest = taxi;
    return nearest;
}

} // namespace

JobsPanel::JobsPanel(CompactCityHud& hud) : HudPanel(hud)
{
    AddMenuShortcut("Вакансии", [this] { Open(); });
    SceneObject& card = BuildWindow("Vacancies", {980, 780});
    UiKit::Title(card, "Работа в Zolvan", {0, 332}, {890, 50}, 30);
    UiKit::Label(card, "ТАКСИ · поездки по южному району", {0, 270}, {890, 42}, 24).color =
        UiTheme::Gold;
    UiKit::Inset(card, "Taxi", {0, 158}, {910, 172});
    text = UiKit::LeftLabel(card, {}, {0, 158}, {870, 172}, 22);

    order = UiKit::Button(card, "Принять заказ", {-225, 26}, {420, 60},
                          [this] { Own<NetworkTaxiJob>()->RequestOrder(); });
    track = UiKit::Button(card, "Найти такси", {225, 26}, {420, 60}, [this] { TrackTaxi(); });
    cancel = UiKit::Button(card, "Отменить заказ", {0, -53}, {870, 54},
                           [this] { Own<NetworkTaxiJob>()->RequestCancel(); });
    UiKit::Button(card,
                  fmt::format("Курьер · посылка в Кул-Шариф · от {} ₽",
                              Money::Spelled(NetworkCourierJob::Reward)),
                  {0, -140}, {870, 62}, [this] { ShowCourierJob(); });
    UiKit::Button(card, "Городские службы · полиция, МЧС, врач", {0, -212}, {870, 62},
                  [this] { ShowServices(); });
    UiKit::Button(card, "Биржа · подработки и найм игроков", {0, -280}, {870, 54},
                  [&hud] { hud.OpenWork(); });
    UiKit::Button(card, "Закрыть", {0, -346}, {400, 56}, [this] { Close(); });
    CreateWorldObject("TaxiStop").Add<TaxiStopMarker>().Initialize(Player());
    Own<NetworkTaxiJob>()->GoalChanged.Subscribe(*this, &JobsPanel::FollowTaxiOrder);
}

// An active order's text comes before the no-taxi message, so a message still running cannot cover
// a new order.
void JobsPanel::Refresh()
{
    const NetworkTaxiJob& taxi = *Own<NetworkTaxiJob>();
    if (taxi.Active())
        text->text = fmt::format("{}\nОплата за поездку: {} ₽\n{}\nОстановка у метки: 2 секунды, "
                                 "скорость ниже 1,5 км/ч.",
                                 taxi.Goal(), Money::Rubles(taxi.Fare()), taxi.Notice());
    else if (Clock::Unscaled() < noTaxiUntil)
        text->text = "Свободных такси сейчас нет. Попробуйте позже.";
    else
        text->text =
            fmt::format("{}\nЖёлтые и белые такси стоят южнее Кремля.\n"
                        "Житель без розыска · один заказ · 10 минут на поездку.\n"
                        "Оплата: {} ₽ + {} ₽/м расстояния между остановками.",
                        taxi.Notice(), TaxiRoutes::BoardingRubles, TaxiRoutes::RublesPerMetre);

    const auto& seat = Player().VehicleSeat();
    const bool ready = taxi.requests.Ready();
    // Ordering needs a seat whose object also carries TaxiService; the seat is tested first, as
    // the player may have none.
    order->interactable = ready && !taxi.Active() && seat && seat->Get<TaxiService>();
    cancel->interactable = ready && taxi.Active();
    track->SetCaption(taxi.Active() ? "Показать цель" : "Найти такси");
}

// Stays in step with the caption Refresh sets: the order's target while one is active, otherwise a
// free taxi.
void JobsPanel::TrackTaxi()
{
    const NetworkTaxiJob& job = *Own<NetworkTaxiJob>();
    if (job.Active())
        ShowOnMap(*job.Target(), job.Goal());
    else if (const auto taxi = NearestFreeTaxi(Player().Position()))
        ShowOnMap(taxi->Object(), "Свободное такси");
    else
        noTaxiUntil = Clock::Unscaled() + NoTaxiMessageSeconds;
}

// Without a journal neither branch runs; with no active order, tracking of the job's target is
// stopped.
void JobsPanel::FollowTaxiOrder()
{
    const NetworkTaxiJob& job = *Own<NetworkTaxiJob>();
    if (const auto journal = hud.Journal(); journal && job.Active())
        journal->TrackTarget(job.Target(), job.Goal());
    else if (journal)
        journal->StopTracking(job.Target());
}

void JobsPanel::ShowCourierJob()
{
    hud.Close();
    const auto job = Own<NetworkCourierJob>();
    // The route and its terminal are tested before use, as either may be missing. The lambda keeps
    // the job's state from the moment of the click and returns true until that state changes.
    if (job->Route() && job->Route()->terminal)
        hud.Journal()->TrackTarget(job->Route()->terminal->Object(), "Доставка в Кул-Шариф",
                                   [job, state = job->State()] { return job->State() == state; });
    // Runs with or without a route, so the press reaches the journal even when there is nothing to
    // track.
    hud.Journal()->Toggle();
}

void JobsPanel::ShowServices()
{
    hud.Close();
    // Clicks the role HUD's own menu button, so what happens next is left to that button's
    // handler.
    OwnChild<CityRoleHud>()->menuButton->Click();
}

} // namespace Zolvan
