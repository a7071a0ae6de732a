/*
 * Prints the help text in blocks, leaving out what the running build does not offer. The facts
 * come from Application::Build, so main sets them before it looks for "--help". The smoke test
 * flags are read from their registry and need no upkeep here.
 */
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
    // Serving and development are separate flags, so a build may show this block and still end at
    // the return below.
    if (build.mayServe)
        fmt::print("\nWith GAME_SERVER_CREDENTIAL set:\n"
                   "  -zolvan-server       start a dedicated server\n"
                   "  -zolvan-host         start a server and play on it\n"
                   "  -zolvan-room-map     serve the starter room instead of the city\n"
                   "  -zolvan-legacy-map   serve the prototype map instead of the city\n");
    if (!build.development)
        return;
    fmt::print("\n  --phone              behave as on a phone\n"
               "\nPictures without playing. Each --picture FILE (.png or .jpg) shows the options "
               "before it:\n"
               "  --template NAME      a template on a plain floor; several stand in a row\n"
               "  --scene NAME         a scene; with neither, the city around the eye\n"
               "  --eye X,Y,Z  --at X,Y,Z  --fov DEGREES  --hour 0..24\n"
               "  --season spring|summer|autumn|winter  --weather sun|rain|snow\n"
               "  --graphics performance|balanced|beautiful\n"
               "\nSmoke tests, most followed by a mode word; ./test NAME plays whole runs:\n");
    // Registered tests appear by themselves; the mode words that may follow a flag are not listed.
    for (const std::string& flag : SmokeRegistry::Flags())
        fmt::print("  {}\n", flag);
}

} // namespace Zolvan
