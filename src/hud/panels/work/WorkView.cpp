/*
 * Gives the exchange's views a window on a common canvas and short ways to the business, the
 * timers and the role. Derived views send their actions through Request and use ExchangeFree to
 * decide which buttons may be pressed.
 */
#include "hud/panels/work/WorkView.h"

#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/business/NetworkBusiness.h"

namespace Zolvan {
namespace {

constexpr const char* OverlayName = "WorkOverlay";
constexpr int OverlayOrder = 170;

SceneObject& OverlayOf(SceneObject& hud)
{
    // Reuses the canvas made by the first view, so that later views land on the same one.
    if (const auto existing = hud.Find(OverlayName))
        return *existing;
    return UiKit::Canvas(UiKit::Cover(hud, OverlayName), OverlayOrder).Object();
}

} // namespace

WorkView::WorkView(CompactCityHud& hud, std::string name, Vec2 size) : HudPanel(hud)
{
    BuildWindow(std::move(name), size).SetParent(OverlayOf(hud.Object()));
}

NetworkBusiness& WorkView::Business() const
{
    return *Own<NetworkBusiness>();
}

void WorkView::Request(const std::string& action, const std::string& id, int job, int64_t amount)
{
    Business().RequestWork(action, id, job, amount);
    // Refresh is virtual, so the derived view redraws itself right after the request.
    Refresh();
}

bool WorkView::ExchangeFree() const
{
    return Business().WorkReady() && !Business().WorkBusy() && Business().workRequests.Ready();
}

std::string WorkView::WaitForNextContract() const
{
    const int64_t availableAt = Business().Board().npcAvailableAt;
    // Both times are on the clock of RecoveryNow(), so the wait ends when that clock reaches
    // availableAt.
    return Own<NetworkHealth>()->RecoveryNow() < availableAt ? TimeLeft(availableAt) : "";
}

std::string WorkView::TimeLeft(int64_t until) const
{
    return RecoveryState::Remaining(until, Own<NetworkHealth>()->RecoveryNow());
}

bool WorkView::IsBandit() const
{
    return Own<NetworkCityRole>()->Role() == CityRole::Bandit;
}

} // namespace Zolvan
