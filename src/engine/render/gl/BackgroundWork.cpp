/*
 * Runs queued jobs on a fixed number of threads, with one mutex over all shared state and one
 * condition for every change to it. Add queues and counts a job; Work takes it, runs it unlocked
 * and then counts it off.
 */
#include "engine/render/gl/BackgroundWork.h"

#include "engine/core/Guarded.h"

namespace Zolvan {

BackgroundWork::BackgroundWork(int threadCount)
{
    for (int i = 0; i < threadCount; ++i)
        threads.emplace_back(&BackgroundWork::Work, this);
}

BackgroundWork::~BackgroundWork()
{
    {
        const std::scoped_lock lock(guard);
        // Set under the lock, so that no thread can miss it between its test and its sleep.
        stopping = true;
    }
    changed.notify_all();
    for (std::thread& thread : threads)
        thread.join();
}

void BackgroundWork::Add(std::function<void()> job)
{
    const std::scoped_lock lock(guard);
    waiting.push_back(std::move(job));
    ++unfinished;
    // Idle waiters share this condition, so waking just one thread might wake the wrong one.
    changed.notify_all();
}

bool BackgroundWork::Busy() const
{
    const std::scoped_lock lock(guard);
    return unfinished > 0;
}

// Must not be called from a job, which would wait for itself.
void BackgroundWork::WaitUntilIdle() const
{
    std::unique_lock lock(guard);
    changed.wait(lock, [this] { return unfinished == 0; });
}

void BackgroundWork::Work()
{
    std::unique_lock lock(guard);
    for (;;) {
        changed.wait(lock, [this] { return stopping || !waiting.empty(); });
        // Tested before the queue, so waiting jobs are dropped while running ones finish.
        if (stopping)
            return;
        std::function<void()> job = std::move(waiting.front());
        waiting.pop_front();

        lock.unlock();
        // The job and what it captured are destroyed here, outside the lock and before it counts
        // as finished.
        Guarded(std::exchange(job, nullptr));
        lock.lock();
        --unfinished;
        changed.notify_all();
    }
}

} // namespace Zolvan
