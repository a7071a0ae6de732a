#include "game/shared/DedicatedServer.h"

#include "engine/core/Application.h"
#include "engine/core/CommandLine.h"

namespace Zolvan {

bool IsDedicatedServer()
{
    static const bool dedicated = Application::IsBatchMode() && CommandLine::Has("-zolvan-server");
    return dedicated;
}

} // namespace Zolvan
