/*
 * Decides whether a player may post an order or collect credits, and works out what either does to
 * the coffee point, the wallet and the exchange. Neither function stores anything: each returns a
 * deal with the ledger, a message, the change of the wallet and, when accepted, a mutation. A
 * refusal carries the ledger as it came and no mutation. The wallet change and the mutation
 * describe the same move, so they must be applied together.
 */
#include "game/economy/work/WorkDeals.h"

#include "engine/core/Guid.h"
#include "game/economy/business/BusinessEconomy.h"
#include "game/economy/work/WorkRoutes.h"
#include "game/shared/Money.h"

#include <fmt/format.h>

#include <algorithm>

namespace Zolvan::WorkDeals {
namespace {

// The account service holds orders to the same limits, in its WorkExchange.cpp.
constexpr int64_t SmallestReward = 20'000;
constexpr int64_t LargestReward = 200'000;
// The refusal text in `Post` spells this number out, so the two must change together.
constexpr int MaximumOwnOrders = 3;

bool MayPost(const WorkBoard& board, const BusinessLedger& ledger, int job, int64_t reward)
{
    // `job` is compared with the kinds themselves, so the id of a further route is refused: 4
    // fails here although `Kind(4)` is `Courier`.
    const bool carriesGoods =
        job == WorkRoutes::Courier || job == WorkRoutes::Cargo || job == WorkRoutes::Raid;
    const auto ownOrders = std::ranges::count(board.offers, board.actor, &WorkContract::employer);
    return carriesGoods && ledger.owned > 0 && ownOrders < MaximumOwnOrders &&
           reward >= SmallestReward && reward <= LargestReward &&
           reward % Money::KopeksPerRuble == 0;
}

} // namespace

Deal<WorkChange> Post(const WorkBoard& board, const BusinessLedger& ledger, int64_t balance,
                      int job, int64_t reward)
{
    if (!MayPost(board, ledger, job, reward))
        return {{ledger},
                fmt::format("Нужен свой бизнес. Лимит — 3 заказа, оплата {}–{} монет.",
                            Money::Spelled(SmallestReward), Money::Spelled(LargestReward))};
    // A reward of 20'000 needs 50'000 in the wallet, while the mutation below names the reward
    // alone.
    const int64_t reserve = reward + WorkRoutes::SupplyCost;
    if (!Money::CanSpend(balance, reserve))
        return {{ledger},
                fmt::format("Недостаточно монет на оплату и {} монет за сырьё.",
                            Money::Spelled(WorkRoutes::SupplyCost))};

    const WorkMutation post{"post", Guid::New().ToString(), job, reward};
    return {{ledger, post}, "Резервируем оплату и публикуем заказ…", -reserve};
}

Deal<WorkChange> Claim(const WorkBoard& board, const BusinessLedger& ledger, int64_t balance,
                       int64_t now)
{
    const bool takesGoods = ledger.owned > 0 && ledger.building == 0;
    // Without a finished business the room is 0, which still lets through credits that hold only
    // money.
    const int room = takesGoods ? BusinessEconomy::FreeRoom(ledger) : 0;

    WorkMutation claim{"claim", Guid{}.ToString()};
    int wages = 0;
    for (const WorkCredit& credit : board.credits) {
        // Credits are taken greedily in board order, and one that doesn't fit is passed over
        // without ending the search. With room for 10 portions, stocks of 6, 5 and 4 give 6 and 4.
        const bool goodsFit = credit.stock >= 0 && credit.stock <= room - claim.stock;
        // Counts what this claim has already gathered, so that the sum fits the wallet and not
        // just each credit alone.
        const bool moneyFits =
            credit.amount == 0 || Money::CanCredit(balance + claim.amount, credit.amount);
        if (credit.claimed || !goodsFit || !moneyFits)
            continue;
        claim.amount += credit.amount;
        claim.stock += credit.stock;
        claim.credits.push_back(credit.id);
        wages += credit.kind == "pay";
    }
    if (claim.credits.empty()) {
        const bool goodsWait = std::ranges::any_of(board.credits, [](const WorkCredit& credit) {
            return !credit.claimed && credit.stock > 0;
        });
        return {{ledger},
                ledger.building > 0 && goodsWait
                    ? "Во время стройки склад не принимает поставки."
                    : "Нет доступных выплат либо не хватает места на складе/счёте."};
    }

    return {{BusinessEconomy::Restocked(ledger, claim.stock, now), claim},
            "Получаем сохранённые выплаты и поставки…",
            claim.amount,
            wages};
}

} // namespace Zolvan::WorkDeals
