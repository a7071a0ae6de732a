/*
 * Carries one run of a prepared statement from binding its values, through stepping over its rows,
 * to the reset that readies it for the next run.
 */
#include "backend/storage/Query.h"

#include <sqlite3.h>

#include <stdexcept>

namespace Zolvan::Backend {

Query::~Query()
{
    // Until the reset, an unfinished read would keep its snapshot open.
    sqlite3_reset(statement);
    sqlite3_clear_bindings(statement);
}

bool Query::Next()
{
    const int result = sqlite3_step(statement);
    Check(result);
    return result == SQLITE_ROW;
}

int64_t Query::Integer(int column) const
{
    return sqlite3_column_int64(statement, column);
}

std::string Query::Text(int column) const
{
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
    // The length is asked for after the text, since fetching the text may convert the value.
    return text ? std::string(text, sqlite3_column_bytes(statement, column)) : std::string();
}

void Query::Bind(int64_t value)
{
    // Parameters count from 1, columns from 0.
    Check(sqlite3_bind_int64(statement, ++boundValues, value));
}

void Query::Bind(std::string_view value)
{
    // A null pointer would bind NULL instead of the empty text.
    const char* text = value.empty() ? "" : value.data();
    // TRANSIENT makes SQLite copy the text, so the caller's may end before the query does.
    Check(sqlite3_bind_text64(statement, ++boundValues, text, value.size(), SQLITE_TRANSIENT,
                              SQLITE_UTF8));
}

void Query::Check(int result) const
{
    if (result != SQLITE_OK && result != SQLITE_ROW && result != SQLITE_DONE)
        throw std::runtime_error(sqlite3_errmsg(sqlite3_db_handle(statement)));
}

} // namespace Zolvan::Backend
