#pragma once

#include "engine/core/Vec3.h"

#include <span>

namespace Zolvan {

struct RouteSample {
    Vec3 position;
    Vec3 direction;
    bool moving = false;
};

/// A walk to the end of some points and back for ever, as a pure function of the clock.
struct CitizenRoute {
    std::span<const Vec3> points; ///< At least one.
    float speed = 0;
    float pause = 0; ///< Seconds of rest at each end.
    bool riding = false;

    float Length() const;

    /// `facing` is the direction of someone who has nowhere to go.
    RouteSample At(double time, Vec3 facing) const;
};

} // namespace Zolvan
