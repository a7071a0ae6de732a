#pragma once

#include "content/kit/Tints.h"

/// The colours that recur all over the city.
namespace Zolvan::Colors {

constexpr Color Whitewash = Rgb(0xf6f3ea);
constexpr Color Trim = Rgb(0xfaf6ec);
constexpr Color Cream = Rgb(0xf0e0bb);
constexpr Color Ochre = Rgb(0xe6b866);
constexpr Color Mint = Rgb(0xa9d1b8);
constexpr Color Rose = Rgb(0xe3a896);
constexpr Color Powder = Rgb(0xaec6dc);
constexpr Color Brick = Rgb(0xb25e45);
constexpr Color Granite = Rgb(0x9a938d);
constexpr Color Concrete = Rgb(0xc4c2bc);
constexpr Color Iron = Rgb(0x343b40);
constexpr Color Steel = Rgb(0x9aa5ad);
constexpr Color Wood = Rgb(0xb07d4b);
constexpr Color OldWood = Rgb(0x7d6550);
constexpr Color Gold = Rgb(0xffc845);
constexpr Color Bronze = Rgb(0x4f7d68);
constexpr Color Turquoise = Rgb(0x27b3cf);
constexpr Color RoofGreen = Rgb(0x4f8f72);
constexpr Color RoofRed = Rgb(0xa5533f);
constexpr Color RoofGrey = Rgb(0x737e89);
constexpr Color RoadPaint{0.95f, 0.94f, 0.9f, 0.88f};

} // namespace Zolvan::Colors
