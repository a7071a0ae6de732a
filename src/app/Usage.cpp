#include "app/Usage.h"

#include "engine/core/Application.h"
#include "scenarios/harness/SmokeRegistry.h"

#include <fmt/format.h>

namespace Zolvan {

void PrintUsage()
{
    const BuildInfo& build = Application::Build();
    fmt::print("Zolvan {}\n\n"
               "  --size WIDTHxHEIGHT  the window's first size; 1280x720 by default\n"
               "  --headless           batch mode: no window and no sound\n"
               "  -noaudio             no sound\n"
               "  --help               this list\n",
               build.version);
    if (build.mayServe)
        fmt::print("\nWith GAME_SERVER_CREDENTIAL set:\n"
                   "  -zolvan-server       start a dedicated server\n"
                   "  -zolvan-host         start a server and play on it\n"
                   "  -zolvan-room-map     serve the starter room instead of the city\n"
                   "  -zolvan-legacy-map   serve the prototype map instead of the city\n");
    if (!build.development)
        return;
    fmt::print("\n  --phone              behave as on a phone\n"
               "\nSmoke tests, most followed by a mode word; ./test NAME plays whole runs:\n");
    for (const std::string& flag : SmokeRegistry::Flags())
        fmt::print("  {}\n", flag);
}

} // namespace Zolvan
