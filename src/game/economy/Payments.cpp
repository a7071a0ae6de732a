/*
 * Settles money before service rewards, so a refusal by the wallet returns before any progress is
 * granted.
 */
#include "game/economy/Payments.h"

#include "engine/scene/SceneObject.h"
#include "game/session/player/NetworkWallet.h"
#include "game/session/progression/NetworkProgression.h"

namespace Zolvan {

bool SettleWithPlayer(const SceneObject& player, int64_t kopeks, int finishedJobs)
{
    NetworkWallet& wallet = player.Require<NetworkWallet>();
    // Zero kopeks pass by the wallet entirely, and the finished jobs are still rewarded if the
    // player has progression.
    if (kopeks > 0 && !wallet.CreditOnServer(kopeks))
        return false;
    if (kopeks < 0 && !wallet.SpendOnServer(-kopeks))
        return false;

    if (const Ref<NetworkProgression> progression = player.Get<NetworkProgression>()) {
        for (int job = 0; job < finishedJobs; ++job)
            progression->RewardServiceOnServer();
    }
    return true;
}

} // namespace Zolvan
