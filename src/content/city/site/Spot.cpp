/*
 * Turns rectangles given in a spot's frame, or distances along a path, into plans and spots in the
 * world.
 */
#include "content/city/site/Spot.h"

#include "content/city/land/Terrain.h"

#include <algorithm>

namespace Zolvan {

Outline Spot::Plan(float x0, float x1, float z0, float z1) const
{
    Outline plan = Convex::Span(x0, x1, z0, z1);
    for (Vec2& corner : plan)
        corner = (*this)(Vec3::FromXZ(corner)).XZ();
    return plan;
}

Spot OnGround(Vec2 point, float yaw)
{
    return {Terrain::Ground(point), yaw};
}

std::vector<Spot> SpotsAlong(std::span<const Vec2> path, float spacing, float offset)
{
    const std::vector<Vec2> line = Convex::Offset(path, offset);
    std::vector<Spot> spots;
    for (size_t i = 0; i + 1 < line.size(); ++i) {
        const Vec2 leg = line[i + 1] - line[i];
        // A leg of 27 m at a spacing of 10 has three shares of 9 m, with spots at 4.5, 13.5 and
        // 22.5. The minimum of one keeps a short leg from dividing by zero.
        const int count = std::max(1, Math::RoundToInt(leg.Length() / spacing));
        for (int share = 0; share < count; ++share)
            spots.push_back(
                OnGround(line[i] + leg * ((share + 0.5f) / count), Vec3::FromXZ(leg).Yaw()));
    }
    return spots;
}

} // namespace Zolvan
