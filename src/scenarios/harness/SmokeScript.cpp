/*
 * Runs a test script beside a watcher for its deadline and turns the outcome into a log line and
 * an exit status. Failed checks and timed-out waits throw, and Play catches the exception. Play
 * and Watch can both call Finish, where the shared flag done lets only the first verdict count.
 */
#include "scenarios/harness/SmokeScript.h"

#include "engine/core/Application.h"

#include <filesystem>

namespace Zolvan {
namespace {

constexpr int FailedStatus = 2;
/// How late an answer or an effect may be, in real seconds.
constexpr double LatenessSeconds = 8;

} // namespace

void SmokeScript::Begin(SmokeSetup newSetup, std::string newMode)
{
    setup = std::move(newSetup);
    mode = std::move(newMode);
    if (setup.checkFormat.empty())
        setup.checkFormat = Prefix() + "CHECK {}";
    if (setup.deadline > 0)
        SetDeadline(setup.deadline);

    // A driver whose window is not in front would brake.
    Application::HoldFocus();
    script = Run(Play());
    Run(Watch());
}

Routine SmokeScript::Play()
{
    co_await NextFrame();
    try {
        Prepare();
        co_await Script();
    } catch (const std::exception& error) {
        failure = error.what();
        Log::Error("Smoke test failed: {}", failure);
        Finish(false);
    }
    // Setting done beforehand makes the Finish below return at once: no verdict is logged, the
    // application goes on running, and Watch ends.
    if (staysUp)
        done = true;
    Finish(true);
}

Routine SmokeScript::Watch()
{
    co_await Until([this] { return done || (deadline > 0 && Clock::Real() > deadline); });
    if (done)
        co_return;
    failure = "HARNESS_DEADLINE";
    Log::Error("Smoke test failed: {}", failure);
    for (const std::source_location& place : script.WaitingAt())
        Log::Error("    waiting at {}:{}",
                   std::filesystem::path(place.file_name()).filename().string(), place.line());
    if (!setup.deadlineFormat.empty())
        Log::Error("{}", Fill(setup.deadlineFormat, mode));
    Finish(false);
}

void SmokeScript::Finish(bool passed)
{
    // After a caught failure Play still reaches Finish(true), which returns here, so the failure
    // stands.
    if (std::exchange(done, true))
        return;
    // Logged before the script is stopped, while its steps are still in place.
    if (!passed)
        Guarded([this] { LogCircumstances(); });
    script.Stop();
    std::string detail;
    // Guarded, so that an error in OnVerdict cannot keep the verdict from being logged or the
    // application from quitting.
    Guarded([&] { detail = OnVerdict(passed); });
    Mark((passed ? "PASSED" : "FAILED") + detail);
    Application::Quit(passed ? 0 : FailedStatus);
}

void SmokeScript::Check(bool holds, std::string_view label)
{
    CheckQuietly(holds, label);
    ++checksPassed;
    lastCheck = label;
    Log::Info("{}", Fill(setup.checkFormat, label));
}

void SmokeScript::CheckQuietly(bool holds, std::string_view label) const
{
    if (!holds)
        throw std::runtime_error(Fill(setup.failureFormat, label));
}

Routine SmokeScript::Until(Condition condition, std::string label, double seconds)
{
    // Without a label there is no time limit here, and no check is counted.
    if (label.empty())
        co_return co_await Until(condition);

    const double end = Clock::Real() + seconds;
    while (!condition()) {
        // The condition is tested before the clock, so one that holds passes even after the time
        // is up.
        if (Clock::Real() > end)
            throw std::runtime_error(Fill(setup.timeoutFormat, label) + TimeoutDetail());
        co_await NextFrame();
    }
    Check(true, label);
}

Routine SmokeScript::CheckAfter(double seconds, Condition effect, std::string label)
{
    co_await Seconds(seconds);
    const double end = Clock::Real() + LatenessSeconds;
    bool holds = false;
    // With 0.4 seconds given, the effect is looked for from 0.4 up to about 8.4 seconds. Running
    // out of time ends the wait too, and Check then fails under the label.
    co_await Until([&] { return (holds = effect()) || Clock::Real() > end; });
    Check(holds, label);
}

Routine SmokeScript::AwaitRefusal(double seconds, Condition answered)
{
    const double end = Clock::Real() + LatenessSeconds;
    while (!answered()) {
        if (Clock::Real() > end)
            throw std::runtime_error("The server did not refuse the request after " + lastCheck);
        co_await NextFrame();
    }
    co_await Seconds(seconds); // Counted from the request, they could let the next come too early.
}

void SmokeScript::Mark(std::string_view event) const
{
    Log::Info("{}{}", Prefix(), event);
}

} // namespace Zolvan
