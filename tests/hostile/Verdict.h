#pragma once

#include <fmt/format.h>

#include <cstdio>
#include <cstdlib>

namespace Zolvan::Hostile {

/// Ends the process in the way that makes the fuzzer keep the input.
[[noreturn]] inline void Fault(std::string_view what)
{
    fmt::print(stderr, "ZOLVAN_HOSTILE_FAULT {}\n", what);
    std::abort();
}

} // namespace Zolvan::Hostile
