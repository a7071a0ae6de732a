#pragma once

#include <limits>

namespace Zolvan {

/// When a wish to jump becomes a jump. It forgives a press just before landing and one just after
/// walking off an edge. Times are game seconds.
class JumpTiming {
public:
    static constexpr double BufferSeconds = 0.12;
    static constexpr double GraceSeconds = 0.1;
    static constexpr double IntervalSeconds = 0.25;

    void Request() { queued = true; }
    /// Forgets the wish, and the ground last stood on.
    void Clear();

    bool Ready(double now, bool grounded) const;

    /// Once a frame; true when the body takes off.
    bool Advance(double now, bool grounded, bool allowed);

private:
    static constexpr double Never = -std::numeric_limits<double>::infinity();

    double lastGroundTime = Never;
    double requestedUntil = Never;
    double nextJump = Never;
    bool consumed = false;
    bool queued = false;
};

} // namespace Zolvan
