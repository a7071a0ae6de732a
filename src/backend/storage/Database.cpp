/*
 * Opens the SQLite file, brings its tables up to date, and keeps the connection and its prepared
 * statements for Transaction. The constructor's order matters: the private file is made before
 * SQLite opens it, and the modes are set before the upgrade begins its transaction. The upgrade
 * commits as a whole or not at all. Failures to open, prepare or run a script are thrown as
 * std::runtime_error.
 */
#include "backend/storage/Transaction.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

#include <stdexcept>

namespace Zolvan::Backend {
namespace {

/// How long to wait for another process's write, well inside the game's 8 s time-out.
constexpr int BusyTimeoutMilliseconds = 2000;

// WAL lets readers go on while another connection writes, and FULL syncs the log at each commit,
// so that a commit survives a power cut. Foreign keys are off by default and belong to the
// connection, so they are set at every opening; inside a transaction that would have no effect.
constexpr const char* Modes = R"(
PRAGMA journal_mode = WAL;
PRAGMA synchronous = FULL;
PRAGMA foreign_keys = ON;
)";

/// As of version 0. Times are Unix seconds, money is kopeks, and an absent party is the empty text.
constexpr const char* Schema = R"(
CREATE TABLE IF NOT EXISTS accounts (
    id            TEXT PRIMARY KEY,
    login         TEXT NOT NULL UNIQUE COLLATE NOCASE,
    password_hash TEXT NOT NULL
);
CREATE TABLE IF NOT EXISTS tokens (
    digest  TEXT PRIMARY KEY,
    account TEXT NOT NULL REFERENCES accounts,
    expires INTEGER NOT NULL
);
CREATE TABLE IF NOT EXISTS tickets (
    digest  TEXT PRIMARY KEY,
    account TEXT NOT NULL REFERENCES accounts,
    expires INTEGER NOT NULL
);
CREATE TABLE IF NOT EXISTS characters (
    id               TEXT PRIMARY KEY,
    account          TEXT NOT NULL UNIQUE REFERENCES accounts,
    version          INTEGER NOT NULL DEFAULT 0,
    state            TEXT NOT NULL DEFAULT '{}',
    npc_available_at INTEGER NOT NULL DEFAULT 0
);
CREATE TABLE IF NOT EXISTS saves (
    character TEXT NOT NULL REFERENCES characters,
    version   INTEGER NOT NULL,
    id        TEXT NOT NULL,
    PRIMARY KEY (character, version),
    UNIQUE (character, id)
) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS orders (
    id          TEXT PRIMARY KEY,
    employer    TEXT NOT NULL DEFAULT '',
    worker      TEXT NOT NULL DEFAULT '',
    status      TEXT NOT NULL,
    job         INTEGER NOT NULL,
    reward      INTEGER NOT NULL,
    supplies    INTEGER NOT NULL DEFAULT 0,
    posted_at   INTEGER NOT NULL,
    expires     INTEGER NOT NULL,
    picked_at   INTEGER NOT NULL DEFAULT 0,
    finished_at INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX IF NOT EXISTS live_orders ON orders (expires) WHERE finished_at = 0;
CREATE INDEX IF NOT EXISTS live_orders_by_employer ON orders (employer) WHERE finished_at = 0;
CREATE INDEX IF NOT EXISTS live_orders_by_worker ON orders (worker) WHERE finished_at = 0;
CREATE TABLE IF NOT EXISTS credits (
    id        TEXT PRIMARY KEY,
    order_id  TEXT NOT NULL REFERENCES orders,
    character TEXT NOT NULL REFERENCES characters,
    kind      TEXT NOT NULL,
    amount    INTEGER NOT NULL,
    stock     INTEGER NOT NULL,
    claimed   INTEGER NOT NULL DEFAULT 0,
    UNIQUE (order_id, kind)
);
CREATE INDEX IF NOT EXISTS unclaimed_credits ON credits (character) WHERE claimed = 0;
)";

/// The SQL that leads from each version of the schema to the next. A file's `user_version` says how
/// many of them it has taken. Add yours at the end, and leave the schema above as it is.
constexpr std::initializer_list<const char*> Steps = {};

/// SQLite would create the file readable by all; its side files copy this mode.
void CreatePrivateFile(const std::string& path)
{
    // With O_EXCL this touches only a missing file; one that exists keeps its mode. Failure is
    // ignored here, because a file that is still missing makes the opening by SQLite fail.
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    if (file >= 0)
        close(file);
}

int64_t Version(Transaction& transaction)
{
    Query version = transaction.Rows("PRAGMA user_version");
    version.Next();
    return version.Integer(0);
}

} // namespace

