/*
 * Keeps a server-written balance and announces it through one event. Credits and spends are
 * checked against the money rules before the replicated value is set, and stopping the network
 * forgets what was announced.
 */
#include "game/session/player/NetworkWallet.h"

namespace Zolvan {

bool NetworkWallet::CanCreditOnServer(int64_t kopeks) const
{
    return IsServer() && Money::CanCredit(BalanceKopeks(), kopeks);
}

bool NetworkWallet::CreditOnServer(int64_t kopeks)
{
    if (!CanCreditOnServer(kopeks))
        return false;
    balance.Set(BalanceKopeks() + kopeks);
    return true;
}

bool NetworkWallet::SpendOnServer(int64_t kopeks)
{
    if (!IsServer() || !Money::CanSpend(BalanceKopeks(), kopeks))
        return false;
    balance.Set(BalanceKopeks() - kopeks);
    return true;
}

void NetworkWallet::OnServerStarted()
{
    balance.Set(initialBalance);
    Publish();
}

void NetworkWallet::OnClientStarted()
{
    if (IsOwner())
        Publish();
}

void NetworkWallet::OnNetworkStopped()
{
    published.reset();
}

void NetworkWallet::Publish()
{
    // An empty `published` differs from every balance, so the first call raises the event even at
    // 0; a repeat with the same balance does not.
    if (std::exchange(published, BalanceKopeks()) != BalanceKopeks())
        Changed.Raise();
}

} // namespace Zolvan
