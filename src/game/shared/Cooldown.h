#pragma once

#include "engine/core/Clock.h"

namespace Zolvan {

/// A wait in unscaled time, which spaces out a player's requests or work that is done every so
/// many seconds. It is ready until it is first started.
class Cooldown {
public:
    bool Ready() const { return Clock::Unscaled() >= readyAt; }
    double SecondsLeft() const { return Ready() ? 0 : readyAt - Clock::Unscaled(); }

    /// Replaces what was left of the last wait.
    void Start(double seconds) { readyAt = Clock::Unscaled() + seconds; }

    /// Starts the next wait if the last is over. Being turned away does not prolong it.
    [[nodiscard]] bool TryStart(double seconds)
    {
        if (!Ready())
            return false;
        Start(seconds);
        return true;
    }

    void Reset() { readyAt = 0; }

private:
    double readyAt = 0;
};

} // namespace Zolvan
