#pragma once

#include "engine/core/Event.h"
#include "engine/net/NetworkComponent.h"
#include "game/shared/Money.h"

namespace Zolvan {

/// A character's money. Only the server changes it and only its owner sees it.
class NetworkWallet final : public NetworkComponent {
public:
    static constexpr int64_t MaximumBalance = Money::MaximumBalance;

    /// Raised once for each balance that this process comes to see.
    Event<> Changed;

    int64_t BalanceKopeks() const { return balance.Value(); }

    /// Before the player is spawned.
    void InitializePersistentBalance(int64_t kopeks) { initialBalance = kopeks; }

    /// The amount is positive and would not take the balance past the cap.
    bool CanCreditOnServer(int64_t kopeks) const;
    /// Refuses, and changes nothing, unless `CanCreditOnServer`.
    bool CreditOnServer(int64_t kopeks);
    /// Refuses, and changes nothing, unless the amount is positive and is there.
    [[nodiscard]] bool SpendOnServer(int64_t kopeks);

private:
    void OnServerStarted() override;
    void OnClientStarted() override;
    void OnNetworkStopped() override;
    void Publish();

    Replicated<int64_t> balance{*this, &NetworkWallet::Publish, Readers::Owner};
    std::optional<int64_t> published;
    int64_t initialBalance = 0;
};

} // namespace Zolvan
