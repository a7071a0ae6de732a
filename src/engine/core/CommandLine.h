#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Zolvan::CommandLine {

/// Without the program's own name.
void Set(std::vector<std::string> arguments);
const std::vector<std::string>& Arguments();

bool Has(std::string_view flag);

/// The argument that follows the flag.
std::optional<std::string> After(std::string_view flag);

} // namespace Zolvan::CommandLine
