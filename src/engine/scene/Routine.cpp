/*
 * Runs coroutines over many frames. Run puts a routine in a shared list and resumes it at once;
 * each wait then parks its handle and condition in the chain's state, where ResumeDue finds them.
 * Frames are destroyed only when none of the routine's code is executing, and the list is cleaned
 * after the pass. The list has no lock, so all of this belongs on one thread.
 */
#include "engine/scene/Routine.h"

#include "engine/core/Clock.h"
#include "engine/core/Guarded.h"

#include <vector>

namespace Zolvan {

/// A started routine with everything nested in it.
class RunningRoutine {
public:
    RunningRoutine(Lifeline owner, Routine routine)
        : owner(std::move(owner)), root(std::move(routine))
    {
        // Nested tasks copy this pointer, so the object must keep its address; the list therefore
        // holds it by shared pointer.
        root.frame.promise().chain = &chain;
        chain.innermost = root.frame;
    }

    bool Over() const { return stopped || !owner.Alive(); }
    bool BelongsTo(const Tracked& candidate) const { return owner == candidate.Life(); }

    const RoutinePlace* Place() const { return Over() || executing ? nullptr : chain.place; }

    void Resume()
    {
        Execute([this] { chain.innermost.resume(); });
        parkedInFrame = Clock::FrameCount();
    }

    void ResumeIfDue(bool endOfFrame)
    {
        if (Over() || chain.atEndOfFrame != endOfFrame)
            return;
        // A routine parked in frame 7 is passed over until frame 8. The pass at the end of the
        // frame is exempt, so EndOfFrame can still end in frame 7.
        if (!endOfFrame && parkedInFrame == Clock::FrameCount())
            return;
        bool due = true;
        if (chain.due)
            Execute([&] { due = chain.due(); });
        // The condition may itself have stopped the routine, and then the innermost handle refers
        // to a destroyed frame.
        if (due && !Over())
            Resume();
    }

    void Stop()
    {
        stopped = true;
        // During execution only the mark is set, and Execute calls Stop again afterwards. The
        // assignment swaps the frame out before destroying it, so a destructor that calls Stop
        // finds root already empty.
        if (!executing)
            root = {};
    }

private:
    /// Code of the routine may stop it or destroy its owner; its frames must outlast that code.
    void Execute(const auto& code)
    {
        executing = true;
        code();
        executing = false;
        const bool finished = root.frame.done();
        // Rethrows, inside the guard, an exception that escaped the routine.
        if (finished)
            Guarded([this] { root.await_resume(); });
        if (finished || Over())
            Stop();
    }

    Lifeline owner;
    RoutineState chain;
    // Declared after chain and so destroyed before it: the frames point into chain.
    Routine root;
    int64_t parkedInFrame = 0;
    bool executing = false;
    bool stopped = false;
};

namespace {

std::vector<std::shared_ptr<RunningRoutine>>& Running()
{
    // Never destroyed: frames that are left at exit may refer to statics that have gone.
    static auto& running = *new std::vector<std::shared_ptr<RunningRoutine>>;
    return running;
}

/// By index, since a routine's destructors may start others.
void StopWhere(const auto& condition)
{
    for (size_t i = 0; i < Running().size(); ++i)
        if (RunningRoutine& routine = *Running()[i]; condition(routine))
            routine.Stop();
}

void ForgetFinished()
{
    // Frees the frames here, by index, so that their destructors do not start routines while the
    // erase below shifts the list.
    StopWhere([](const RunningRoutine& routine) { return routine.Over(); });
    std::erase_if(Running(), [](const auto& routine) { return routine->Over(); });
}

} // namespace

Wait::Wait(std::function<bool()> due, bool mayPassAtOnce, bool atEndOfFrame)
    : due(std::move(due)), mayPassAtOnce(mayPassAtOnce), atEndOfFrame(atEndOfFrame)
{
}

void Wait::Park(RoutineState& chain, std::coroutine_handle<> routine)
{
    chain.innermost = routine;
    chain.atEndOfFrame = atEndOfFrame;
    chain.due = nullptr;
    if (!due)
        return;
    chain.due = [this] {
        try {
            return due();
        } catch (...) {
            // Counts as due, so that the routine resumes and await_resume throws this at its
            // co_await.
            failure = std::current_exception();
            return true;
        }
    };
}

void Wait::await_resume() const
{
    if (failure)
        std::rethrow_exception(failure);
}

Wait NextFrame()
{
    return {nullptr, false};
}

Wait EndOfFrame()
{
    return {nullptr, false, true};
}

Wait Seconds(double seconds)
{
    // The end is fixed when the wait is made, not when it is awaited: Seconds(2) made at 10.0 is
    // due from 12.0 on.
    return {[end = Clock::Game() + seconds] { return Clock::Game() >= end; }, false};
}

Wait RealSeconds(double seconds)
{
    return {[end = Clock::Real() + seconds] { return Clock::Real() >= end; }, false};
}

Wait Until(std::function<bool()> condition)
{
    return {std::move(condition), true};
}

bool RoutineHandle::Running() const
{
    const auto running = routine.lock();
    return running && !running->Over();
}

std::vector<std::source_location> RoutineHandle::WaitingAt() const
{
    std::vector<std::source_location> lines;
    const auto running = routine.lock();
    for (auto* place = running ? running->Place() : nullptr; place; place = place->caller)
        lines.push_back(place->line);
    return lines;
}

void RoutineHandle::Stop()
{
    if (const auto running = routine.lock())
        running->Stop();
}

RoutineHandle Routines::Run(const Tracked& owner, Routine routine)
{
    if (!owner.Life().Alive())
        return {};
    const auto running = std::make_shared<RunningRoutine>(owner.Life(), std::move(routine));
    Running().push_back(running);
    // Listed before it first runs, so that StopAll finds it even when called from its own first
    // stretch.
    running->Resume();
    return RoutineHandle(running);
}

void Routines::StopAll(const Tracked& owner)
{
    StopWhere([&owner](const RunningRoutine& routine) { return routine.BelongsTo(owner); });
}

void Routines::ResumeDue(bool endOfFrame)
{
    // The count is taken beforehand, so routines started during the pass are not visited until the
    // next one.
    for (size_t i = 0, count = Running().size(); i < count; ++i)
        Running()[i]->ResumeIfDue(endOfFrame);
    ForgetFinished();
}

void Routines::StopEverything()
{
    StopWhere([](const RunningRoutine&) { return true; });
    ForgetFinished();
}

} // namespace Zolvan
