#pragma once

#include "content/vehicles/CarShape.h"

namespace Zolvan {

/// Draws a car without its wheels and lamp glass. Level 0 is the finest of three.
void DrawCarBody(MeshBuilder& mesh, const CarShape& shape, int level);

/// A band of the current finish on the right side's skin, between two heights.
void DrawSideBand(MeshBuilder& mesh, const CarShape& shape, float fromZ, float toZ, float low,
                  float high);

} // namespace Zolvan
