#pragma once

#include "content/economy/interiors/Interior.h"

/// What rooms are furnished with. Lengths in metres; wall pieces have their back on z 0.
namespace Zolvan::Furnishings {

Furnishing Door(Color color);
/// A lit view of sky and rooftops in a frame, centred on the origin.
Furnishing CityWindow(Vec2 size);
/// An abstract canvas, centred on the origin; `seed` chooses it.
Furnishing Painting(Vec2 size, int seed);
/// Centred on the origin.
Furnishing Mirror(Vec2 size);
Furnishing Rug(Vec2 size, Color color);
Furnishing Plant(float height = 1.5f);

constexpr float ChairOffset = 0.72f;
/// A round table with a chair `ChairOffset` to either side along x.
Furnishing CafeTable(Color seats);
Furnishing Stool(Color seat);
Furnishing Sofa(float length, Color cloth);
Furnishing Bench(float length);
Furnishing LowTable();
Furnishing Counter(float length, Color front, Color top);
/// Filled with books, boxes or bottles; `seed` chooses their colours.
Furnishing Shelves(float length, int seed);
Furnishing ClothesRack(int seed);
/// A low table with folded or boxed goods; `seed` chooses their colours.
Furnishing DisplayTable(int seed);
Furnishing Mannequin(int seed);
Furnishing CoffeeMachine();
Furnishing Sculpture(int seed);

Furnishing Bed(float width, Color blanket);
Furnishing Kitchen(float length, Color fronts);
Furnishing Desk();
Furnishing Television(float width);

Furnishing Loudspeaker();
Furnishing Treadmill();
Furnishing WeightBench();
Furnishing DumbbellRack();
Furnishing WallBars();

} // namespace Zolvan::Furnishings
