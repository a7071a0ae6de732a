/*
 * Pays the player's personal goals into the wallet and remembers the paid ones as bits of one
 * replicated integer. A claim from the owner passes the request pace in HandleClaim and is decided
 * by TryClaim, which asks NetworkProgression whether the goal is ready. Facts gathers the numbers
 * that PersonalProgress measures goals by.
 */
#include "game/session/progression/PersonalPath.h"

#include "game/economy/living/NetworkCityLiving.h"
#include "game/session/player/NetworkWallet.h"
#include "game/session/progression/NetworkProgression.h"

namespace Zolvan {

PersonalProgressFacts PersonalPath::Facts() const
{
    const PlayerSkills& skills = Require<NetworkProgression>().Skills();
    const Ref<NetworkCityLiving> living = Get<NetworkCityLiving>();
    return {.endurance = skills.endurance,
            .strength = skills.strength,
            .communication = skills.communication,
            .reputation = skills.reputation,
            .boxing = skills.boxing,
            .shooting = skills.shooting,
            .jobs = living ? living->State().jobs : 0};
}

std::string_view PersonalPath::Notice() const
{
    if (notice->empty())
        return "Награды выдаются один раз. Прогресс сохраняется между сессиями.";
    return notice.Value();
}

bool PersonalPath::TryClaim(int id)
{
    if (!IsServer())
        return false;

    NetworkProgression& progression = Require<NetworkProgression>();
    if (!progression.PersonalReady(id)) {
        notice.Set("Цель ещё не выполнена или награда уже получена.");
        return false;
    }
    const int rubles = PersonalProgress::RewardRubles(id);
    // Money comes before the claim bit: when the wallet refuses the credit, the mask is untouched
    // and the goal can be claimed again.
    if (!Require<NetworkWallet>().CreditOnServer(rubles * Money::KopeksPerRuble)) {
        notice.Set("Достигнут лимит кошелька. Награда останется доступной.");
        return false;
    }

    // Goal 3 sets bit 3, the value 8. The mask is set before Changed is raised, so listeners
    // already read the new claims.
    claims.Set(Claims() | 1 << id);
    progression.Changed.Raise();
    notice.Set(fmt::format("{}: +{} ₽.", PersonalProgress::Title(id), rubles));
    return true;
}

void PersonalPath::HandleClaim(int id)
{
    if (!requests.TryTake())
        return;
    TryClaim(id);
    // Refused claims count too; only requests dropped by the pace do not.
    ++decidedClaims;
}

} // namespace Zolvan
