#pragma once

#include "engine/core/Log.h"
#include "engine/scene/Component.h"
#include "scenarios/harness/SmokeSetup.h"

namespace Zolvan {

/// Runs one script against a deadline and gives the verdict: a line and the exit status, 0 or 2.
/// A step fails by throwing. The first verdict is final, and the steps' destructors run before it.
class SmokeScript : public Component {
public:
    using Condition = std::function<bool()>;

    /// The script starts in the next frame.
    void Begin(SmokeSetup newSetup, std::string newMode);

protected:
    virtual Routine Script() = 0;

    /// Called just before the verdict is logged. What it returns is appended to that line.
    virtual std::string OnVerdict(bool /*passed*/) { return {}; }
    /// Appended to the message of a wait that ran out.
    virtual std::string TimeoutDetail() const { return {}; }

    /// Logs the pass line, or fails the run.
    void Check(bool holds, std::string_view label);
    template <class T>
    void Check(const T& present, std::string_view label)
    {
        Check(bool(present), label);
    }

    /// Fails like `Check`, but says nothing when it holds.
    void CheckQuietly(bool holds, std::string_view label) const;

    /// A check that may take real seconds to come true. It costs no frame when it already holds.
    /// With an empty label it is no check, and only the deadline bounds it.
    Routine Until(Condition condition, std::string label, double seconds);
    /// Only the deadline bounds this one.
    static Wait Until(Condition condition) { return Zolvan::Until(std::move(condition)); }

    /// Sleeps for game seconds and then checks. An effect that is late, as on a busy machine, gets
    /// a few seconds more; so where the time is what the check is about, sleep and `Check`.
    Routine CheckAfter(double seconds, Condition effect, std::string label);

    /// Comes between a request and the check that it changed nothing, which a late request would
    /// pass too. Waits until the server's counter or notice has answered, then for game seconds.
    Routine AwaitRefusal(double seconds, Condition answered);

    /// Puts the values in the place of the format's "{}".
    static std::string Fill(const std::string& format, const auto&... values)
    {
        return fmt::format(fmt::runtime(format), values...);
    }

    /// Logs a line for the runner: `Mark("HOST_READY")`.
    void Mark(std::string_view event) const;
    std::string Prefix() const { return "ZOLVAN_" + setup.word + "_"; }

    /// The script may end without a verdict, and the process stays up: previews and fixture
    /// servers.
    void StayUp() { staysUp = true; }
    void Finish(bool passed);
    void SetDeadline(double secondsFromNow) { deadline = Clock::Real() + secondsFromNow; }

    bool Finished() const { return done; }
    int ChecksPassed() const { return checksPassed; }
    /// What failed the run; empty otherwise.
    const std::string& Failure() const { return failure; }

    SmokeSetup setup;
    std::string mode;

private:
    virtual void Prepare() {}
    /// Logs what else may explain a failure.
    virtual void LogCircumstances() const {}

    Routine Play();
    Routine Watch();

    RoutineHandle script;
    std::string failure;
    std::string lastCheck = "the start";
    double deadline = 0;
    int checksPassed = 0;
    bool staysUp = false;
    bool done = false;
};

} // namespace Zolvan
