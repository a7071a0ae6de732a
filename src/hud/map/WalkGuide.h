#pragma once

#include "engine/core/Vec3.h"

#include <optional>
#include <vector>

namespace Zolvan {

/// Leads somebody who walks through the starting quarter to a goal.
class WalkGuide {
public:
    /// From the walker over the pavements; empty where those lead no further.
    const std::vector<Vec3>& Route() const { return route; }
    /// What to head for: the furthest point of the route that can be walked to in a straight line,
    /// or the first turn towards it.
    Vec3 Ahead() const { return ahead; }

    /// Brings both up to date. Two looks a second are enough, but for whoever `IsDue` one.
    void Look(Vec3 from, Vec3 to);
    bool IsDue(Vec3 from, Vec3 to) const;

private:
    bool HasReached(Vec3 from) const;
    Vec3 FindAhead() const;

    std::vector<Vec3> route;
    std::optional<Vec3> goal; ///< Of the route, if there is one.
    Vec3 ahead;
    int doubts = 0; ///< Looks in a row that have found another way than `ahead`.
};

} // namespace Zolvan
