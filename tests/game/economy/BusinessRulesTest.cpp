/*
 * Checks the business and work deal rules as pure functions: a ledger and a request go in, and a
 * deal with the new state, the change in kopeks, the finished jobs and a notice comes out. Time is
 * passed in as a number, so sales are worked out from the clock on demand. In a ledger written as
 * a list the order is level, stock, carried batch, expansion batches left, till, and the time of
 * the next sale.
 */
#include "game/economy/business/BusinessEconomy.h"
#include "game/economy/work/WorkDeals.h"
#include "game/shared/Money.h"

#include <gtest/gtest.h>

namespace Zolvan {
namespace {

using enum BusinessAction;
constexpr int64_t Now = 1'000;
constexpr int64_t Rich = 10'000'000;

TEST(BusinessRules, SalesAreBookedByTheClockWithinStockAndTill)
{
    // A sale is booked at its due time and the next falls 60, 30 or 20 s later by level. With the
    // first due at 100 and now 219, sales at 100 and 160 bring 6'000 each and the next is due at
    // 220. Selling out clears the time. A full till at 6'000'000 stops sales and sets the next one
    // 60 s from now. The last ledger is over its capacity of 30 and comes back unchanged.
    const struct {
        BusinessLedger before;
        int64_t now;
        BusinessLedger after;
    } cases[] = {
        {{1, 10, 0, 0, 0, 100}, 99, {1, 10, 0, 0, 0, 100}},
        {{1, 10, 0, 0, 0, 100}, 219, {1, 8, 0, 0, 12'000, 220}},
        {{1, 10, 0, 0, 0, 100}, 3'700, {1, 0, 0, 0, 60'000, 0}},
        {{2, 60, 0, 0, 0, 100}, 190, {2, 56, 0, 0, 24'000, 220}},
        {{3, 100, 10, 0, 0, 100}, 190, {3, 95, 10, 0, 30'000, 200}},
        {{1, 5, 0, 0, 5'994'000, 100}, 900, {1, 4, 0, 0, 6'000'000, 960}},
        {{1, 4, 0, 0, 6'000'000, 960}, 5'000, {1, 4, 0, 0, 6'000'000, 5'060}},
        {{1, 31, 0, 0, 0, 100}, 900, {1, 31, 0, 0, 0, 100}},
    };
    for (const auto& [before, now, after] : cases)
        EXPECT_EQ(BusinessEconomy::Advance(before, now), after) << now;
}

TEST(BusinessRules, EachBrokenInvariantMakesALedgerInvalid)
{
    // The carried batch counts towards capacity, so 21 + 10 is one over 30. A batch is 10 goods in
    // normal trade but a single load during an expansion. The till holds whole sales of 6'000, and
    // a sale time is set exactly when there is stock.
    const BusinessLedger broken[] = {{-1},
                                     {4},
                                     {0, 0, 0, 0, 6'000},
                                     {1, -1, 0, 0, 0, 9},
                                     {1, 21, 10, 0, 0, 9},
                                     {1, 0, 1},
                                     {1, 0, 10, 1},
                                     {1, 0, 5},
                                     {1, 0, 0, 4},
                                     {3, 0, 0, 1},
                                     {1, 0, 0, 0, 5'999},
                                     {1, 0, 0, 0, 6'006'000},
                                     {1, 1},
                                     {1, 0, 0, 0, 0, 9},
                                     {1, 1, 0, 0, 0, 4'102'444'801}};
    for (const BusinessLedger& ledger : broken)
        EXPECT_FALSE(BusinessEconomy::Valid(ledger)) << &ledger - broken;
}

TEST(BusinessRules, ARefusalOnlySaysWhy)
{
    // Several amounts are a single kopek off: 799'999 against a price of 800'000, 29'999 against
    // 30'000, and a balance that the 6'000 in the till would push one over the maximum.
    const struct {
        BusinessLedger ledger;
        BusinessAction action;
        BusinessEconomy::Owner owner;
        const char* notice;
    } cases[] = {
        {{}, Buy, {799'999}, "8 000 ₽"},
        {{1}, Buy, {Rich}, "уже ваша"},
        {{}, Supply, {Rich}, "Сначала купите"},
        {{1}, Supply, {29'999}, "300 ₽"},
        {{1, 21, 0, 0, 0, 9}, Supply, {Rich}, "освободите место"},
        {{1, 0, 1, 2}, Supply, {Rich}, "доставьте материалы"},
        {{1}, Deliver, {Rich}, "Нет партии"},
        {{1}, Collect, {Rich}, "пуста"},
        {{1, 0, 0, 0, 6'000}, Collect, {Money::MaximumBalance - 5'999}, "лимит"},
        {{1}, Upgrade, {Rich, 1}, "общения 2"},
        {{2}, Upgrade, {Rich, 2}, "общения 3"},
        {{2}, Upgrade, {3'499'999, 3}, "Недостаточно"},
        {{3}, Upgrade, {Rich, 9}, "Завершите"},
    };
    for (const auto& [ledger, action, owner, notice] : cases) {
        const auto deal = BusinessEconomy::Apply(ledger, action, owner, Now);
        // The ledger has to come back untouched. Even the sales overdue since 9 in the row with 21
        // in stock are not booked by a refusal.
        EXPECT_TRUE(deal.state == ledger && deal.kopeks == 0 && deal.finishedJobs == 0) << notice;
        EXPECT_NE(deal.notice.find(notice), std::string::npos) << deal.notice;
    }
}

TEST(BusinessRules, AnExpansionIsPaidOnceAndEndsWithItsLastBatch)
{
    auto deal = BusinessEconomy::Apply({1}, Upgrade, {Rich, 2}, Now);
    EXPECT_EQ(deal.kopeks, -1'500'000);
    for (int batch = 0; batch < 3; ++batch) {
        EXPECT_EQ(deal.state.owned, 1);
        // The owner has no money here: the materials were paid for with the expansion.
        deal = BusinessEconomy::Apply(deal.state, Supply, {0}, Now);
        deal = BusinessEconomy::Apply(deal.state, Deliver, {0}, Now);
        EXPECT_EQ(deal.finishedJobs, 1);
    }
    // The level rises with the third delivery, and nothing of the building work stays behind in
    // the ledger.
    EXPECT_EQ(deal.state, BusinessLedger{2});
    EXPECT_EQ(deal.notice, "Стройка завершена: Кофейный павильон");
}

TEST(WorkDealRules, APostReservesTheRewardAndTheRawMaterial)
{
    WorkBoard board{.actor = "me",
                    .offers = {{.employer = "me"}, {.employer = "me"}, {.employer = "other"}}};
    // The 20'000 reward and 30'000 for the material are taken at once, which uses up the balance
    // exactly. Two own offers still leave room for this one, as the other employer's does not
    // count.
    EXPECT_EQ(WorkDeals::Post(board, {1}, 50'000, 3, 20'000).kopeks, -50'000);

    const auto refused = [&](BusinessLedger ledger, int64_t balance, int job, int64_t reward) {
        const auto deal = WorkDeals::Post(board, ledger, balance, job, reward);
        return !deal.state.mutation && deal.kopeks == 0;
    };
    EXPECT_TRUE(refused({1}, 49'999, 3, 20'000));
    // 20'050 kopeks is not a whole number of roubles.
    EXPECT_TRUE(refused({1}, Rich, 0, 20'050));
    EXPECT_TRUE(refused({1}, Rich, 0, 250'000));
    EXPECT_TRUE(refused({1}, Rich, 2, 20'000));
    EXPECT_TRUE(refused({}, Rich, 0, 20'000));
    // With a third own offer on the board a post that is otherwise in order is refused.
    board.offers.push_back({.employer = "me"});
    EXPECT_TRUE(refused({1}, Rich, 0, 20'000));
}

TEST(WorkDealRules, AClaimLeavesWhatDoesNotFitAndCountsTheCarriedBatch)
{
    const WorkBoard board{.credits = {{.id = "a", .kind = "pay", .amount = 40'000},
                                      {.id = "b", .kind = "stock", .stock = 10},
                                      {.id = "c", .kind = "refund", .amount = 50'000}}};
    // Credits are tried in order, and one that does not fit is skipped without stopping the rest.
    // Goods need a business, no building work and room for 10: 20 in stock just fits, but not with
    // another 10 being carried. In the last row 40'000 fits under the maximum balance, but the
    // further 50'000 would pass it by one kopek.
    const struct {
        BusinessLedger ledger;
        int64_t balance;
        std::vector<std::string> taken;
    } cases[] = {
        {{1}, 0, {"a", "b", "c"}},
        {{1, 20, 0, 0, 0, 9}, 0, {"a", "b", "c"}},
        {{1, 20, 10, 0, 0, 9}, 0, {"a", "c"}},
        {{1, 25, 0, 0, 0, 9}, 0, {"a", "c"}},
        {{1, 0, 0, 2}, 0, {"a", "c"}},
        {{}, 0, {"a", "c"}},
        {{1}, Money::MaximumBalance - 89'999, {"a", "b"}},
    };
    for (const auto& [ledger, balance, taken] : cases) {
        const auto deal = WorkDeals::Claim(board, ledger, balance, Now);
        // The mutation names the credits that were taken, so the skipped ones can stay on the
        // board.
        EXPECT_EQ(deal.state.mutation.value().credits, taken);
        EXPECT_TRUE(BusinessEconomy::Valid(deal.state.ledger));
        EXPECT_EQ(deal.finishedJobs, 1);
    }

    // With goods as the sole credit nothing can be taken, and the notice has to give the reason.
    const WorkBoard goods{.credits = {{.id = "b", .kind = "stock", .stock = 10}}};
    const auto refusal = [&](const BusinessLedger& ledger) {
        return WorkDeals::Claim(goods, ledger, 0, Now).notice;
    };
    EXPECT_TRUE(refusal({1, 0, 0, 2}).starts_with("Во время стройки"));
    EXPECT_TRUE(refusal({1, 25, 0, 0, 0, 9}).ends_with("не хватает места на складе/счёте."));
}

} // namespace
} // namespace Zolvan
