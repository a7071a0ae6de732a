#pragma once

#include "backend/Refusal.h"

#include <condition_variable>
#include <mutex>

namespace Zolvan::Backend {

/// Bounds the memory and the threads that password hashing can take from game servers' calls.
class HashingGate {
public:
    static constexpr int MaximumRunning = 3;
    /// Running and waiting together. Each holds one of the service's threads.
    static constexpr int MaximumAdmitted = 24;

    /// Waits for a turn and holds it while it lives. Refuses when the queue is full.
    class Turn {
    public:
        explicit Turn(HashingGate& gate) : gate(gate)
        {
            std::unique_lock lock(gate.mutex);
            Require(gate.admitted < MaximumAdmitted, Status::Unavailable, "too many sign-ins");
            ++gate.admitted;
            gate.turnEnded.wait(lock, [&] { return gate.running < MaximumRunning; });
            ++gate.running;
        }
        Turn(const Turn&) = delete;
        Turn& operator=(const Turn&) = delete;
        ~Turn()
        {
            const std::lock_guard lock(gate.mutex);
            --gate.admitted;
            --gate.running;
            gate.turnEnded.notify_one();
        }

    private:
        HashingGate& gate;
    };

private:
    std::mutex mutex;
    std::condition_variable turnEnded;
    int admitted = 0;
    int running = 0;
};

} // namespace Zolvan::Backend
