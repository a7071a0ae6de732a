/*
 * Offers ready-made extras that share the signature of `CarShape::fittings`, so that a shape can
 * name one of them and have DrawCarBody call it after the body.
 */
#pragma once

#include "content/vehicles/CarShape.h"

namespace Zolvan {

/// What sets one model apart from the plain body, for `CarShape::fittings`.
namespace CarFittings {

void RoofRails(MeshBuilder& mesh, const CarShape& shape, int level);
void FoldedHood(MeshBuilder& mesh, const CarShape& shape, int level);
void OffRoadKit(MeshBuilder& mesh, const CarShape& shape, int level);
void Spoiler(MeshBuilder& mesh, const CarShape& shape, int level);
void Brightwork(MeshBuilder& mesh, const CarShape& shape, int level);
// This one and the next three fill the space behind the cab, so their shape must have `loadHeight`
// set.
void AmbulanceBox(MeshBuilder& mesh, const CarShape& shape, int level);
void FireGear(MeshBuilder& mesh, const CarShape& shape, int level);
void CanvasBed(MeshBuilder& mesh, const CarShape& shape, int level);
void Armour(MeshBuilder& mesh, const CarShape& shape, int level);
void LiftFans(MeshBuilder& mesh, const CarShape& shape, int level);

} // namespace CarFittings

} // namespace Zolvan
