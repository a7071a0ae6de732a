/*
 * Copies values out of the process environment, so a missing variable stays distinct from an empty
 * one until GetInt parses both as text.
 */
#include "engine/core/Environment.h"

#include "engine/core/Text.h"

#include <cstdlib>

namespace Zolvan::Environment {

std::optional<std::string> Get(const char* name)
{
    const char* value = std::getenv(name);
    return value ? std::optional<std::string>(value) : std::nullopt;
}

std::optional<int> GetInt(const char* name)
{
    return Text::ParseInt(Get(name).value_or(""));
}

} // namespace Zolvan::Environment
