/*
 * Holds the state of the whole process, such as focus, frame rate and exit status, behind free
 * functions. Quit and the signal handler only leave a mark that a quit is wanted. The frame loop
 * collects it through ShouldQuit, which lets the QuitRequested handlers refuse.
 */
#include "engine/core/Application.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdlib>

namespace Zolvan::Application {
namespace {

using SteadyClock = std::chrono::steady_clock;

/// No frame, and no teardown, takes this long unless something hangs.
constexpr auto StuckAfter = std::chrono::seconds(5);
constexpr auto Never = SteadyClock::time_point::max();

BuildInfo buildInfo;
int exitStatus = EXIT_SUCCESS;
/// When the first signal came that the frame loop has not answered by going on to another frame.
std::atomic<SteadyClock::time_point> unansweredSince = Never;
std::atomic<bool> signalled = false;
int targetFrameRate = 60;
bool batchMode = true;
bool hasFocus = true;
bool focusHeld = false;
bool quitAsked = false;

void OnQuitSignal(int number)
{
    signalled = true;
    const auto now = SteadyClock::now();
    auto first = Never;
    // The first signal stores its time; for later ones the failed exchange loads that time into
    // `first`. After one at 10 s, another at 12 s is ignored and one at 15 s goes on below.
    if (unansweredSince.compare_exchange_strong(first, now) || now - first < StuckAfter)
        return;
    // With the default action back, the process dies of the signal itself, and its parent can see
    // that.
    std::signal(number, SIG_DFL);
    std::raise(number);
}

} // namespace

const BuildInfo& Build()
{
    return buildInfo;
}
void SetBuild(BuildInfo build)
{
    buildInfo = std::move(build);
}
bool IsBatchMode()
{
    return batchMode;
}
void SetBatchMode(bool batch)
{
    batchMode = batch;
}
bool IsFocused()
{
    return hasFocus;
}

void SetFocused(bool focused)
{
    focused |= focusHeld;
    // Raises the event only on a change.
    if (std::exchange(hasFocus, focused) != focused)
        FocusChanged().Raise(focused);
}

void HoldFocus()
{
    focusHeld = true;
    SetFocused(true);
}

Event<bool>& FocusChanged()
{
    static Event<bool> event;
    return event;
}

Event<bool>& PauseChanged()
{
    static Event<bool> event;
    return event;
}

int TargetFrameRate()
{
    return targetFrameRate;
}
void SetTargetFrameRate(int framesPerSecond)
{
    // A negative rate becomes 0, which means no limit.
    targetFrameRate = std::max(framesPerSecond, 0);
}

void Quit(int status)
{
    if (exitStatus == EXIT_SUCCESS)
        exitStatus = status;
    quitAsked = true;
}

void QuitOnSignals()
{
    for (const int number : {SIGINT, SIGTERM})
        std::signal(number, OnQuitSignal);
    // Whoever started the process with it ignored, as nohup does, wants it to outlive the terminal.
    if (std::signal(SIGHUP, SIG_IGN) != SIG_IGN)
        std::signal(SIGHUP, OnQuitSignal);
    // Writing to a closed pipe or socket then fails with an error instead of ending the process.
    std::signal(SIGPIPE, SIG_IGN);
}

Event<bool&>& QuitRequested()
{
    static Event<bool&> event;
    return event;
}

Event<>& Quitting()
{
    static Event<> event;
    return event;
}

bool ShouldQuit()
{
    quitAsked |= signalled.exchange(false);
    // Cleared before the handlers run, so a Quit from one of them counts as a new request.
    if (!std::exchange(quitAsked, false))
        return false;
    bool refused = false;
    QuitRequested().Raise(refused);
    // After a grant the time is kept, so that a later signal can still end a teardown that hangs.
    if (refused)
        unansweredSince = Never;
    return !refused;
}

int ExitStatus()
{
    return exitStatus;
}

} // namespace Zolvan::Application
