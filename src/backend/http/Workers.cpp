/*
 * Runs jobs in the order of their arrival on a fixed set of threads, which share one queue under a
 * mutex and release it while a job runs.
 */
#include "backend/http/Workers.h"

namespace Zolvan::Backend {

Workers::Workers(size_t threadCount, size_t maximumWaiting) : maximumWaiting(maximumWaiting)
{
    while (threads.size() < threadCount)
        threads.emplace_back([this](std::stop_token stop) { Work(stop); });
}

bool Workers::TryAdd(std::function<void()> job)
{
    const std::lock_guard lock(mutex);
    if (waiting.size() >= maximumWaiting)
        return false;
    waiting.push_back(std::move(job));
    added.notify_one();
    return true;
}

void Workers::Work(std::stop_token stop)
{
    std::unique_lock lock(mutex);
    // After a stop request this still returns true while jobs are left, so the queue is emptied
    // before the threads end.
    while (added.wait(lock, stop, [this] { return !waiting.empty(); })) {
        const std::function<void()> job = std::move(waiting.front());
        waiting.pop_front();
        lock.unlock();
        job();
        lock.lock();
    }
}

} // namespace Zolvan::Backend
