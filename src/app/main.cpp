#include "app/Flavour.h"
#include "app/PictureTool.h"
#include "app/Usage.h"
#include "content/Content.h"
#include "content/session/SessionContent.h"
#include "engine/audio/AudioMixer.h"
#include "engine/core/Application.h"
#include "engine/core/CallStack.h"
#include "engine/core/CommandLine.h"
#include "engine/core/Log.h"
#include "engine/os/Device.h"
#include "engine/os/Window.h"
#include "engine/render/Graphics.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Ui.h"
#include "engine/ui/text/Typeface.h"
#include "game/world/graphics/CityGraphics.h"
#include "hud/devtools/DevelopmentDiagnostics.h"
#include "scenarios/Scenarios.h"

#include <cstdio>
#include <future>
#include <malloc.h>

namespace Zolvan {
namespace {

constexpr int MiB = 1 << 20;

/// With no picture to keep smooth, a process can attach a scene in a few large slices.
constexpr double HeadlessSceneBudgetSeconds = 0.012;

void OpenWindow()
{
    // A software renderer takes and frees its large buffers in every frame.
    mallopt(M_TRIM_THRESHOLD, 512 * MiB);
    mallopt(M_MMAP_THRESHOLD, 32 * MiB);

    int width = 1280;
    int height = 720;
    if (const auto size = CommandLine::After("--size"))
        if (std::sscanf(size->c_str(), "%5dx%5d", &width, &height) != 2 || width < 1 || height < 1)
            throw std::runtime_error("--size takes WIDTHxHEIGHT, such as 1920x1080.");

    // Finding the fonts means reading many files, which would delay the first picture.
    std::future<void> fonts = std::async(std::launch::async, Typeface::Load);
    Window::Open("Zolvan", width, height);
    Graphics::Start();
    fonts.get();
}

void CloseWindow()
{
    if (!Window::IsOpen())
        return;
    Graphics::Stop();
    Window::Close();
}

int TakePictures()
{
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("ZOLVAN_DRAW", "pictures", 1);
    OpenWindow();
    RegisterContent();
    return RunPictureTool();
}

int Play()
{
    std::unique_ptr<AudioMixer> speakers;
    if (Application::IsBatchMode()) {
        Scenes::SetFrameBudget(HeadlessSceneBudgetSeconds);
    } else {
        if (!CommandLine::Has("-noaudio"))
            speakers = AudioMixer::Open(AudioMixer::Output::Speakers);
        OpenWindow();
    }
    Ui::Install();
    CityGraphics::Boot();

    RegisterContent();
    Scenes::SetActive(Scenes::LoadNow(StartSceneName));
    DevelopmentDiagnostics::Install();
    Scenarios::Start();

    const int status = FrameLoop::Run();
    CloseWindow(); // Before the speakers, which wait for the sound server.
    return status;
}

} // namespace
} // namespace Zolvan

int main(int argc, char** argv)
{
    using namespace Zolvan;

    CommandLine::Set({argv + 1, argv + argc});
    Application::SetBuild({BuildFlavour.development, BuildFlavour.mayServe, ZOLVAN_VERSION,
                           ZOLVAN_BACKEND_URL, ZOLVAN_GAME_HOST});
    if (CommandLine::Has("--help")) {
        PrintUsage();
        return 0;
    }

    // Scenes are built on short-lived threads, each of which would otherwise keep its own heap.
    mallopt(M_ARENA_MAX, 2);
    Application::SetBatchMode(CommandLine::Has("--headless"));
    Application::QuitOnSignals();
    CallStack::PrintOnCrash();
    if (BuildFlavour.development && CommandLine::Has("--phone"))
        Device::PretendToBePhone(true);

    int status = 1;
    try {
        status =
            BuildFlavour.development && CommandLine::Has("--picture") ? TakePictures() : Play();
    } catch (const std::exception& failure) {
        Log::Error("Zolvan cannot start: {}", failure.what());
    }
    CloseWindow();
    return status;
}