Database::Database(const std::string& path)
{
    CreatePrivateFile(path);
    sqlite3* opened = nullptr;
    // Without the create flag SQLite cannot make a file with its own default mode. NOMUTEX turns
    // off its locking for this connection, so calls on it must never overlap.
    const int result = sqlite3_open_v2(path.c_str(), &opened,
                                       SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr);
    // A failed opening can leave a handle too, so it is handed over before the check and closed
    // when this throws. The message comes from the result code, as there may be no handle to ask.
    connection.reset(opened);
    if (result != SQLITE_OK)
        throw std::runtime_error("cannot open " + path + ": " + sqlite3_errstr(result));

    // Comes ahead of the scripts, so that they can also wait for another process.
    sqlite3_busy_timeout(opened, BusyTimeoutMilliseconds);
    RunScript(Modes);
    Upgrade(path);
}

void Database::Upgrade(const std::string& path)
{
    Transaction transaction(*this);
    const int64_t version = Version(transaction);
    // With no steps yet, a file that says 1 is already refused.
    if (version > std::ssize(Steps))
        throw std::runtime_error("cannot open " + path +
                                 ": a newer version of the game has used it");

    // Runs at every opening and only adds what is missing. It does not alter a table that exists,
    // which is why changes belong in `Steps`.
    RunScript(Schema);
    // With three steps and a file at version 1, this runs the steps at index 1 and 2 and records
    // 2, then 3. The version is part of the same transaction, so it cannot differ from the steps
    // that were kept.
    for (int64_t taken = version; taken < std::ssize(Steps); ++taken) {
        RunScript(Steps.begin()[taken]);
        RunScript(("PRAGMA user_version = " + std::to_string(taken + 1)).c_str());
    }
    transaction.Commit();
}

// The map owns the statement, so callers must not finalize it. Text built in a reused buffer must
// not come here: the same address would return the statement of the earlier text.
sqlite3_stmt* Database::Prepared(const char* sql)
{
    // If preparing fails, the empty entry stays and the next call tries again.
    auto& statement = statements[sql];
    if (!statement) {
        sqlite3_stmt* prepared = nullptr;
        if (sqlite3_prepare_v2(connection.get(), sql, -1, &prepared, nullptr) != SQLITE_OK)
            throw std::runtime_error(sqlite3_errmsg(connection.get()));
        statement.reset(prepared);
    }
    return statement.get();
}

void Database::RunScript(const char* sql)
{
    if (sqlite3_exec(connection.get(), sql, nullptr, nullptr, nullptr) != SQLITE_OK)
        throw std::runtime_error(sqlite3_errmsg(connection.get()));
}

void Database::RollBack() noexcept
{
    // Autocommit is off only inside a transaction. SQLite ends one by itself after some errors,
    // such as a full disk, and then there is nothing left to roll back.
    if (!sqlite3_get_autocommit(connection.get()))
        sqlite3_exec(connection.get(), "ROLLBACK", nullptr, nullptr, nullptr);
}

void Database::Release::operator()(sqlite3* connection) const
{
    // SQLite refuses to close while statements remain. `statements` is declared after
    // `connection`, so they are finalized first.
    sqlite3_close(connection);
}

void Database::Release::operator()(sqlite3_stmt* statement) const
{
    sqlite3_finalize(statement);
}

} // namespace Zolvan::Backend
