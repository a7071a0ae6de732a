#pragma once

#include <optional>
#include <string>

/// The process's environment variables.
namespace Zolvan::Environment {

/// A variable that exists but is empty gives an empty string.
std::optional<std::string> Get(const char* name);

/// Empty when the variable is missing or is not a whole number.
std::optional<int> GetInt(const char* name);

} // namespace Zolvan::Environment
