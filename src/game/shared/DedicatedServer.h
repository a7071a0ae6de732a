#pragma once

namespace Zolvan {

/// True in a process that was started as a server without a window. It will never have a player of
/// its own, so it may leave out what only a viewer needs. A headless host or client is not one.
bool IsDedicatedServer();

} // namespace Zolvan
