/*
 * Turns the state of the wallet, the courier job and the player's health into texts, and keeps a
 * marker on the current target. Events and a half-second timer both lead to Refresh, which fills
 * the panel and lets ChooseGoal set the goal text and the target together. OnLate then decides in
 * each frame whether the marker shows, and PlaceMarker projects the target onto the screen.
 * Notices take a separate path, through ShowNotice and a deadline that OnFrame checks. The public
 * references must be set before OnCreated runs.
 */
#include "hud/views/CourierHud.h"

#include "engine/core/Text.h"
#include "engine/os/Window.h"
#include "engine/render/Camera.h"
#include "engine/scene/Objects.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/UiText.h"
#include "game/characters/appearance/ClothingStand.h"
#include "game/characters/appearance/NetworkWardrobe.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/economy/courier/CourierPoint.h"
#include "game/economy/courier/CourierRoute.h"
#include "game/economy/courier/NetworkCourierJob.h"
#include "game/session/player/NetworkWallet.h"
#include "game/shared/Money.h"
#include "hud/journal/QuestJournal.h"
#include "hud/views/InventoryView.h"

#include <fmt/format.h>

#include <iterator>

namespace Zolvan {
namespace {

// The goal also depends on where the player stands, which none of the subscribed events is tied
// to, so a timer refreshes it as well.
constexpr double RefreshSeconds = 0.5;
constexpr double CourierNoticeSeconds = 4;
constexpr double WardrobeNoticeSeconds = 5;
constexpr float MarkerHeight = 2.1f;

/// Pixels that the marker keeps from the edges of the safe area.
constexpr Vec2 LowerMargins{100, 120};
constexpr Vec2 UpperMargins{100, 100};

std::string_view NoticeText(CourierNotice notice)
{
    switch (notice) {
    case CourierNotice::Started:
        return "Работа курьера начата";
    case CourierNotice::NoSpace:
        return "Освободите место в рюкзаке";
    case CourierNotice::Issued:
        return "Посылка получена";
    case CourierNotice::Completed:
        return "Заказ завершён, оплата получена";
    case CourierNotice::Cancelled:
        return "Работа отменена";
    case CourierNotice::BalanceLimit:
        return "Достигнут предел баланса";
    default:
        return "Действие недоступно";
    }
}

// The fraction appears only when there is one: 5 kopeks beyond whole rubles add ",05", and a whole
// sum adds nothing.
std::string BalanceLine(int64_t kopeks)
{
    const int64_t rest = kopeks % Money::KopeksPerRuble;
    return fmt::format("Баланс: {}{} ₽", Text::Grouped(Money::Rubles(kopeks)),
                       rest == 0 ? "" : fmt::format(",{:02}", rest));
}

} // namespace

const std::string& CourierHud::BalanceText() const
{
    return balance->text;
}

const std::string& CourierHud::GoalText() const
{
    return goal->text;
}

bool CourierHud::MarkerVisible() const
{
    return marker->Object().ActiveSelf();
}

void CourierHud::OnCreated()
{
    cancel->Clicked.Subscribe(*this, [this] { job->RequestCancel(); });
    wardrobe = job->Get<NetworkWardrobe>();
    // Looked up only here, so the journal has to exist under the player by now. Without one,
    // OnLate lets the marker show regardless of any tracked quest.
    journal = job->Object().GetInChildren<QuestJournal>(Inactive::Include);
    markerLabel = marker->Object().GetInChildren<UiText>(Inactive::Include);

    // These subscriptions are not dropped in OnDisabled, so the check keeps a disabled HUD from
    // refreshing. The open parameter list lets one handler serve events with different arguments.
    const auto refreshIfShown = [this](auto&&...) {
        if (ActiveAndEnabled())
            Refresh();
    };
    wallet->Changed.Subscribe(*this, refreshIfShown);
    job->Changed.Subscribe(*this, refreshIfShown);
    health->Changed.Subscribe(*this, refreshIfShown);
    job->Notified.Subscribe(
        *this, [this](CourierNotice code) { ShowNotice(NoticeText(code), CourierNoticeSeconds); });
    inventoryView->OpenChanged.Subscribe(*this, &CourierHud::OnBackpackToggled);
    if (wardrobe) {
        wardrobe->Changed.Subscribe(*this, refreshIfShown);
        wardrobe->Notified.Subscribe(
            *this, [this](const std::string& text) { ShowNotice(text, WardrobeNoticeSeconds); });
    }
}

void CourierHud::OnEnabled()
{
    notice->text.clear();
    Refresh();
    // Brings the content in line with the backpack's present state instead of waiting for its next
    // toggle.
    OnBackpackToggled(inventoryView->IsOpen());
}

void CourierHud::OnDisabled()
{
    target = nullptr;
    if (marker)
        marker->Object().SetActive(false);
}

void CourierHud::OnFrame()
{
    if (refresh.TryStart(RefreshSeconds))
        Refresh();
    if (Clock::Unscaled() >= noticeUntil)
        notice->text.clear();
}

void CourierHud::OnLate()
{
    const bool journalLeads = journal && (journal->IsOpen() || journal->Tracked());
    // A tracked quest or an open journal takes the marker's place. This is the one spot that can
    // show the marker; the other SetActive calls on it only hide it without waiting for the late
    // step.
    const bool shown = target && !journalLeads && !inventoryView->IsOpen() && localCamera &&
                       localCamera->Enabled();
    marker->Object().SetActive(shown);
    if (shown)
        PlaceMarker();
}

void CourierHud::Refresh()
{
    balance->text = BalanceLine(wallet->BalanceKopeks());
    taskPanel->SetActive(static_cast<bool>(job->Route()));
    cancel->Object().SetActive(job->Active());
    // The button stays visible during a job but cannot be pressed while the player is down.
    cancel->interactable = job->Active() && health->IsAlive();
    ChooseGoal();
    if (!target)
        marker->Object().SetActive(false);
}

// The first match wins: the pickup, then the entrance, the delivery point, a first purchase, and
// last the terminal. The entrance is the target while the player is behind its plane. With an
// entrance at the origin facing +z, a player at z = -3 gives a negative dot product and is led to
// it; at z = 0 or more the delivery point takes over.
void CourierHud::ChooseGoal()
{
    const Ref<CourierRoute>& route = job->Route();
    const Ref<CourierPoint> point = job->Goal();
    const bool handover = route && route->handoverAtTerminal;
    const Ref<SceneObject> entrance = handover ? route->entranceWaypoint : nullptr;

    if (job->State() == CourierState::GoToPickup && point) {
        target = point->Object();
        goal->text = "Получите посылку на складе";
    } else if (point && entrance &&
               Dot(job->Position() - entrance->Position(), entrance->Forward()) < 0) {
        target = entrance;
        goal->text = "Отнесите посылку в Кул-Шариф\nПоднимитесь по лестнице и войдите";
    } else if (point) {
        target = point->Object();
        goal->text = "Доставьте посылку: " + point->displayName;
    } else if (const Ref<SceneObject> shop = FirstPurchase()) {
        target = shop;
        goal->text = fmt::format("Первая покупка: куртка · {} ₽\nПодойдите к магазину одежды",
                                 Money::Spelled(NetworkWardrobe::JacketPrice));
    } else {
        // Without a terminal the target is null and the marker hides, but the text still shows.
        // fmt::runtime is needed because the format is chosen at run time, so a mistake in either
        // string would surface only then.
        target = route && route->terminal ? &route->terminal->Object() : nullptr;
        goal->text = fmt::format(
            fmt::runtime(handover ? "Доставка в Кул-Шариф · {} ₽\nВозьмите посылку у NPC на площади"
                                  : "Работа курьером · {} ₽ за доставку\nПодойдите к диспетчеру"),
            Money::Spelled(NetworkCourierJob::Reward));
    }
}

Ref<SceneObject> CourierHud::FirstPurchase() const
{
    const bool due = job->Route() && !job->Route()->handoverAtTerminal && !job->Active() &&
                     wardrobe && !wardrobe->OwnsJacket() &&
                     wallet->BalanceKopeks() >= NetworkWardrobe::JacketPrice;
    // The scene is searched only when all conditions hold, as this runs on each refresh without a
    // delivery point.
    const Ref<ClothingStand> shop = due ? Objects::FindFirst<ClothingStand>() : nullptr;
    return shop ? &shop->Object() : nullptr;
}

void CourierHud::ShowNotice(std::string_view text, double seconds)
{
    notice->text = text;
    noticeUntil = Clock::Unscaled() + seconds;
}

void CourierHud::OnBackpackToggled(bool open)
{
    content->SetActive(!open);
    if (open)
        marker->Object().SetActive(false);
}

void CourierHud::PlaceMarker()
{
    const Rect safe = Window::SafeArea();
    // A safe area from (0, 0) to (1920, 1080) leaves (100, 120) to (1820, 980). A target seen at
    // (1900, 500) is then drawn at (1820, 500) with the off-screen caption.
    const Rect usable = Rect::Between(safe.Min() + LowerMargins, safe.Max() - UpperMargins);
    const Vec3 seen = localCamera->WorldToScreen(target->Position() + Vec3::Up * MarkerHeight);
    const bool behind = seen.z < 0;
    // A point behind the camera projects mirrored, so x is flipped back: 400 in a window 1920 wide
    // becomes 1520. The height is set to the top edge, and the clamp below brings it inside the
    // margins.
    const Vec2 pixel = behind ? Vec2{Window::Size().x - seen.x, safe.Max().y} : seen.XY();

    const UiRect& parent = UiRect::Of(*marker->Object().Parent());
    marker->position = parent.ToLocal(usable.ClosestPoint(pixel));
    markerLabel->text.clear();
    // The distance runs from the player, not the camera, and is rounded up, so 0.2 m reads as 1.
    fmt::format_to(std::back_inserter(markerLabel->text), "{}\n{} м",
                   !behind && usable.Contains(pixel) ? "▼ ЦЕЛЬ" : "К ЦЕЛИ",
                   Math::CeilToInt(Distance(job->Position(), target->Position())));
}

} // namespace Zolvan
