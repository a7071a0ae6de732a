/*
 * Decides on which frame a requested jump happens, from the request's expiry, the last time on the
 * ground and the earliest next jump.
 */
#include "game/characters/motor/JumpTiming.h"

#include <utility>

namespace Zolvan {

void JumpTiming::Clear()
{
    queued = false;
    lastGroundTime = Never;
    requestedUntil = Never;
}

bool JumpTiming::Ready(double now, bool grounded) const
{
    return !consumed && now >= nextJump && (grounded || now - lastGroundTime <= GraceSeconds);
}

bool JumpTiming::Advance(double now, bool grounded, bool allowed)
{
    if (grounded) {
        lastGroundTime = now;
        consumed = false;
    }
    if (std::exchange(queued, false))
        requestedUntil = now + BufferSeconds;
    if (!allowed)
        requestedUntil = Never;
    if (requestedUntil < now || !Ready(now, grounded))
        return false;

    Clear();
    // Set after Clear, which leaves it alone; until a grounded frame resets it, no second jump can
    // start in mid-air.
    consumed = true;
    nextJump = now + IntervalSeconds;
    return true;
}

} // namespace Zolvan
