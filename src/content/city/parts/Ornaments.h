#pragma once

#include "content/city/parts/Colors.h"
#include "content/city/site/Figure.h"

/// Pieces of architecture that many buildings share. Those for a wall take the wall as the plane
/// z 0, seen from +z.
namespace Zolvan::Ornaments {

using WallDrawing = std::function<void(float width, int index)>;

/// Draws in the frame of each edge of a counter-clockwise plan: from its middle, +z outwards.
void OnWalls(MeshBuilder& mesh, const Outline& plan, const WallDrawing& draw);

/// Draws in the frame of each of the equal bays, about `spacing` wide, that a wall divides into.
void OnBays(MeshBuilder& mesh, float width, float spacing, const WallDrawing& draw);

/// A regular plan with a side facing +z squarely, `apothem` from its middle.
Outline RegularPlan(int sides, float apothem);

/// A rectangle of `Surface::Window`, `Glazing` or `PanelWall` with that many cells across and up.
/// `seed` decides which are lit at night.
void Glaze(MeshBuilder& mesh, Surface surface, Vec3 center, Vec2 size, Vec2 cells, int seed,
           Color tint = Color::Grey(1));

/// Glass in the shape of an arch that stands at `foot`, with panes about `pane` metres large. All
/// of it is lit or dark at once when it has a single pane.
void GlazeArch(MeshBuilder& mesh, const Outline& arch, Vec3 foot, Vec2 pane, int seed,
               Color tint = Color::Grey(1));

/// A moulding `width` wide and `depth` proud round an arch, open at the bottom.
void Archivolt(MeshBuilder& mesh, const Outline& arch, Vec3 foot, float width, float depth);

/// A roof over a rectangle that slopes on all four sides, `inset` metres in plan while it rises.
void HipRoof(MeshBuilder& mesh, Vec3 eaves, Vec2 size, float rise, float inset);

void Column(MeshBuilder& mesh, Vec3 base, float radius, float height, Detail detail);

/// Columns under an entablature and a pediment, standing `depth` before the wall.
void Portico(MeshBuilder& mesh, int columns, float width, float height, float depth, Detail detail);

/// An onion dome of that radius on a gilded spike.
void Onion(MeshBuilder& mesh, Vec3 base, float radius, Color color, Detail detail);

/// A gilded spike with beads under a crescent, `height` in all.
void Crescent(MeshBuilder& mesh, Vec3 base, float height, Detail detail);

} // namespace Zolvan::Ornaments
