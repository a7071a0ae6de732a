#pragma once

#include "backend/storage/Database.h"
#include "backend/storage/Query.h"

#include <mutex>

namespace Zolvan::Backend {

/// SQL text. Only a constant converts to it, so no input can become part of a statement.
struct Sql {
    consteval Sql(const char* text) : text(text) {}

    const char* text;
};

/// Sole use of the database. Its changes are on disk once Commit returns, and undone otherwise.
class Transaction {
public:
    explicit Transaction(Database& database) : database(database), lock(database.mutex)
    {
        Run("BEGIN IMMEDIATE");
    }
    ~Transaction() { database.RollBack(); }

    template <class... Values>
    [[nodiscard]] Query Rows(Sql sql, const Values&... values)
    {
        return Query(database.Prepared(sql.text), values...);
    }

    /// Runs the statement to its end and returns how many rows it gave.
    template <class... Values>
    int Run(Sql sql, const Values&... values)
    {
        int rows = 0;
        for (Query query = Rows(sql, values...); query.Next();)
            ++rows;
        return rows;
    }

    void Commit() { Run("COMMIT"); }

private:
    Database& database;
    std::lock_guard<std::mutex> lock;
};

} // namespace Zolvan::Backend
