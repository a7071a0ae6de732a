#pragma once

#include "engine/core/Vec3.h"

#include <vector>

namespace Zolvan {

/// A chain of points that is measured once and then read by distance.
class Polyline {
public:
    Polyline() = default;
    explicit Polyline(const std::vector<Vec3>& chain);

    void Append(Vec3 point);

    float Length() const { return distances.empty() ? 0 : distances.back(); }
    float DistanceTo(size_t point) const { return distances.at(point); }

    /// Both stop at the ends, and need at least one point. A chain of no length runs along +z.
    Vec3 PointAt(float distance) const;
    Vec3 DirectionAt(float distance) const;

private:
    /// The far point of the segment, of some length, that holds the distance.
    size_t SegmentEnd(float distance) const;

    std::vector<Vec3> points;
    std::vector<float> distances;
};

} // namespace Zolvan
