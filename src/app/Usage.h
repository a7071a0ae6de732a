#pragma once

namespace Zolvan {

/// Lists the flags that this build understands.
void PrintUsage();

} // namespace Zolvan
