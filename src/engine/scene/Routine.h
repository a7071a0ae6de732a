#pragma once

#include "engine/core/Ref.h"

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <source_location>
#include <vector>

namespace Zolvan {

/// Where one routine of a chain stands.
struct RoutinePlace {
    std::source_location line;
    const RoutinePlace* caller = nullptr;
};

/// A chain of nested routines and what its innermost one is waiting for.
struct RoutineState {
    std::coroutine_handle<> innermost;
    const RoutinePlace* place = nullptr; ///< Of the innermost.
    std::function<bool()> due;           ///< Empty: the next frame.
    bool atEndOfFrame = false;
};

/// What a routine can `co_await`. A condition is asked once a frame; if it throws, the routine
/// does.
class [[nodiscard]] Wait {
public:
    Wait(std::function<bool()> due, bool mayPassAtOnce, bool atEndOfFrame = false);

    bool await_ready() { return mayPassAtOnce && due(); }

    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> routine,
                       std::source_location line = std::source_location::current())
    {
        routine.promise().place.line = line;
        routine.promise().chain->place = &routine.promise().place;
        Park(*routine.promise().chain, routine);
    }

    void await_resume() const;

private:
    void Park(RoutineState& chain, std::coroutine_handle<> routine);

    std::function<bool()> due;
    std::exception_ptr failure;
    bool mayPassAtOnce;
    bool atEndOfFrame;
};

Wait NextFrame();

/// After this frame has been drawn, or would have been.
Wait EndOfFrame();

/// Game time. Always at least a frame.
Wait Seconds(double seconds);
Wait RealSeconds(double seconds);

/// Costs no frame when the condition already holds.
Wait Until(std::function<bool()> condition);

struct PromiseBase {
    struct ReturnToCaller {
        std::coroutine_handle<> caller;

        bool await_ready() noexcept { return false; }
        std::coroutine_handle<> await_suspend(std::coroutine_handle<>) noexcept { return caller; }
        void await_resume() noexcept {}
    };

    RoutineState* chain = nullptr;
    RoutinePlace place;
    std::coroutine_handle<> caller = std::noop_coroutine();
    std::exception_ptr failure;

    std::suspend_always initial_suspend() noexcept { return {}; }
    ReturnToCaller final_suspend() noexcept { return {caller}; }
    void unhandled_exception() { failure = std::current_exception(); }
};

template <class T>
struct PromiseOf : PromiseBase {
    std::optional<T> result;

    void return_value(T value) { result.emplace(std::move(value)); }
    T Take() { return std::move(*result); }
};

template <>
struct PromiseOf<void> : PromiseBase {
    void return_void() {}
    void Take() {}
};

/// A coroutine that yields a T. It does nothing until it is awaited or given to `Run`; then it runs
/// at once up to its first wait. Take parameters by value, and do not write one as a lambda with
/// captures unless it is awaited where it is made: the captures die with the lambda.
template <class T>
class [[nodiscard]] Task {
public:
    struct promise_type : PromiseOf<T> {
        Task get_return_object()
        {
            return Task(std::coroutine_handle<promise_type>::from_promise(*this));
        }
    };

    Task() = default;
    Task(Task&& other) noexcept : frame(std::exchange(other.frame, nullptr)) {}
    Task& operator=(Task other) noexcept
    {
        std::swap(frame, other.frame);
        return *this;
    }
    ~Task()
    {
        if (frame)
            frame.destroy();
    }

    bool await_ready() const { return false; }

    template <class Promise>
    std::coroutine_handle<>
    await_suspend(std::coroutine_handle<Promise> caller,
                  std::source_location line = std::source_location::current())
    {
        caller.promise().place.line = line;
        frame.promise().place.caller = &caller.promise().place;
        frame.promise().chain = caller.promise().chain;
        frame.promise().caller = caller;
        return frame;
    }

    T await_resume()
    {
        if (frame.promise().failure)
            std::rethrow_exception(frame.promise().failure);
        return frame.promise().Take();
    }

private:
    friend class RunningRoutine;

    explicit Task(std::coroutine_handle<promise_type> frame) : frame(frame) {}

    std::coroutine_handle<promise_type> frame;
};

using Routine = Task<void>;

class RunningRoutine;

/// Names a started routine. Dropping the handle leaves the routine running.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::weak_ptr<RunningRoutine> routine) : routine(std::move(routine)) {}

    bool Running() const;

    /// The `co_await`s at which the routine and those nested in it stand, innermost first. Empty
    /// unless it is waiting.
    std::vector<std::source_location> WaitingAt() const;

    /// Runs the routine's destructors at once or, if it is executing, at its next wait.
    void Stop();

private:
    std::weak_ptr<RunningRoutine> routine;
};

namespace Routines {

/// The routine ends with its owner. An exception that leaves it is logged.
RoutineHandle Run(const Tracked& owner, Routine routine);
void StopAll(const Tracked& owner);

/// For the frame loop.
void ResumeDue(bool endOfFrame);
void StopEverything();

} // namespace Routines
} // namespace Zolvan
