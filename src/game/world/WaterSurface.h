#pragma once

#include "engine/scene/Component.h"

#include <optional>
#include <unordered_map>
#include <vector>

namespace Zolvan {

/// A body of water, for swimmers and boats. It has no collider.
class WaterSurface final : public Component {
public:
    /// A swimmer's feet are this far below the level.
    static constexpr float SwimmerDepth = 1.02f;

    /// World points, three a triangle. Read when the surface is enabled.
    std::vector<Vec3> triangles;

    /// The highest water level over or under the point.
    static std::optional<float> Sample(Vec3 point);

    /// The level, where the water is too deep to stand in and the point is not far below it.
    static std::optional<float> Deep(Vec3 point);

private:
    void OnEnabled() override;
    void OnDisabled() override { cells.clear(); }

    /// For each square of the ground plan, the first points of the triangles that may touch it.
    std::unordered_map<int64_t, std::vector<size_t>> cells;
};

} // namespace Zolvan
