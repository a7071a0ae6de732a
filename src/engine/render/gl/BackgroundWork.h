#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace Zolvan {

/// Threads that start jobs in the order given. Jobs not yet started are dropped with it.
class BackgroundWork {
public:
    explicit BackgroundWork(int threadCount);
    ~BackgroundWork();

    /// An exception that leaves the job is logged.
    void Add(std::function<void()> job);
    bool Busy() const;
    void WaitUntilIdle() const;

private:
    void Work();

    mutable std::mutex guard;
    mutable std::condition_variable changed;
    std::deque<std::function<void()>> waiting;
    int unfinished = 0;
    bool stopping = false;
    std::vector<std::thread> threads;
};

} // namespace Zolvan
