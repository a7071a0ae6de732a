#pragma once

#include <cstdint>
#include <string>
#include <string_view>

struct sqlite3_stmt;

namespace Zolvan::Backend {

/// One run of a prepared statement. The database keeps the statement; this resets it when done.
class Query {
public:
    template <class... Values>
    explicit Query(sqlite3_stmt* statement, const Values&... values) : statement(statement)
    {
        (Bind(values), ...);
    }
    Query(const Query&) = delete;
    Query& operator=(const Query&) = delete;
    ~Query();

    /// Moves to the next row; false when there is none.
    bool Next();

    int64_t Integer(int column) const;
    /// Empty for NULL.
    std::string Text(int column) const;

private:
    void Bind(int64_t value);
    void Bind(std::string_view value);
    void Check(int result) const;

    sqlite3_stmt* statement;
    int boundValues = 0;
};

} // namespace Zolvan::Backend
