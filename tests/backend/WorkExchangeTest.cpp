/*
 * Tests orders between players and city contracts, from posting to payment. An employer posts an
 * order inside a save of their character; a worker accepts, picks up and completes it through
 * separate action calls. Payment, stock and refunds wait as credits until their owner claims them
 * in a later save. Work and snapshot must be stored together or not at all, and SaveWith checks
 * that at each use.
 */
#include "ServiceTest.h"

#include "backend/WorkExchange.h"
#include "backend/storage/Transaction.h"
#include "game/economy/work/CityContracts.h"
#include "game/economy/work/WorkDeals.h"
#include "game/economy/work/WorkRoutes.h"

namespace Zolvan::Backend {
namespace {

class WorkExchangeTest : public ServiceTest {
protected:
    Document Board(const std::string& actor) const
    {
        return Send("GET", "/internal/work/" + actor, "").body;
    }

    int Act(const std::string& actor, const char* action, const std::string& order,
            int job = 0) const
    {
        const Document body = {
            {"actor", actor}, {"order", order}, {"action", action}, {"job", job}};
        return Send("POST", "/internal/work/action", body.dump()).status;
    }

    /// Also checks that the snapshot was stored exactly when the mutation was.
    int SaveWith(const std::string& actor, const Document& work, int businessLevel = 1) const
    {
        // While an actor saves through this helper alone, balance and version stay equal: from 4
        // and 4, a stored save leads to 5 and 5, and a refused one leaves the balance at 4.
        const int64_t version = Load(actor).at("version");
        Document snapshot = Snapshot(version, version + 1);
        snapshot["business"] = {{"owned", businessLevel}};
        snapshot["work"] = work;
        const int status = Save(actor, snapshot).status;
        EXPECT_EQ(Load(actor).at("balance"), status == 200 ? version + 1 : version);
        return status;
    }

    // The default argument is evaluated at each call, so postings get different order ids unless a
    // test passes one.
    static Document Posting(int job, int64_t amount, const std::string& order = Secrets::NewGuid())
    {
        return {{"action", "post"}, {"order", order}, {"job", job}, {"amount", amount}};
    }

    static Document Claiming(const std::vector<std::string>& credits, int64_t amount, int stock)
    {
        return {{"action", "claim"}, {"amount", amount}, {"stock", stock}, {"credits", credits}};
    }

