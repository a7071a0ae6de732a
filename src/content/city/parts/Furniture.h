#pragma once

#include "content/city/site/Site.h"

/// What stands about in streets and parks. Each is drawn and made solid, and claims its ground.
namespace Zolvan::Furniture {

/// A cast-iron lantern, where the street lighting can put a light.
void Lamp(Site& site, const Spot& spot);
void Lamps(Site& site, std::span<const Vec2> path, float spacing, float offset);

/// With a bin at its side.
void Bench(Site& site, const Spot& spot);
/// They face the path.
void Benches(Site& site, std::span<const Vec2> path, float spacing, float offset);

/// With two chairs and a parasol.
void CafeTable(Site& site, const Spot& spot, Color parasol);

/// A round bed within a low stone rim.
void FlowerBed(Site& site, const Spot& spot, float radius);

void Fountain(Site& site, const Spot& spot, float radius);

/// A bronze figure on a pedestal.
void Statue(Site& site, const Spot& spot);

void Flagpole(Site& site, const Spot& spot, Color flag);

/// In front of a narrow opening it keeps out cars that are fast enough to squeeze through.
void Bollard(Site& site, const Spot& spot);

/// A board on two posts, `height` metres up, written on both sides.
void Signboard(Site& site, const Spot& spot, const std::string& text, float width, float height,
               Color board, const std::string& name = "Sign");

void DrawLamp(MeshBuilder& mesh, Detail detail);
void DrawBench(MeshBuilder& mesh);
/// Tufts of blossom strewn over a disc.
void DrawFlowers(MeshBuilder& mesh, float radius, int seed);

} // namespace Zolvan::Furniture
