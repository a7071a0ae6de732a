/*
 * Holds a robbery's takings until the robber is 60 metres from where they were taken, then credits
 * the wallet. `Take` starts the escape, and `Resolve` has to be called again and again afterwards,
 * since it finds out whether the robber got away or lost the loot. The loot amount doubles as the
 * state: zero means no escape is running.
 */
#include "game/conflict/roles/BankLoot.h"

#include "game/conflict/Countdown.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/justice/CriminalCase.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/session/player/Engagements.h"
#include "game/session/player/NetworkWallet.h"
#include "game/shared/Money.h"

namespace Zolvan {
namespace {

constexpr float EscapeMetres = 60;
constexpr int EscapeSeconds = 90;

} // namespace

BankLoot::BankLoot(NetworkCityRole& robber)
    : robber(robber), robberyLoot(robber), robberyOrigin(robber),
      escapeSeconds(robber, {.interval = 0.5f})
{
}

float BankLoot::MetresLeft() const
{
    return std::max(0.0f, EscapeMetres - FlatDistance(robberyOrigin.Value(), robber.Position()));
}

void BankLoot::Take(int64_t kopeks, Vec3 origin)
{
    robberyOrigin.Set(origin);
    robberyLoot.Set(kopeks);
    escapeSeconds.Set(EscapeSeconds);
    escapeUntil = Clock::Unscaled() + EscapeSeconds;
    robber.Tell("Добыча в сумке! Покиньте район банка: 60 м за 90 секунд");
}

void BankLoot::Resolve()
{
    const int64_t kopeks = Kopeks();
    if (kopeks <= 0)
        return;

    // Refreshed first, because the loss check below reads the countdown back through
    // `SecondsLeft`. Loss is tested before distance, so reaching 60 metres inside the peace zone
    // still loses the loot.
    escapeSeconds.Set(SecondsUntil(escapeUntil));
    if (SecondsLeft() == 0 || KremlinPeaceZone::Contains(robber.Position()) ||
        Engaged(robber.Object(), {Engagement::Unconscious, Engagement::Detained})) {
        Drop();
        return robber.Tell("Добыча потеряна. Ограбление не оплачено");
    }
    if (MetresLeft() > 0.01f)
        return;

    // Zeroes the amount, which is why `kopeks` was read earlier. A refused credit therefore loses
    // the loot and is not tried again on the next tick.
    Drop();
    if (!robber.Require<NetworkWallet>().CreditOnServer(kopeks))
        return robber.Tell("Добыча потеряна: достигнут лимит баланса");
    robber.justice->AddStolen(kopeks);
    robber.SaveJusticeTimers();
    robber.Tell(
        fmt::format("Вы скрылись с добычей: +{} руб. Розыск продолжается", Money::Rubles(kopeks)));
}

void BankLoot::Drop()
{
    robberyLoot.Set(0);
    escapeSeconds.Set(0);
    escapeUntil = 0;
}

} // namespace Zolvan
