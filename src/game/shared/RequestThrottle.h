#pragma once

#include "engine/core/Clock.h"

namespace Zolvan {

/// Spaces out a player's requests, in unscaled time. A request that is turned away does not
/// prolong the wait.
class RequestThrottle {
public:
    /// True when the last interval is over; the next one then begins.
    [[nodiscard]] bool TryPass(double intervalSeconds)
    {
        if (!Open())
            return false;
        opensAt = Clock::Unscaled() + intervalSeconds;
        return true;
    }

    bool Open() const { return Clock::Unscaled() >= opensAt; }
    void Reset() { opensAt = 0; }

private:
    double opensAt = 0;
};

} // namespace Zolvan
