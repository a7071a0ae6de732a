#pragma once

#include "content/city/site/Site.h"

/// The city between the named places: ground, a grid of streets, and blocks of houses and trees,
/// all of which give way to what the survey has claimed.
namespace Zolvan::Infill {

/// Metres from one street to the next.
constexpr float BlockSize = 125;

enum class Quarter : uint8_t { OldTown, Estate, Park };

/// What fills the block with that south-west corner.
Quarter QuarterAt(Vec2 corner);

/// The width of the carriageway on a line of the grid, `distance` from the city's west or south
/// edge: an arterial on the border of a cell, a local street between.
float RoadWidthAt(float distance);

/// Fills an area of whole blocks.
void Build(Site& site, const Rect& area);

/// The ground that `Build` claims there.
std::vector<Footprint> Plan(const Rect& area);

/// Claims the roads that lead from the grid to far-off places; each cell builds its share of them.
void ClaimSpurs(Site& site);

} // namespace Zolvan::Infill
