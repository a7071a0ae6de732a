#pragma once

namespace Zolvan::Log {

/// Prints what every line begins with, "2030-12-31T07:05:00Z ", and returns its end. Allocates
/// nothing, since a crash is logged from a signal handler.
char* PrintTime(char* out);

} // namespace Zolvan::Log
