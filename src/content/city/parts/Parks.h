#pragma once

#include "content/city/site/Site.h"

/// Pieces that parks, shores and forecourts are laid out from.
namespace Zolvan::Parks {

/// A walk with lamps on its left and benches on its right, in a belt of trees that wide.
void Alley(Site& site, std::span<const Vec2> path, float width, float belt);

/// A round paved place with benches and lamps about its edge, and ways in along the axes.
void Rondel(Site& site, Vec2 center, float radius);

/// A rectangle of banded paving with a lamp and a flower bed in each corner.
void Forecourt(Site& site, const Rect& area);

} // namespace Zolvan::Parks
