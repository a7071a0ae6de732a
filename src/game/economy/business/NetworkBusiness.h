#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/economy/business/BusinessAction.h"
#include "game/economy/business/BusinessEconomy.h"
#include "game/economy/work/WorkBoard.h"
#include "game/economy/work/WorkMutation.h"
#include "game/shared/RequestPace.h"

#include <memory>
#include <optional>
#include <string>

namespace Zolvan {

class WorkAgent;

/// A player's coffee point and their place at the work exchange. Only the owner sees either.
class NetworkBusiness final : public NetworkComponent {
public:
    static constexpr Vec3 Shop = BusinessEconomy::Shop;
    static constexpr Vec3 Warehouse = BusinessEconomy::Warehouse;
    /// Cargo is loaded and unloaded below this speed.
    static constexpr float LoadingSpeedKph = 1.5f;

    /// On the server, when the ledger or the pending work mutation has changed.
    Event<> Changed;

    /// To the coffee point, and to the work exchange.
    RequestPace requests{0.6};
    RequestPace workRequests{0.6};

    NetworkBusiness();
    ~NetworkBusiness() override;

    // The coffee point

    const BusinessLedger& State() const { return ledger.Value(); }
    std::string Notice() const;
    bool AtShop() const;
    bool AtWarehouse() const;
    /// A batch is being carried or a work contract runs: no other job may start.
    bool HasCargo() const { return State().cargo > 0 || ContractActive(); }

    void Request(BusinessAction action);

    // The work exchange

    const WorkBoard& Board() const { return board; }
    /// Null without a contract. The pointer is good until the board next changes.
    const WorkContract* ActiveWork() const { return ContractActive() ? &board.active : nullptr; }
    bool ContractActive() const { return !board.active.id.empty(); }
    /// On the server: the exchange has yet to say whether the player gets a contract.
    bool TakingContract() const;
    /// The board is loaded and its last poll succeeded.
    bool WorkReady() const { return workFresh.Value() && !boardJson->empty(); }
    /// An action or a save is in flight, and requests are dropped meanwhile.
    bool WorkBusy() const { return workBusy.Value(); }
    std::string WorkNotice() const;
    const std::string& WorkIdentity() const;
    /// Where the contract leads next; the player's own position without one.
    Vec3 WorkDestination() const;

    /// Whether the player is free to work on that city contract.
    bool WorkAvailable(int job) const;
    /// Whether the player is at the point in the way that the job asks for.
    bool WorkAt(Vec3 point, int job) const;
    /// Server only: metres travelled since the pickup.
    float WorkDistance() const;

    /// "refresh", "claim", "post" (job, amount), "npc" (job), "accept" or "cancel" (id).
    void RequestWork(const std::string& action, const std::string& id = {}, int job = 0,
                     int64_t amount = 0);

    // Persistence

    void InitializePersistent(const BusinessLedger& saved) { initial = saved; }
    void InitializeWork(const std::string& characterId);
    /// Must ride the character's next save.
    const std::optional<WorkMutation>& PendingWork() const { return pendingWork; }
    void WorkSaved(const WorkMutation& mutation);

private:
    friend class WorkAgent;
    friend struct TestAccess;

    void OnServerStarted() override;
    void OnFrame() override;

    void HandleAction(BusinessAction action);
    void HandleWork(const std::string& action, const std::string& id, int32_t job, int64_t amount);
    bool Available() const;
    void Settle();
    void Commit(const BusinessLedger& next);
    void ParseBoard();

    Replicated<std::string> boardJson{*this, &NetworkBusiness::ParseBoard, Readers::Owner};
    Replicated<std::string> workNotice{*this, Readers::Owner};
    Replicated<bool> workFresh{*this, Readers::Owner};
    Replicated<bool> workBusy{*this, Readers::Owner};
    Replicated<BusinessLedger> ledger{*this, Readers::Owner};
    Replicated<std::string> notice{*this, Readers::Owner};

    ServerCall<std::string, std::string, int32_t, int64_t> WorkRpc{*this,
                                                                   &NetworkBusiness::HandleWork};
    ServerCall<BusinessAction> ActionRpc{*this, &NetworkBusiness::HandleAction};

    BusinessLedger initial;
    WorkBoard board;
    std::optional<WorkMutation> pendingWork;
    std::unique_ptr<WorkAgent> agent; ///< On the server, for a character of the account service.
    Cooldown settlement;
};

} // namespace Zolvan
