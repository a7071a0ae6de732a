/*
 * Shows the active work contract, or, without one, the payouts that wait on the board. The arrow
 * is turned on each update, while the texts are rebuilt every 0.25 s. Positions and distances
 * prefer the navigation route and fall back to the straight line to the work's destination. A tap
 * starts tracking while the contract is underway and opens the work panel otherwise. The last line
 * may wrap, so the card is resized after the texts are set.
 */
#include "hud/cards/WorkCompass.h"

#include "engine/render/Camera.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/economy/Driving.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/work/WorkRoutes.h"
#include "game/session/player/NetworkPlayer.h"
#include "hud/cards/ContractDirectionGraphic.h"
#include "hud/cards/WorkRouter.h"
#include "hud/map/WorkNavigation.h"
#include "hud/panels/Coins.h"

namespace Zolvan {
namespace {

constexpr double RefreshSeconds = 0.25;
constexpr Vec2 LineSize{408, 34};
// A driver may be farther from the mark than a walker: at 5, a car has arrived and a person on
// foot has not.
constexpr float ArrivalByCar = 6.5f;
constexpr float ArrivalOnFoot = 3.3f;

// A credit may hold coins, stock or both, and counts until it is claimed.
bool IsPayout(const WorkCredit& credit)
{
    return !credit.claimed && (credit.amount > 0 || credit.stock > 0);
}

} // namespace

WorkCompass::WorkCompass(CompactCityHud& hud)
    : CompassCard(hud, "ContractCompass", [this] { Tap(); }), business(Own<NetworkBusiness>())
{
    // These offsets start from the card's centre. The loop below takes half the height off, so a
    // title at 55 ends at 55 - Size.y / 2 from the top.
    title = AddLine("ContractTitle", {-42, 55}, LineSize, 23, UiTheme::Gold);
    step = AddLine("ContractStep", {-42, 19}, LineSize, 21, Color::White);
    details = AddLine("ContractDetails", {-42, -17}, LineSize, 19, {0.72f, 0.85f, 0.88f});
    action = AddLine("ContractAction", {-42, -54}, LineSize, 18, Hint);
    AddArrow("ContractDirection", {214, 8}, 45);

    // The card grows downwards with its last line, and the rest keeps to its top.
    for (UiRect* part : {&title->Frame(), &step->Frame(), &details->Frame(), &arrow->Frame()})
        part->Place(part->position - Vec2{0, Size.y / 2}, part->size, Anchor::Top);
}

// An expired contract can still be the active one, so its presence alone is not enough.
bool WorkCompass::Underway() const
{
    const WorkContract* contract = business->ActiveWork();
    return contract && business->WorkReady() &&
           Own<NetworkHealth>()->RecoveryNow() < contract->expires;
}

void WorkCompass::Tap()
{
    if (!hud.AcceptsCommands() || !PlayerAlive())
        return;
    // With an expired contract or only payouts there is nothing to track, so the tap leads to the
    // board.
    if (Underway())
        hud.Call<WorkRouter>(&WorkRouter::TrackWork);
    else
        hud.OpenWork();
}

void WorkCompass::Update(bool free)
{
    const WorkContract* contract = business->ActiveWork();
    const bool shown = free &&
                       (contract || std::ranges::any_of(business->Board().credits, IsPayout)) &&
                       InWorld() && PlayerAlive() && !hud.EventCompassVisible();
    UiKit::SetActive(card, shown);
    if (!shown)
        return;

    const auto& camera = Player().localCamera;
    // The arrow needs a camera to turn against, and it goes once the contract expires although the
    // card stays.
    UiKit::SetActive(arrow, Underway() && camera);
    if (arrow->Object().ActiveSelf()) {
        const auto& route = hud.workNavigation;
        // The route's own direction target may differ from the destination, so the arrow follows
        // the path where there is one.
        const Vec3 target =
            route->HasRoute() ? route->DirectionTarget() : business->WorkDestination();
        arrow->PointAlong(target - Player().Position(), camera->Object());
    }

    // Only texts, the button state and the size wait for the refresh; visibility and the arrow
    // above do not.
    if (!RefreshDue(RefreshSeconds))
        return;
    card->interactable = !business->WorkBusy();
    if (contract)
        ShowContract(*contract);
    else
        ShowPayouts();
    // Comes after the texts, because the height is taken from the wrapped action line.
    FitActionLine();
}

void WorkCompass::ShowContract(const WorkContract& contract)
{
    const auto& route = hud.workNavigation;
    // The straight distance is flat here, while the arrival test in ActionLine also counts height.
    const std::string way =
        route->HasRoute()
            ? fmt::format("{} м по дорожкам", Math::CeilToInt(route->Metres()))
            : fmt::format("{} м по прямой", Math::CeilToInt(FlatDistance(
                                                Player().Position(), business->WorkDestination())));
    title->text = WorkRoutes::Name(&contract);
    // Accepted means the first leg; any other state of the contract is shown as the second.
    step->text = (contract.IsAccepted() ? "1/2 · " : "2/2 · ") + WorkRoutes::Step(&contract);
    details->text = fmt::format(
        "{} монет · {} · {}", Coins(contract.reward), way,
        RecoveryState::Remaining(contract.expires, Own<NetworkHealth>()->RecoveryNow()));
    action->text = ActionLine(contract);
}

// Gives the first obstacle that applies: connection, expiry, distance, a pending request, the
// vehicle, then availability. Only when none is left can a notice from the business be shown.
std::string WorkCompass::ActionLine(const WorkContract& contract) const
{
    // Cargo is delivered at the wheel; other kinds of work have to be finished on foot.
    const bool byCar = WorkRoutes::Kind(contract.job) == WorkRoutes::Cargo;
    if (!business->WorkReady())
        return "Нет связи с биржей · данные могут устареть";
    if (!Underway())
        return "Срок истёк · проверить на бирже";
    if (Distance(Player().Position(), business->WorkDestination()) >=
        (byCar ? ArrivalByCar : ArrivalOnFoot))
        return hud.workNavigation->HasRoute() ? "Иди по линии · карта по нажатию"
                                              : "Карта · направление по прямой";
    if (business->WorkBusy())
        return "Ожидаем подтверждение…";
    if (byCar && !StandsAtTheWheel())
        return "Останови автомобиль у метки";
    if (!byCar && Player().InTransport())
        return "Выйди из транспорта у метки";
    if (!business->WorkAvailable(contract.job))
        return std::string(WorkRoutes::Refusal(contract.job));
    const std::string notice = business->WorkNotice();
    // A notice may be about something else, so it is used only if it opens with the current step
    // and a colon, or says that the route was not travelled after the pickup.
    const bool concernsGoal = notice.starts_with(WorkRoutes::Step(&contract) + ":") ||
                              (contract.IsPicked() && notice == WorkRoutes::RouteNotTravelled);
    return concernsGoal ? notice : "Останься у метки · жди подтверждения";
}

bool WorkCompass::StandsAtTheWheel() const
{
    const Ref<VehicleSeat> seat = DrivenCarSeat(Player());
    // The absolute value makes reversing count as movement. Without a driven car the answer is
    // false.
    return seat && std::abs(seat->Vehicle()->Motion().Speed) < NetworkBusiness::LoadingSpeedKph;
}

void WorkCompass::FitActionLine()
{
    // Both sizes start from the fixed ones, so repeated calls do not add up. A preferred height of
    // 80 gives 46 extra to the card and the line; text that fits in 34 gives none.
    const float extra = std::max(0.0f, action->PreferredHeight() - LineSize.y);
    card->Frame().size.y = Size.y + extra;
    action->Frame().size.y = LineSize.y + extra;
}

void WorkCompass::ShowPayouts()
{
    int64_t amount = 0;
    int portions = 0;
    // Coins and stock are summed over the unclaimed credits, with the same test that made the card
    // appear.
    for (const WorkCredit& credit : business->Board().credits) {
        if (!IsPayout(credit))
            continue;
        amount += credit.amount;
        portions += credit.stock;
    }
    title->text = "ВЫПЛАТЫ И ПОСТАВКИ";
    step->text =
        business->WorkReady() ? "Готово к получению на бирже" : "Проверяем состояние биржи…";
    // Portions are left out when there are none, while the coins are shown even at zero.
    details->text =
        Coins(amount) + " монет" + (portions > 0 ? fmt::format(" · {} порций", portions) : "");
    action->text = "Открыть биржу · получение вручную";
}

} // namespace Zolvan
