#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>

struct sqlite3;
struct sqlite3_stmt;

namespace Zolvan::Backend {

/// The service's SQLite file. All access goes through a Transaction.
class Database {
public:
    /// Creates the file, readable by its owner only, and the tables where they are missing. Throws
    /// for a file of a newer version.
    explicit Database(const std::string& path);

private:
    friend class Transaction;

    struct Release {
        void operator()(sqlite3* connection) const;
        void operator()(sqlite3_stmt* statement) const;
    };

    void Upgrade(const std::string& path);
    /// Statements are kept by the address of their text, which is always a literal.
    sqlite3_stmt* Prepared(const char* sql);
    void RunScript(const char* sql);
    void RollBack() noexcept;

    std::mutex mutex;
    std::unique_ptr<sqlite3, Release> connection;
    std::unordered_map<const char*, std::unique_ptr<sqlite3_stmt, Release>> statements;
};

} // namespace Zolvan::Backend
