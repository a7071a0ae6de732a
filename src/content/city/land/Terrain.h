#pragma once

#include "content/city/land/Convex.h"

/// The lie of the land: one flat-topped hill on a plain, with a river, a lake and a canal. It is
/// made of exact flat facets, so whatever is draped over it lies on it without a gap.
namespace Zolvan::Terrain {

constexpr float HillTop = 0;
constexpr float Plain = -14;
constexpr float WaterLevel = -15.9f;
constexpr float Bed = -20;

/// The whole city: 21 by 28 cells.
constexpr Rect Extent{-12900, -20550, 26250, 35000};
constexpr float CellSize = 1250;

struct Water {
    const char* name;
    Outline shore;
    /// Convex pieces that together cover it.
    std::vector<Outline> pieces;
};

const std::vector<Water>& Waters();
/// With the water on its right.
Outline LakeOutline();

/// The edge of the hill's flat top, and the part of it that the Kremlin stands on.
const Outline& HillOutline();
const Outline& KremlinOutline();

/// The point of the dry land over a point of the plan.
Vec3 Ground(Vec2 point);

bool TouchesWater(const Outline& figure);
bool TouchesSlope(const Outline& figure);
/// Whether all of the figure is dry land at the level of the plain.
bool OnPlain(const Outline& figure);

/// The dry land under a convex figure.
std::vector<Facet> Drape(const Outline& figure);
/// The sloping banks and the bed under it.
std::vector<Facet> Banks(const Outline& figure);
/// The upright quay walls within it.
std::vector<Facet> Quays(const Outline& figure);

} // namespace Zolvan::Terrain
