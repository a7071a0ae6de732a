#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace Zolvan::Backend {

/// A few threads that take jobs in turn from a queue of bounded length.
class Workers {
public:
    Workers(size_t threadCount, size_t maximumWaiting);

    /// False when the queue is full. A job must not throw.
    [[nodiscard]] bool TryAdd(std::function<void()> job);

private:
    void Work(std::stop_token stop);

    const size_t maximumWaiting;
    std::mutex mutex;
    std::condition_variable_any added;
    std::deque<std::function<void()>> waiting;
    std::vector<std::jthread> threads; ///< Last, so that they end first.
};

} // namespace Zolvan::Backend
