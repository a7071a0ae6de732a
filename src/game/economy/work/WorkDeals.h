#pragma once

#include "game/economy/Deal.h"
#include "game/economy/business/BusinessLedger.h"
#include "game/economy/work/WorkBoard.h"
#include "game/economy/work/WorkMutation.h"

#include <optional>

namespace Zolvan {

/// What a work deal changes: the coffee point, and with `mutation` the exchange itself.
struct WorkChange {
    BusinessLedger ledger;
    std::optional<WorkMutation> mutation; ///< Absent in a refusal.
};

/// The two requests to the exchange that move money or goods.
namespace WorkDeals {

/// Reserves the reward and the raw material for a new order on the board of `actor`.
Deal<WorkChange> Post(const WorkBoard& board, const BusinessLedger& ledger, int64_t balance,
                      int job, int64_t reward);

/// Takes every credit that fits the wallet and the counter; the others stay on the board.
Deal<WorkChange> Claim(const WorkBoard& board, const BusinessLedger& ledger, int64_t balance,
                       int64_t now);

} // namespace WorkDeals

} // namespace Zolvan
