/*
 * Gathers shared colours as compile-time constants, so that changing one value recolours each
 * model that names it.
 */
#pragma once

#include "engine/core/Color.h"

/// The colours that recur all over the city.
namespace Zolvan::Colors {

constexpr Color Whitewash = Color::Hex(0xf6f3ea);
// Also used for parterre kerbs, café table tops, flagpoles and the lettering of signboards, so a
// change shows in all of them.
constexpr Color Trim = Color::Hex(0xfaf6ec);
constexpr Color Cream = Color::Hex(0xf0e0bb);
constexpr Color Ochre = Color::Hex(0xe6b866);
constexpr Color Mint = Color::Hex(0xa9d1b8);
constexpr Color Rose = Color::Hex(0xe3a896);
constexpr Color Powder = Color::Hex(0xaec6dc);
constexpr Color Brick = Color::Hex(0xb25e45);
constexpr Color Granite = Color::Hex(0x9a938d);
constexpr Color Concrete = Color::Hex(0xc4c2bc);
constexpr Color Iron = Color::Hex(0x343b40);
constexpr Color Steel = Color::Hex(0x9aa5ad);
constexpr Color Wood = Color::Hex(0xb07d4b);
constexpr Color OldWood = Color::Hex(0x7d6550);
constexpr Color Gold = Color::Hex(0xffc845);
constexpr Color Bronze = Color::Hex(0x4f7d68);
constexpr Color Turquoise = Color::Hex(0x27b3cf);
constexpr Color RoofGreen = Color::Hex(0x4f8f72);
constexpr Color RoofRed = Color::Hex(0xa5533f);
constexpr Color RoofGrey = Color::Hex(0x737e89);
// Written out by components because it needs a fourth one, 0.88, which the six-digit values above
// do not spell out.
constexpr Color RoadPaint{0.95f, 0.94f, 0.9f, 0.88f};

} // namespace Zolvan::Colors
