#pragma once

#include <string>

namespace Zolvan::CallStack {

/// The callers' offsets in the executable, innermost first. `addr2line -Cfipe EXECUTABLE OFFSET...`
/// turns them into source lines.
std::string Describe();

/// Makes a fatal signal write such a line to standard error before the process dies.
void PrintOnCrash();

} // namespace Zolvan::CallStack
