#pragma once

namespace Zolvan::Scenarios {

/// Silences a test process and starts each smoke test whose flag is on the command line.
/// Call it once, after the start scene has loaded.
void Start();

} // namespace Zolvan::Scenarios
