#pragma once

#include "game/population/Polyline.h"
#include "game/population/transit/BusPose.h"
#include "game/population/transit/LegProfile.h"

#include <span>

namespace Zolvan {

/// Where one bus is on a closed route at any time.
class BusTimetable {
public:
    /// The last point of `route` repeats the first; `stopIndices` are points of it, in driving
    /// order. Throws unless there is a stop and the route has a length.
    BusTimetable(const std::vector<Vec3>& route, std::span<const int32_t> stopIndices,
                 float cruiseSpeed, float acceleration, float dwellSeconds);

    float Length() const { return line.Length(); }
    float CycleSeconds() const { return cycle; }

    /// The distance wraps round the route.
    Vec3 Point(float distance) const;
    /// At time 0 the bus has just reached the first stop.
    BusPose At(double time) const;

private:
    struct Leg {
        float start;
        LegProfile profile;
    };

    Polyline line;
    std::vector<Leg> legs;
    float dwell;
    float cycle = 0;
};

} // namespace Zolvan
