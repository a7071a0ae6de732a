#pragma once

#include "backend/Fields.h"
#include "backend/WorkOrder.h"

#include <string>
#include <vector>

namespace Zolvan::Backend {

class Transaction;

/// The work exchange as one character meets it during one call.
///
/// It never moves money. It issues credits, which the game claims inside a save; place, distance,
/// role and vehicle are the game's checks too.
class WorkExchange {
public:
    /// Ends every order whose time is up. Refuses an actor that does not exist.
    WorkExchange(Transaction& transaction, std::string actor, int64_t now);

    Document Board();

    /// `action` is "npc", "accept", "pickup", "complete" or "cancel".
    void Act(const std::string& action, const std::string& order, int64_t job);

    /// These two come inside the save that holds the matching change of the wallet.
    void Post(const std::string& order, int64_t job, int64_t reward);
    void Claim(const std::vector<std::string>& credits, int64_t amount, int64_t stock);

private:
    void TakeCityContract(const std::string& id, int64_t job);
    void Accept(WorkOrder order);
    void PickUp(WorkOrder order);
    void Complete(WorkOrder order);
    void Cancel(WorkOrder order);

    /// Ends an order that nobody delivered and gives its employer the reserve back.
    void Abandon(WorkOrder order, const char* status);
    void Finish(WorkOrder& order, const char* status);
    void Credit(const WorkOrder& order, const std::string& character, const char* kind,
                int64_t amount, int64_t stock);

    void Store(const WorkOrder& order);
    void RequireNewId(const std::string& id);
    WorkOrder LiveOrder(const std::string& id);
    /// Has an empty id when the actor has no contract.
    WorkOrder ActiveContract();
    std::vector<WorkOrder> OwnOrders();
    Document UnclaimedCredits();

    Transaction& transaction;
    std::string actor;
    int64_t now;
    int64_t npcAvailableAt = 0;
};

} // namespace Zolvan::Backend