    std::string PostOrder() const
    {
        const std::string order = Secrets::NewGuid();
        EXPECT_EQ(SaveWith(owner, Posting(0, 50'000, order)), 200);
        return order;
    }

    /// The actor's credits as "kind amount stock".
    std::vector<std::string> Credits(const std::string& actor) const
    {
        std::vector<std::string> lines;
        const Document board = Board(actor);
        for (const Document& credit : board.at("credits")) {
            lines.push_back(credit.at("kind").get<std::string>() + " " +
                            credit.at("amount").dump() + " " + credit.at("stock").dump());
        }
        return lines;
    }

    using Lines = std::vector<std::string>;
    // Members are set up after the base class constructor, so the service is already running when
    // these characters are made.
    const std::string owner = NewCharacter("owner");
    const std::string worker = NewCharacter("worker");
    const std::string stranger = NewCharacter("stranger");
};

TEST_F(WorkExchangeTest, KnowsTheGamesContractsAndItsLimitsForOrders)
{
    // Runs one past both ends, so refused jobs are covered too. The cancel frees the worker for
    // the next contract, and starts no cooldown, as `now` stands still here.
    for (int job = -1; job <= CityContracts::Count; ++job) {
        const std::string order = Secrets::NewGuid();
        EXPECT_EQ(Act(worker, "npc", order, job) == 200, CityContracts::Valid(job)) << job;
        EXPECT_EQ(Board(worker).at("active").at("reward"), WorkRoutes::Wage(job)) << job;
        Act(worker, "cancel", order);
    }

    WorkBoard board{.actor = owner};
    const auto compare = [&](int job, int64_t reward) {
        // The game's own rule is asked first, on a local board, and the service must agree. The
        // cost comes back negative: a deal of -80'000 for a reward of 50'000 means supplies of
        // 30'000.
        const auto deal = WorkDeals::Post(board, {.owned = 1}, 1'000'000, job, reward);
        const std::string order = Secrets::NewGuid();
        const bool posted = SaveWith(owner, Posting(job, reward, order)) == 200;
        EXPECT_EQ(posted, deal.kopeks != 0) << job << " for " << reward;
        if (posted)
            EXPECT_EQ(Board(owner).at("offers").back().at("supplies"), -deal.kopeks - reward);
        return posted ? order : "";
    };
    // Cancelling at once keeps the number of open orders from reaching its limit and hiding the
    // rule under test.
    for (int job = -1; job <= WorkRoutes::KindCount; ++job)
        Act(owner, "cancel", compare(job, 50'000));
    for (const int64_t reward : {19'900, 20'000, 20'050, 200'000, 200'100})
        Act(owner, "cancel", compare(0, reward));
    for (int orders = 0; orders < 5; ++orders) {
        compare(0, 50'000);
        // Nothing is cancelled in this loop, so the local board gains an offer too and stays in
        // step until both sides refuse.
        board.offers.push_back({.employer = owner});
    }
}

TEST_F(WorkExchangeTest, APostCommitsWithItsSaveOrNotAtAll)
{
    const std::string first = PostOrder();
    // The rewards are just below the range, just above it, and inside it but off the allowed step.
    // The last case reuses the id of an order that exists.
    for (const Document& refused : {Posting(2, 50'000), Posting(0, 19'900), Posting(0, 200'100),
                                    Posting(0, 20'050), Posting(0, 50'000, first)})
        EXPECT_EQ(SaveWith(owner, refused), 409) << refused;
    EXPECT_EQ(SaveWith(owner, Posting(0, 50'000), 0), 409);

    EXPECT_EQ(SaveWith(owner, Posting(1, 20'000)), 200);
    EXPECT_EQ(SaveWith(owner, Posting(3, 200'000)), 200);
    // An accepted order still counts against its employer, whose fourth is refused. It stays on
    // the owner's board, while the stranger sees the two that are open.
    EXPECT_EQ(Act(worker, "accept", first), 200);
    EXPECT_EQ(SaveWith(owner, Posting(0, 50'000)), 409);
    EXPECT_EQ(Board(owner).at("offers").size(), 3u);
    EXPECT_EQ(Board(stranger).at("offers").size(), 2u);
}

TEST_F(WorkExchangeTest, ADeliveryPaysBothSidesOnceAndAClaimMustAddUp)
{
    const std::string order = PostOrder();
    EXPECT_EQ(Act(owner, "accept", order), 409);
    EXPECT_EQ(Act(worker, "accept", order), 200);
    // Completing needs a pickup first, and the pickup must come from the worker who accepted.
    EXPECT_EQ(Act(worker, "complete", order), 409);
    EXPECT_EQ(Act(stranger, "pickup", order), 409);
    EXPECT_EQ(Act(worker, "pickup", order), 200);
    EXPECT_EQ(Board(worker).at("active").at("pickedAt"), now.load());
    EXPECT_EQ(Act(worker, "complete", order), 200);
    EXPECT_EQ(Act(worker, "complete", order), 409);
    EXPECT_EQ(Credits(worker), Lines{"pay 50000 0"});
    EXPECT_EQ(Credits(owner), Lines{"stock 0 10"});

    const std::string pay = Board(worker).at("credits").at(0).at("id");
    const std::string stock = Board(owner).at("credits").at(0).at("id");
    // In turn: a kopek too much, stock that the credit doesn't hold, one credit listed twice,
    // another player's credit, and money with no credit behind it.
    for (const Document& refused :
         {Claiming({pay}, 50'001, 0), Claiming({pay}, 50'000, 10), Claiming({pay, pay}, 100'000, 0),
          Claiming({pay, stock}, 50'000, 10), Claiming({}, 50'000, 0)})
        EXPECT_EQ(SaveWith(worker, refused), 409) << refused;
    EXPECT_EQ(SaveWith(worker, Claiming({pay}, 50'000, 0)), 200);
    EXPECT_EQ(SaveWith(worker, Claiming({pay}, 50'000, 0)), 409);
    EXPECT_EQ(Credits(worker), Lines{});
}

TEST_F(WorkExchangeTest, MoreCreditsThanOneSaveCanCarryAreClaimedInTurnsOldestFirst)
{
    constexpr int Refunds = 1'700;
    std::vector<std::string> refunded;
    {
        // Writes the credits directly in one transaction instead of through thousands of calls.
        // Without the commit they would be rolled back.
        Database database(DatabasePath());
        Transaction transaction(database);
        WorkExchange exchange(transaction, owner, now);
        while (refunded.size() < Refunds) {
            exchange.Post(refunded.emplace_back(Secrets::NewGuid()), 0, 20'000);
            exchange.Act("cancel", refunded.back(), 0);
        }
        transaction.Commit();
    }

    std::vector<std::string> claimed;
    // A board may list just part of the credits, and claiming those brings up the next ones. The
    // assertion matters here: after a refused claim the same board would come back for ever.
    for (Document board = Board(owner); !board.at("credits").empty(); board = Board(owner)) {
        std::vector<std::string> ids;
        for (const Document& credit : board.at("credits")) {
            ids.push_back(credit.at("id"));
            claimed.push_back(credit.at("order"));
        }
        // Each refund is 50'000: the reward of 20'000 and 30'000 for supplies.
        ASSERT_EQ(SaveWith(owner, Claiming(ids, 50'000 * std::ssize(ids), 0)), 200);
    }
    EXPECT_TRUE(claimed == refunded);
}

TEST_F(WorkExchangeTest, OfTwoWorkersRacingForAnOfferOneWins)
{
    const std::string order = PostOrder();
    EXPECT_EQ(Race([&] { return Act(worker, "accept", order); },
                   [&] { return Act(stranger, "accept", order); }),
              std::pair(200, 409));
    // Either worker may have won, so the check is that they don't both hold the order.
    EXPECT_NE(Board(worker).at("active").at("id"), Board(stranger).at("active").at("id"));
}

TEST_F(WorkExchangeTest, OnlyTheWorkerOrTheEmployerOfAnOpenOrderMayCancel)
{
    const std::string order = PostOrder();
    EXPECT_EQ(Act(stranger, "cancel", order), 409);
    Act(worker, "accept", order);
    EXPECT_EQ(Act(stranger, "cancel", order), 409);
    EXPECT_EQ(Act(owner, "cancel", order), 409);

    // A worker who gives up puts the order back on offer and earns nothing. The employer can then
    // cancel, and gets back the reward of 50'000 with 30'000 for supplies.
    EXPECT_EQ(Act(worker, "cancel", order), 200);
    EXPECT_EQ(Board(stranger).at("offers").at(0).at("status"), "open");
    EXPECT_EQ(Act(owner, "cancel", order), 200);
    EXPECT_EQ(Act(owner, "cancel", order), 409);
    EXPECT_EQ(Credits(owner), Lines{"refund 80000 0"});
    EXPECT_EQ(Credits(worker), Lines{});
}

TEST_F(WorkExchangeTest, AnUndeliveredOrderRefundsOnceWhenItExpires)
{
    const std::string taken = PostOrder();
    PostOrder();
    Act(worker, "accept", taken);
    Act(stranger, "npc", Secrets::NewGuid());

    // An accepted order lapses 900 seconds after it was taken: at 899 nothing is refunded, and at
    // 900 the pickup comes too late.
    now += 899;
    EXPECT_EQ(Credits(owner), Lines{});
    now += 1;
    EXPECT_EQ(Act(worker, "pickup", taken), 409);
    EXPECT_EQ(Credits(owner), Lines{"refund 80000 0"});
    EXPECT_EQ(Board(stranger).at("active").at("id"), "");
    EXPECT_EQ(Credits(stranger), Lines{});

    // The second order was never taken and lasts a day. Two lines in all show that the first
    // refund was not paid again.
    now += 24 * 3600;
    EXPECT_EQ(Credits(owner), Lines(2, "refund 80000 0"));
}

TEST_F(WorkExchangeTest, AClockPutBackMakesNoWaitLongerThanItsRule)
{
    PostOrder();
    const std::string order = Secrets::NewGuid();
    Act(worker, "npc", order);
    Act(worker, "pickup", order);
    // The stored times now lie two days ahead. The board must cap them at what the rules allow
    // from the new time, or the contract would run for 48 hours more than its 900 seconds.
    now -= 48 * 3600;
    const Document contract = Board(worker).at("active");
    EXPECT_EQ(contract.at("pickedAt"), now.load());
    EXPECT_EQ(contract.at("expires"), now + 900);
    EXPECT_EQ(Board(owner).at("offers").at(0).at("expires"), now + 24 * 3600);

    Act(worker, "complete", order);
    // Completion started a cooldown of 180 seconds, which would now last 3'780 if the stored time
    // were used as it is.
    now -= 3600;
    EXPECT_EQ(Board(worker).at("npcAvailableAt"), now + 180);
    now += 180;
    EXPECT_EQ(Act(worker, "npc", Secrets::NewGuid()), 200);
}

TEST_F(WorkExchangeTest, CityContractsPayByJobAndCoolDown)
{
    EXPECT_EQ(Act(worker, "npc", Secrets::NewGuid(), 12), 409);
    EXPECT_EQ(Act(worker, "npc", Secrets::NewGuid(), -1), 409);
    for (const int job : {0, 1, 6, 11}) {
        const std::string order = Secrets::NewGuid();
        EXPECT_EQ(Act(worker, "npc", order, job), 200);
        // Refused because a contract is still active, whatever the new order id.
        EXPECT_EQ(Act(worker, "npc", Secrets::NewGuid()), 409);
        Act(worker, "pickup", order);
        Act(worker, "complete", order);
        now += 179;
        EXPECT_EQ(Act(worker, "npc", Secrets::NewGuid()), 409);
        now += 1;
        // The cooldown is over by now, as the next round's first call succeeds at this same time,
        // so the refusal is for the order id that was used before.
        EXPECT_EQ(Act(worker, "npc", order), 409);
    }
    EXPECT_EQ(Credits(worker),
              (Lines{"pay 40000 0", "pay 70000 0", "pay 65000 0", "pay 100000 0"}));
}

} // namespace
} // namespace Zolvan::Backend
