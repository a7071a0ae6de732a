/*
 * Finds the water level at a point from triangles alone, without colliders. Enabling a surface
 * files each triangle under the 64-unit squares of the ground plan that it may touch, and a query
 * looks up one square in each surface and interpolates the height there. The deep-water query
 * starts from that level and adds a ray towards the bed. Triangles have to be set before the
 * surface is enabled, since later changes do not reach the grid.
 */
#include "game/world/WaterSurface.h"

#include "engine/physics/Physics.h"
#include "engine/scene/Objects.h"
#include "game/shared/Layers.h"

namespace Zolvan {
namespace {

constexpr float CellSize = 64;
constexpr float DeepestPoint = 12;
constexpr float BedProbeRise = 0.15f;
constexpr float BedProbeLength = 0.95f;

int CellOf(float coordinate)
{
    // Floor, not truncation: -1 belongs to square -1, where a cast would merge it with square 0.
    return Math::FloorToInt(coordinate / CellSize);
}

int64_t CellKey(int x, int z)
{
    // The unsigned cast stops a negative z from spreading its sign bits over the half that holds
    // x.
    return int64_t(x) << 32 | uint32_t(z);
}

std::optional<float> HeightOn(Vec3 a, Vec3 b, Vec3 c, Vec3 point)
{
    constexpr float SmallestArea = 1e-5f;
    constexpr float Tolerance = 1e-4f;

    // Twice the signed area in plan. It is near zero for a vertical triangle, which has no single
    // height and would spoil the divisions below.
    const float area = (a.x - c.x) * (b.z - c.z) + (c.x - b.x) * (a.z - c.z);
    if (std::abs(area) < SmallestArea)
        return std::nullopt;
    const float shareA = ((point.x - c.x) * (b.z - c.z) + (c.x - b.x) * (point.z - c.z)) / area;
    const float shareB = ((point.x - c.x) * (c.z - a.z) + (a.x - c.x) * (point.z - c.z)) / area;
    // The tolerance keeps a point on the seam of two triangles from missing both through rounding.
    if (shareA < -Tolerance || shareB < -Tolerance || shareA + shareB > 1 + Tolerance)
        return std::nullopt;
    return c.y + (a.y - c.y) * shareA + (b.y - c.y) * shareB;
}

} // namespace

void WaterSurface::OnEnabled()
{
    for (size_t first = 0; first + 2 < triangles.size(); first += 3) {
        const Vec3 low = Min(triangles[first], Min(triangles[first + 1], triangles[first + 2]));
        const Vec3 high = Max(triangles[first], Max(triangles[first + 1], triangles[first + 2]));
        for (int x = CellOf(low.x); x <= CellOf(high.x); ++x) {
            for (int z = CellOf(low.z); z <= CellOf(high.z); ++z)
                cells[CellKey(x, z)].push_back(first);
        }
    }
}

std::optional<float> WaterSurface::Sample(Vec3 point)
{
    const int64_t key = CellKey(CellOf(point.x), CellOf(point.z));
    std::optional<float> highest;
    for (const WaterSurface& water : Objects::Each<WaterSurface>()) {
        const auto cell = water.cells.find(key);
        if (cell == water.cells.end())
            continue;
        for (const size_t first : cell->second) {
            const Vec3* corners = &water.triangles[first];
            // An empty optional compares below any height, so a miss never replaces a level
            // already found.
            highest = std::max(highest, HeightOn(corners[0], corners[1], corners[2], point));
        }
    }
    return highest;
}

std::optional<float> WaterSurface::Deep(Vec3 point)
{
    const std::optional<float> level = Sample(point);
    if (!level || point.y < *level - DeepestPoint)
        return std::nullopt;
    // The ray starts 0.15 above the level and is 0.95 long, so a bed within 0.8 below the level
    // means water to stand in.
    if (Physics::Raycast(point.WithY(*level + BedProbeRise), Vec3::Down, BedProbeLength,
                         Layers::Mask(Layers::Environment)))
        return std::nullopt;
    return level;
}

} // namespace Zolvan
