#pragma once

/// Mesa's llvmpipe, which draws on the processor where there is no GPU.
namespace Zolvan::SoftwareRasteriser {

/// Whether it serves the current context.
bool InUse();

/// It frees the fence of a finished pass while one of its own threads may still hold the fence's
/// mutex. That thread then writes into freed memory, and a later allocation crashes. So from now
/// on, destroying a mutex waits for the thread that holds it.
void MendFences();

} // namespace Zolvan::SoftwareRasteriser
