#include "app/Flavour.h"
#include "content/Content.h"
#include "content/session/SessionContent.h"
#include "engine/core/Application.h"
#include "engine/core/CallStack.h"
#include "engine/core/CommandLine.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"

using namespace Zolvan;

int main(int argc, char** argv)
{
    CommandLine::Set({argv + 1, argv + argc});
    Application::SetBuild({BuildFlavour.development, BuildFlavour.mayServe, ZOLVAN_VERSION,
                           ZOLVAN_BACKEND_URL, ZOLVAN_GAME_HOST});
    Application::SetBatchMode(CommandLine::Has("--headless"));
    Application::QuitOnSignals();
    CallStack::PrintOnCrash();
    RegisterContent();
    Scenes::SetActive(Scenes::LoadNow(StartSceneName));
    return FrameLoop::Run();
}
