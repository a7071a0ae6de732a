#pragma once

#include "content/city/site/Site.h"

/// Optional detail. None of it is solid, so it either hangs overhead or is soft enough to walk
/// through. Each piece says from which decoration setting on it shows.
namespace Zolvan::Adornments {

/// The part of the city whose lamps and lawns are adorned.
constexpr Rect Centre = Rect::Between({-400, -3300}, {1600, 825});
/// The lawn that a planting needs round its spot, in metres.
constexpr float PlantingRadius = 2.6f;

/// Extended: baskets of flowers. Full: banners below them.
void DressLamp(Site& site, const Spot& lamp);
/// Full: a string of pennants across the spot's heading, tied `height` metres up at both ends.
void Bunting(Site& site, const Spot& spot, float width, float height);

/// Extended: a group of shrubs in bloom.
void Shrubs(Site& site, Vec3 position);
/// Full: tall grass and wild flowers.
void Meadow(Site& site, Vec3 position);
/// Full: a clump that stands in shallow water.
void Reeds(Site& site, Vec3 position);

/// Extended: a kerbed lawn with shrubs, laid over paving. Full: flowers between them.
void Parterre(Site& site, const Rect& area);

} // namespace Zolvan::Adornments
