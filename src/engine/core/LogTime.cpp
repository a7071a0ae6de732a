/*
 * Prints the current UTC time straight into the caller's buffer, 21 characters for a four-digit
 * year, with no terminating zero.
 */
#include "engine/core/LogTime.h"

#include "engine/core/DateTime.h"

#include <fmt/format.h>

#include <ctime>

namespace Zolvan::Log {

char* PrintTime(char* out)
{
    const DateTime now = DateTime::FromUnix(std::time(nullptr));
    return fmt::format_to(out, "{:04}-{:02}-{:02}T{:02}:{:02}:{:02}Z ", now.year, now.month,
                          now.day, now.hour, now.minute, now.second);
}

} // namespace Zolvan::Log
