/*
 * Loads and saves a character's snapshot inside the caller's transaction. Save checks the figures,
 * recognises a repeated save by its id, compares versions, applies the work action and then writes
 * the state. The order matters, because a repeat must be answered before anything is compared or
 * changed. A refusal at any step is thrown, so the work and the snapshot are stored together or
 * not at all.
 */
#include "backend/Characters.h"

#include "backend/Refusal.h"
#include "backend/WorkExchange.h"
#include "backend/storage/Transaction.h"

#include <optional>

namespace Zolvan::Backend::Characters {
namespace {

constexpr int StateSchema = 10;
constexpr int64_t MaximumBalance = 9'000'000'000'000'000;

/// The game only ever repeats its latest save. An older one is refused for its version instead.
constexpr int64_t RememberedSaves = 1000;

/// Keys that the service fills in itself or only acts on.
constexpr const char* UnstoredKeys[] = {"characterId", "name",   "stateSchema",
                                        "version",     "saveId", "work"};

int64_t StoredVersion(Transaction& transaction, const std::string& character)
{
    Query row = transaction.Rows("SELECT version FROM characters WHERE id = ?", character);
    // Not a 404, which a proxy gives for a service that is away: the game would try again.
    Require(row.Next(), Status::Conflict, "no such character");
    return row.Integer(0);
}

// Empty for a save that is new, and also for one old enough to have been trimmed from the table.
std::optional<int64_t> VersionOfSave(Transaction& transaction, const std::string& character,
                                     const std::string& saveId)
{
    Query row = transaction.Rows("SELECT version FROM saves WHERE character = ? AND id = ?",
                                 character, saveId);
    return row.Next() ? std::optional(row.Integer(0)) : std::nullopt;
}

// A snapshot without work, or with an empty action, leaves the exchange untouched; not even its
// constructor runs.
void ApplyWork(Transaction& transaction, const std::string& character, const Document& snapshot,
               int64_t now)
{
    const Document work = Fields::Object(snapshot, "work");
    const std::string action = Fields::Text(work, "action");
    if (action.empty())
        return;

    WorkExchange exchange(transaction, character, now);
    // For a post this is the reward offered, for a claim the total that the credits must add up
    // to.
    const int64_t amount = Fields::Integer(work, "amount");
    if (action == "post") {
        const bool ownsBusiness =
            Fields::Integer(Fields::Object(snapshot, "business"), "owned") > 0;
        Require(ownsBusiness, Status::Conflict, "only a business can post an order");
        exchange.Post(Fields::Id(work, "order"), Fields::Integer(work, "job"), amount);
    } else if (action == "claim") {
        exchange.Claim(Fields::Ids(work, "credits"), amount, Fields::Integer(work, "stock"));
    } else {
        throw Refusal(Status::BadRequest, "unknown work action");
    }
}

} // namespace

Document Load(Transaction& transaction, const std::string& character)
{
    Query row = transaction.Rows("SELECT login, version, state FROM characters JOIN accounts "
                                 "ON accounts.id = account WHERE characters.id = ?",
                                 character);
    Require(row.Next(), Status::NotFound, "no such character");

    // These are defaults that the stored state then overlays, so a state without a balance or
    // items still loads with 0 and an empty list. The id, name and version survive the update
    // because Save strips those keys.
    Document snapshot = {{"characterId", character},   {"name", row.Text(0)},
                         {"stateSchema", StateSchema}, {"balance", 0},
                         {"version", row.Integer(1)},  {"items", Document::array()}};
    snapshot.update(Document::parse(row.Text(2)));
    return snapshot;
}

int64_t Save(Transaction& transaction, const std::string& character, Document snapshot, int64_t now)
{
    // A missing id reads as an empty text, which is no GUID, so a save without one is refused.
    const std::string saveId = Fields::Id(snapshot, "saveId");
    const int64_t balance = Fields::Integer(snapshot, "balance");
    const int64_t basedOn = Fields::Integer(snapshot, "version");
    Require(balance >= 0 && balance <= MaximumBalance, Status::BadRequest, "balance out of range");

    const int64_t stored = StoredVersion(transaction, character);
    // This must precede the version check. A save based on version 7 is stored as 8; sent again it
    // still says 7, which would be a conflict, but here it gets its 8 back. Returning early also
    // keeps its work from being applied twice.
    if (const auto repeated = VersionOfSave(transaction, character, saveId))
        return *repeated;
    Require(basedOn == stored, Status::Conflict, "the version is not the stored one");

    // The work is read from the snapshot, so it must be applied before the keys are erased.
    ApplyWork(transaction, character, snapshot, now);
    for (const char* key : UnstoredKeys)
        snapshot.erase(key);

    const int64_t version = stored + 1;
    transaction.Run("UPDATE characters SET version = ?, state = ? WHERE id = ?", version,
                    snapshot.dump(), character);
    transaction.Run("INSERT INTO saves (character, version, id) VALUES (?, ?, ?)", character,
                    version, saveId);
    // At version 1500 this deletes the saves up to 500 and keeps the 1000 from 501 on.
    transaction.Run("DELETE FROM saves WHERE character = ? AND version <= ?", character,
                    version - RememberedSaves);
    return version;
}

} // namespace Zolvan::Backend::Characters
