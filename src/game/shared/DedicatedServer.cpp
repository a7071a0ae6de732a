#include "game/shared/DedicatedServer.h"

#include "engine/core/Application.h"
#include "engine/core/CommandLine.h"

namespace Zolvan {

bool IsDedicatedServer()
{
    // With both flags the host comes first.
    return Application::IsBatchMode() && CommandLine::Has("-zolvan-server") &&
           !CommandLine::Has("-zolvan-host");
}

} // namespace Zolvan
