/*
 * Keeps a running distance beside each point, so that a place or heading can be found by binary
 * search.
 */
#include "game/population/Polyline.h"

#include <algorithm>

namespace Zolvan {

Polyline::Polyline(const std::vector<Vec3>& chain)
{
    for (const Vec3& point : chain)
        Append(point);
}

void Polyline::Append(Vec3 point)
{
    // `Length` must be read before the push, while it still ends at the previous point.
    distances.push_back(points.empty() ? 0 : Length() + Distance(points.back(), point));
    points.push_back(point);
}

Vec3 Polyline::PointAt(float distance) const
{
    if (Length() <= 0)
        return points.at(0);
    const size_t end = SegmentEnd(distance);
    return Lerp(points[end - 1], points[end],
                Math::InverseLerp(distances[end - 1], distances[end], distance));
}

Vec3 Polyline::DirectionAt(float distance) const
{
    if (Length() <= 0)
        return Vec3::Forward;
    const size_t end = SegmentEnd(distance);
    return (points[end] - points[end - 1]).Normalized();
}

size_t Polyline::SegmentEnd(float distance) const
{
    // Picks the first point at or past the distance, or past 0 at the start, so repeated points
    // never give an empty segment. With distances 0, 0, 3, 3, 7, both 0 and 3 give index 2, and 5
    // gives 4. The chain must have some length.
    const auto end = distance > 0
                         ? std::ranges::lower_bound(distances, std::min(distance, Length()))
                         : std::ranges::upper_bound(distances, 0.0f);
    return static_cast<size_t>(end - distances.begin());
}

} // namespace Zolvan
