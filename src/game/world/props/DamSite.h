#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

/// Marks the walk across a dam.
class DamSite final : public Component {
public:
    std::string damId;
    std::string chunkId;
    /// Metres of walkway to either side of the path.
    float halfWidth = 0;
    /// The point with a view of the channel.
    int scenicIndex = 0;
    std::vector<Vec3> points;

    /// Level and to the right of the path at that point; zero where it has no direction.
    Vec3 Side(int index) const
    {
        const Vec3 ahead = points.at(std::min(index + 1, int(points.size()) - 1));
        return Cross(Vec3::Up, ahead - points.at(std::max(index - 1, 0))).Normalized();
    }
};

} // namespace Zolvan
