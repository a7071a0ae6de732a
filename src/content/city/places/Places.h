#pragma once

#include "content/city/site/Site.h"

/// What stands in each of the named chunks; `CityChunks` says which is where.
namespace Zolvan::Places {

// The Kremlin
void Courtyard(Site& site);
void KulSharif(Site& site);
void KremlinPark(Site& site);
void NorthKremlin(Site& site);
/// Those stretches and towers of the Kremlin's wall that stand within the area.
void KremlinWall(Site& site, const Rect& area);
void Descent(Site& site);
void DescentParapet(Site& site);

// The south quarter
void SouthAvenue(Site& site);
void FarRoad(Site& site);

// The old town below the hill
void Palace(Site& site);
void Embankment(Site& site);
void RiversideTrees(Site& site);
void Profsoyuznaya(Site& site, int section);
void Baumana(Site& site, int section);
void TukaySquare(Site& site);
void Bulak(Site& site);
void KabanNorth(Site& site);
void KabanMiddle(Site& site);
void KabanSouth(Site& site);

// Along the river
void MillenniumBridge(Site& site);
void MillenniumQuay(Site& site);
void Uram(Site& site);
void GorkyPark(Site& site);
void Chasha(Site& site);
void Dam(Site& site, int index);

// Farther out
void ZevudMall(Site& site);
void Tandem(Site& site);
void University(Site& site, std::string_view id);
void MarketSquare(Site& site);
void ParkHouse(Site& site);
void StudentSquare(Site& site);
void StudentGarden(Site& site);
void StudentStadium(Site& site);
void Zoo(Site& site);
void Technopark(Site& site);
void ArmyBase(Site& site, Vec2 center);
void Prison(Site& site);

} // namespace Zolvan::Places
