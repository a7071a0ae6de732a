/*
 * Keeps the arguments given to Set and finds flags by comparing whole words, so `--flag=value`
 * does not match `--flag`.
 */
#include "engine/core/CommandLine.h"

#include <algorithm>

namespace Zolvan::CommandLine {
namespace {

std::vector<std::string> words;

} // namespace

void Set(std::vector<std::string> arguments)
{
    words = std::move(arguments);
}

const std::vector<std::string>& Arguments()
{
    return words;
}

bool Has(std::string_view flag)
{
    return std::ranges::find(words, flag) != words.end();
}

std::optional<std::string> After(std::string_view flag)
{
    const auto found = std::ranges::find(words, flag);
    // The distance is 0 for a missing flag and 1 for one in last place.
    if (words.end() - found < 2)
        return std::nullopt;
    return found[1];
}

} // namespace Zolvan::CommandLine
