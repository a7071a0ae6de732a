/*
 * Runs a market of delivery orders between characters, along with contracts from the city. The
 * constructor first corrects times and closes overdue orders, so the other methods work on what is
 * still live. An order goes from open through accepted and picked to completed, or ends as
 * cancelled or expired; a finish time of 0 marks it as live. Money and stock move as rows of
 * credits, which Claim later redeems, and no balance is touched here. Refusals are thrown, so the
 * caller's transaction undoes half-done steps.
 */
#include "backend/WorkExchange.h"

#include "backend/Refusal.h"
#include "backend/Secrets.h"
#include "backend/storage/Transaction.h"

#include <array>

namespace Zolvan::Backend {
namespace {

constexpr int64_t ContractSeconds = 900;
constexpr int64_t OpenOrderSeconds = 24 * 60 * 60;
constexpr int64_t CityCooldownSeconds = 180;

// The game has the contracts and the limits of orders too, in CityContracts, WorkRoutes and
// WorkDeals. A test compares them.

/// City contracts come in four kinds, each on three routes that pay a little more in turn.
constexpr std::array<int64_t, 4> CityRewards = {40'000, 70'000, 60'000, 90'000};
constexpr int64_t CityKinds = CityRewards.size();
// Jobs 0 to 11: the remainder by four is the kind and the quotient is the route.
constexpr int64_t CityJobs = 12;
constexpr int64_t RouteBonus = 5'000;

constexpr int64_t SmallestReward = 20'000;
constexpr int64_t LargestReward = 200'000;
// Held with the order on top of the reward, and given back with it when the order is abandoned.
constexpr int64_t SupplyCost = 30'000;
constexpr int64_t SupplyPortions = 10;
constexpr size_t LiveOrdersPerEmployer = 3;
constexpr int64_t ListedOffers = 50;
/// The game claims all that are listed in one save. Their ids take 10 KiB of its 64.
constexpr int64_t ListedCredits = 250;

/// Reads rows that hold every column of `orders`.
std::vector<WorkOrder> ReadOrders(Query rows)
{
    std::vector<WorkOrder> orders;
    while (rows.Next()) {
        // Columns are read by position, so the table, the fields of WorkOrder and the insert in
        // Store must keep the same order.
        orders.push_back({rows.Text(0), rows.Text(1), rows.Text(2), rows.Text(3), rows.Integer(4),
                          rows.Integer(5), rows.Integer(6), rows.Integer(7), rows.Integer(8),
                          rows.Integer(9), rows.Integer(10)});
    }
    return orders;
}

// An empty order is described too; its empty id tells the reader that there is none.
Document Describe(const WorkOrder& order)
{
    return {{"id", order.id},
            {"employer", order.employer},
            {"worker", order.worker},
            {"status", order.status},
            {"job", order.job},
            {"reward", order.reward},
            {"supplies", order.supplies},
            {"expires", order.expires},
            {"pickedAt", order.pickedAt},
            {"finishedAt", order.finishedAt}};
}

// Broken market rules are conflicts, which the game does not retry.
void Allow(bool condition, const char* reason)
{
    Require(condition, Status::Conflict, reason);
}

} // namespace

// Creating an exchange already writes to the database, even if only the board is wanted. The
// member is spelled this->actor because the parameter of that name has been moved from.
WorkExchange::WorkExchange(Transaction& transaction, std::string actor, int64_t now)
    : transaction(transaction), actor(std::move(actor)), now(now)
{
    // Times from before the clock was put back must keep nobody waiting longer than new ones would.
    transaction.Run("UPDATE characters SET npc_available_at = ?2 "
                    "WHERE id = ?1 AND npc_available_at > ?2",
                    this->actor, now + CityCooldownSeconds);
    transaction.Run("UPDATE orders SET picked_at = min(picked_at, ?2), expires = min(expires, ?3) "
                    "WHERE finished_at = 0 AND worker = ?1 AND (picked_at > ?2 OR expires > ?3)",
                    this->actor, now, now + ContractSeconds);
    transaction.Run("UPDATE orders SET expires = ?1 WHERE finished_at = 0 AND expires > ?1",
                    now + OpenOrderSeconds);
    {
        Query row =
            transaction.Rows("SELECT npc_available_at FROM characters WHERE id = ?", this->actor);
        Require(row.Next(), Status::NotFound, "no such character");
        npcAvailableAt = row.Integer(0);
    }
    // Covers everybody's orders, not just the actor's. They are read into a list first because
    // Abandon changes the same table. The limit is inclusive: a contract accepted at 1000 expires
    // at 1900 and is closed at that very second.
    const std::vector<WorkOrder> overdue = ReadOrders(
        transaction.Rows("SELECT * FROM orders WHERE finished_at = 0 AND expires <= ?", now));
    for (const WorkOrder& order : overdue)
        Abandon(order, "expired");
}

// The actor's own orders come first, in whatever live state they are. Those of others follow only
// while open, the soonest to expire first and up to the limit.
Document WorkExchange::Board()
{
    Document offers = Document::array();
    for (const WorkOrder& order : OwnOrders())
        offers.push_back(Describe(order));
    const std::vector<WorkOrder> others = ReadOrders(
        transaction.Rows("SELECT * FROM orders WHERE finished_at = 0 AND status = 'open' "
                         "AND employer <> ? ORDER BY expires, rowid LIMIT ?",
                         actor, ListedOffers));
    for (const WorkOrder& order : others)
        offers.push_back(Describe(order));

    return {{"actor", actor},
            {"active", Describe(ActiveContract())},
            {"offers", offers},
            {"credits", UnclaimedCredits()},
            {"npcAvailableAt", npcAvailableAt},
            {"serverNow", now}};
}

// For "npc" the order is a new id for the contract, and only there does the job count. The other
// actions name an existing live order, and each checks for itself what the actor may do with it.
void WorkExchange::Act(const std::string& action, const std::string& order, int64_t job)
{
    if (action == "npc")
        TakeCityContract(order, job);
    else if (action == "accept")
        Accept(LiveOrder(order));
    else if (action == "pickup")
        PickUp(LiveOrder(order));
    else if (action == "complete")
        Complete(LiveOrder(order));
    else if (action == "cancel")
        Cancel(LiveOrder(order));
    else
        throw Refusal(Status::BadRequest, "unknown work action");
}

void WorkExchange::Post(const std::string& order, int64_t job, int64_t reward)
{
    Allow(job == 0 || job == 1 || job == 3, "this job cannot be ordered");
    // Rewards go in steps of 100: 20'100 is accepted and 20'050 is not.
    Allow(reward >= SmallestReward && reward <= LargestReward && reward % 100 == 0,
          "the reward is out of range");
    // Accepted and picked orders count as well, until they are finished.
    Allow(OwnOrders().size() < LiveOrdersPerEmployer, "too many live orders");
    RequireNewId(order);

    Store({.id = order,
           .employer = actor,
           .worker = "",
           .status = "open",
           .job = job,
           .reward = reward,
           .supplies = SupplyCost,
           .postedAt = now,
           .expires = now + OpenOrderSeconds});
}

void WorkExchange::Claim(const std::vector<std::string>& credits, int64_t amount, int64_t stock)
{
    int64_t claimedAmount = 0;
    int64_t claimedStock = 0;
    for (const std::string& credit : credits) {
        // Marks and reads the credit in one statement. An id listed twice finds no unclaimed row
        // the second time and refuses the claim, as does a credit of another character.
        Query row = transaction.Rows("UPDATE credits SET claimed = 1 WHERE id = ? AND "
                                     "character = ? AND claimed = 0 RETURNING amount, stock",
                                     credit, actor);
        Allow(row.Next(), "a credit is not there to be claimed");
        claimedAmount += row.Integer(0);
        claimedStock += row.Integer(1);
    }
    // The game has already worked out these totals for its snapshot. If they differ, the refusal
    // also undoes the marks set above.
    Allow(claimedAmount == amount && claimedStock == stock, "the credits do not add up");
}

void WorkExchange::TakeCityContract(const std::string& id, int64_t job)
{
    Allow(job >= 0 && job < CityJobs, "no such job");
    Allow(ActiveContract().id.empty(), "the actor has a contract");
    Allow(now >= npcAvailableAt, "the next city contract is not available yet");
    RequireNewId(id);

    // Job 6 is kind 2 on route 1 and pays 60'000 + 5'000 = 65'000. The empty employer is what
    // marks a city contract in the methods below.
    Store({.id = id,
           .employer = "",
           .worker = actor,
           .status = "accepted",
           .job = job,
           .reward = CityRewards[job % CityKinds] + RouteBonus * (job / CityKinds),
           .postedAt = now,
           .expires = now + ContractSeconds});
}

void WorkExchange::Accept(WorkOrder order)
{
    Allow(order.status == "open", "the order is not open");
    Allow(order.employer != actor, "the order is the actor's own");
    // City contracts and player orders share this limit of one at a time, on which ActiveContract
    // relies.
    Allow(ActiveContract().id.empty(), "the actor has a contract");

    order.worker = actor;
    order.status = "accepted";
    // Replaces the day that an open order has with the 15 minutes of a contract. PickUp does not
    // extend them, so they cover the delivery too.
    order.expires = now + ContractSeconds;
    Store(order);
}

void WorkExchange::PickUp(WorkOrder order)
{
    Allow(order.worker == actor && order.status == "accepted", "nothing to pick up");
    order.status = "picked";
    order.pickedAt = now;
    Store(order);
}

void WorkExchange::Complete(WorkOrder order)
{
    Allow(order.worker == actor && order.status == "picked", "nothing to deliver");
    Finish(order, "completed");
    Credit(order, actor, "pay", order.reward, 0);
    // Only a completed city contract starts the cooldown; a cancelled or expired one does not. For
    // a player's order the employer receives the supplies instead.
    if (order.employer.empty()) {
        transaction.Run("UPDATE characters SET npc_available_at = ? WHERE id = ?",
                        now + CityCooldownSeconds, actor);
    } else {
        Credit(order, order.employer, "stock", 0, SupplyPortions);
    }
}

// An employer can withdraw an order only while it is open. A worker who gives up a city contract
// ends it, but a player's order goes back on the board.
void WorkExchange::Cancel(WorkOrder order)
{
    const bool withdrawn = order.employer == actor && order.status == "open";
    Allow(withdrawn || order.worker == actor, "the order is not the actor's to cancel");
    if (withdrawn || order.employer.empty()) {
        Abandon(std::move(order), "cancelled");
        return;
    }
    order.worker.clear();
    order.status = "open";
    order.pickedAt = 0;
    // Counted from the first posting, so accepting and giving back never lengthens an order's
    // life. Posted at 0 and accepted at 50'000, it was due at 50'900; given back before then, it
    // is due at 86'400 again.
    order.expires = order.postedAt + OpenOrderSeconds;
    Store(order);
}

// The employer gets back all that the order held: a reward of 50'000 returns as 80'000 with the
// supplies. A city contract has no employer to repay.
void WorkExchange::Abandon(WorkOrder order, const char* status)
{
    Finish(order, status);
    if (!order.employer.empty())
        Credit(order, order.employer, "refund", order.reward + order.supplies, 0);
}

void WorkExchange::Finish(WorkOrder& order, const char* status)
{
    order.status = status;
    order.finishedAt = now;
    Store(order);
}

// Only records what is owed; the character receives it by claiming the row in a save.
void WorkExchange::Credit(const WorkOrder& order, const std::string& character, const char* kind,
                          int64_t amount, int64_t stock)
{
    transaction.Run("INSERT INTO credits (id, order_id, character, kind, amount, stock) "
                    "VALUES (?, ?, ?, ?, ?, ?)",
                    Secrets::NewGuid(), order.id, character, kind, amount, stock);
}

// Inserts a new order or updates a known one. On an update the employer, job, reward, supplies and
// posting time keep their first values, whatever the argument holds.
void WorkExchange::Store(const WorkOrder& order)
{
    transaction.Run("INSERT INTO orders VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8, ?9, ?10, ?11) "
                    "ON CONFLICT (id) DO UPDATE SET worker = ?3, status = ?4, expires = ?9, "
                    "picked_at = ?10, finished_at = ?11",
                    order.id, order.employer, order.worker, order.status, order.job, order.reward,
                    order.supplies, order.postedAt, order.expires, order.pickedAt,
                    order.finishedAt);
}

// Finished orders count too, so an id is never used again. Without this check Store would take a
// repeated id for an update and change the older order.
void WorkExchange::RequireNewId(const std::string& id)
{
    Allow(transaction.Run("SELECT 1 FROM orders WHERE id = ?", id) == 0, "the id was used");
}

// Finds the order of any character, so the caller must check whether the actor may touch it.
WorkOrder WorkExchange::LiveOrder(const std::string& id)
{
    const std::vector<WorkOrder> found =
        ReadOrders(transaction.Rows("SELECT * FROM orders WHERE finished_at = 0 AND id = ?", id));
    Allow(!found.empty(), "no such live order");
    return found.front();
}

WorkOrder WorkExchange::ActiveContract()
{
    const std::vector<WorkOrder> found = ReadOrders(
        transaction.Rows("SELECT * FROM orders WHERE finished_at = 0 AND worker = ?", actor));
    return found.empty() ? WorkOrder{} : found.front();
}

std::vector<WorkOrder> WorkExchange::OwnOrders()
{
    return ReadOrders(transaction.Rows(
        "SELECT * FROM orders WHERE finished_at = 0 AND employer = ? ORDER BY rowid", actor));
}

// The oldest credits come first. Those beyond the limit appear once earlier ones are claimed.
Document WorkExchange::UnclaimedCredits()
{
    Document credits = Document::array();
    Query row = transaction.Rows("SELECT id, order_id, kind, amount, stock FROM credits "
                                 "WHERE claimed = 0 AND character = ? ORDER BY rowid LIMIT ?",
                                 actor, ListedCredits);
    while (row.Next()) {
        credits.push_back({{"id", row.Text(0)},
                           {"order", row.Text(1)},
                           {"character", actor},
                           {"kind", row.Text(2)},
                           {"amount", row.Integer(3)},
                           {"stock", row.Integer(4)},
                           {"claimed", false}});
    }
    return credits;
}

} // namespace Zolvan::Backend
