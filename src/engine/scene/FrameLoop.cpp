/*
 * Runs the program frame by frame: each step raises the phase events, with component callbacks,
 * routines and destruction at fixed places between them. Run repeats steps, sleeps to hold the
 * rate, and clears everything on quitting. Phase times gather during a frame and are published at
 * its end.
 */
#include "engine/scene/FrameLoop.h"

#include "engine/core/Application.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/SceneLoader.h"

#include <chrono>
#include <thread>

namespace Zolvan::FrameLoop {
namespace {

using SteadyClock = std::chrono::steady_clock;
using Duration = std::chrono::duration<double>;

constexpr int HurriedFrameRate = 250;

struct Loop {
    struct Phase {
        Event<> event;
        double seconds = 0;
        double lastSeconds = 0;
    };

    std::array<Phase, size_t(FramePhase::Count)> phases;
    double lastFrameSeconds = 0;
    bool hurried = false;
};

Loop& TheLoop()
{
    static Loop& loop = *new Loop; // Systems may unsubscribe from their static destructors.
    return loop;
}

void RunPhase(FramePhase which)
{
    Loop::Phase& phase = TheLoop().phases[size_t(which)];
    const auto start = SteadyClock::now();
    phase.event.Raise();
    // Added up, because the physics phase can run several times in a frame, or not at all.
    phase.seconds += Duration(SteadyClock::now() - start).count();
}

} // namespace

Event<>& On(FramePhase phase)
{
    return TheLoop().phases[size_t(phase)].event;
}

void Hurry()
{
    TheLoop().hurried = true;
}

void Step()
{
    const auto start = SteadyClock::now();
    Clock::BeginFrame();
    RunPhase(FramePhase::Input);
    RunPhase(FramePhase::NetworkIn);
    SceneLoader::Instance().Advance();
    // Catches up on the steps that are due before the frame's own callbacks run.
    while (Clock::NextPhysicsStep()) {
        Lifecycle::RunPhysicsStep();
        RunPhase(FramePhase::Physics);
    }
    RunPhase(FramePhase::Update);
    Lifecycle::RunFrame();
    Routines::ResumeDue(false);
    Lifecycle::RunLate();
    Lifecycle::DestroyDue();
    RunPhase(FramePhase::Layout);
    RunPhase(FramePhase::Draw);
    Routines::ResumeDue(true);
    RunPhase(FramePhase::Present);
    // Takes what was marked for destruction since the first pass, such as by end-of-frame
    // routines.
    Lifecycle::DestroyDue();
    RunPhase(FramePhase::NetworkOut);
    // Memory goes last, so pointers to destroyed components hold until the frame's work is over.
    Lifecycle::FreeDestroyed();

    for (Loop::Phase& phase : TheLoop().phases)
        phase.lastSeconds = std::exchange(phase.seconds, 0);
    // Taken before Run sleeps, so the wait does not count.
    TheLoop().lastFrameSeconds = Duration(SteadyClock::now() - start).count();
}

int Run()
{
    auto due = SteadyClock::now();
    while (!Application::ShouldQuit()) {
        Step();
        if (Application::TargetFrameRate() == 0)
            continue;

        // Reading clears the request, so a hurry lasts one frame: 4 ms at 250 per second.
        const bool hurried = std::exchange(TheLoop().hurried, false);
        const int rate = hurried ? HurriedFrameRate : Application::TargetFrameRate();

        // Frames keep to a grid, so that oversleeping does not lower the rate; a late one moves it.
        due += std::chrono::duration_cast<SteadyClock::duration>(Duration(1.0 / rate));
        // At 50 per second, waking at 103 ms for a due time of 100 still aims for 120; work that
        // ends at 130 moves the grid to 130.
        due = std::max(due, SteadyClock::now());
        std::this_thread::sleep_until(due);
    }
    // Raised before the teardown, so listeners still find the scenes in place.
    Application::Quitting().Raise();
    Clear();
    return Application::ExitStatus();
}

void Clear()
{
    SceneLoader::Instance().Clear();
    Routines::StopEverything();
    Lifecycle::DestroyDue();
    Lifecycle::FreeDestroyed();
}

double LastFrameSeconds()
{
    return TheLoop().lastFrameSeconds;
}

double LastPhaseSeconds(FramePhase phase)
{
    return TheLoop().phases[size_t(phase)].lastSeconds;
}

} // namespace Zolvan::FrameLoop
