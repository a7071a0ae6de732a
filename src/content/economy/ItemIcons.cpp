/*
 * Paints the inventory icons as flat vector shapes and wraps each in a texture. ItemIcon picks a
 * drawing function by item id and gives the texture a recipe that runs it on a fresh canvas.
 * Drawings use a square of 0 to 100 with y upwards, whatever the size in pixels, and later shapes
 * cover earlier ones, so the order of calls inside a drawing matters.
 */
#include "content/economy/ItemIcons.h"

#include "content/kit/Painter.h"
#include "engine/render/Texture.h"

#include <fmt/format.h>

#include <array>

namespace Zolvan {
namespace {

// The width and height of an icon. With 100 units across the canvas, one unit is 1.6 pixels.
constexpr int Pixels = 160;
constexpr Color Steel = Color::Hex(0xcfd8de);
constexpr Color Gunmetal = Color::Hex(0x8794a0);
constexpr Color Grip = Color::Hex(0x9a6a44);
constexpr Color Gold = Color::Hex(0xe2b659);
constexpr Color Red = Color::Hex(0xdc4a3d);

void Medkit(Painter& icon)
{
    // The handle comes first, so that the case, whose top is at 70, hides its ends at 66.
    icon.Line({38, 77}, {62, 77}, 6, Gunmetal)
        .Line({38, 77}, {38, 66}, 6, Gunmetal)
        .Line({62, 77}, {62, 66}, 6, Gunmetal);
    icon.Fill({{16, 18}, {84, 18}, {88, 22}, {88, 66}, {84, 70}, {16, 70}, {12, 66}, {12, 22}},
              Color::Hex(0xf4f1ea));
    icon.Rectangle({12, 22}, {88, 26}, Color::Hex(0xd5d0c4));
    icon.Rectangle({44, 31}, {56, 63}, Color::Hex(0x2fa672))
        .Rectangle({34, 41}, {66, 53}, Color::Hex(0x2fa672));
}

void Parcel(Painter& icon)
{
    icon.Fill({{14, 68}, {50, 84}, {86, 68}, {50, 52}}, Color::Hex(0xe2b980));
    icon.Fill({{14, 68}, {50, 52}, {50, 12}, {14, 28}}, Color::Hex(0xc7985c));
    icon.Fill({{86, 68}, {50, 52}, {50, 12}, {86, 28}}, Color::Hex(0xa87a44));
    // The tape crosses the top face and folds down over the right one. Its points (64, 58) and
    // (72, 62) lie on the edge between the two, so they must move with the corners of the box.
    icon.Fill({{28, 74}, {36, 78}, {72, 62}, {72, 46}, {64, 42}, {64, 58}}, Color::Hex(0xf6e7c4));
    icon.Fill({{21, 46}, {38, 38}, {38, 27}, {21, 35}}, Color::Hex(0xf8f5ee));
}

void Pistol(Painter& icon, Color body, Color grip)
{
    // The grip reaches up to 56 and the body starts at 54, so the body, painted later, covers the
    // joint. Details that the callers add afterwards lie on top.
    icon.Fill({{22, 56}, {42, 56}, {34, 20}, {14, 20}}, grip);
    icon.Line({40, 42}, {52, 42}, 3, Gunmetal).Line({52, 42}, {55, 54}, 3, Gunmetal);
    icon.Fill({{14, 54}, {84, 54}, {88, 60}, {88, 72}, {18, 72}}, body)
        .Rectangle({80, 72}, {84, 76}, body);
}

void EnergyPistol(Painter& icon)
{
    Pistol(icon, Color::Hex(0xeef3f5), Color::Hex(0x4a6b84));
    icon.Line({36, 63}, {80, 63}, 5, Color::Hex(0x3fd6e0));
}

void ServicePistol(Painter& icon)
{
    Pistol(icon, Gunmetal, Grip);
    icon.Line({24, 60}, {26, 68}, 2, Steel)
        .Line({30, 60}, {32, 68}, 2, Steel)
        .Rectangle({52, 65}, {66, 70}, Steel);
}

void SubmachineGun(Painter& icon)
{
    icon.Fill({{28, 52}, {40, 52}, {34, 28}, {22, 28}}, Grip).Rectangle({52, 18}, {61, 54}, Steel);
    icon.Line({8, 64}, {24, 64}, 4, Steel)
        .Line({8, 64}, {8, 48}, 4, Steel)
        .Line({74, 62}, {93, 62}, 6, Steel);
    // Painted after the grip, magazine, stock and barrel, whose ends all run under it.
    icon.Rectangle({22, 52}, {78, 70}, Gunmetal).Rectangle({34, 70}, {60, 74}, Steel);
}

void Carbine(Painter& icon)
{
    icon.Fill({{4, 58}, {28, 58}, {28, 48}, {4, 38}}, Grip)
        .Fill({{30, 50}, {38, 50}, {34, 32}, {26, 32}}, Grip);
    icon.Fill({{44, 50}, {53, 50}, {57, 30}, {48, 27}}, Steel)
        .Line({70, 56}, {96, 56}, 3.5f, Steel);
    icon.Rectangle({26, 48}, {60, 61}, Gunmetal)
        .Rectangle({60, 50}, {80, 60}, Grip)
        .Line({34, 67}, {54, 67}, 7, Steel);
}

void Katana(Painter& icon)
{
    icon.Fill({{29, 33}, {54, 54}, {74, 74}, {90, 94}, {84, 76}, {60, 50}, {34, 28}}, Steel);
    icon.Line({11, 13}, {30, 29}, 8, Red).Line({25, 37}, {37, 23}, 4, Gold);
}

/// A straight blade whose point lies at (`reach`, `reach`), balanced about the middle.
void Sword(Painter& icon, float reach)
{
    const Vec2 point = Vec2::One * reach;
    // Point and pommel add up to 104, which keeps the centre at 52 for any reach. A reach of 92
    // puts the pommel at 12 and the guard at 29, while 80 gives 24 and 41, a shorter blade with
    // the same hilt.
    const Vec2 pommel = Vec2::One * (104 - reach);
    const Vec2 guard = pommel + Vec2::One * 17;
    // The blade is painted as two halves that meet on the line from guard to point, the lighter
    // one above it and the darker below, which reads as a ridge.
    icon.Fill({guard + Vec2{-5, 5}, point + Vec2{-13, -3}, point, guard}, Steel);
    icon.Fill({guard + Vec2{5, -5}, point + Vec2{-3, -13}, point, guard}, Gunmetal);
    icon.Line(pommel, guard, 7, Grip)
        .Disc(pommel, 5.5f, Gold)
        .Line(guard + Vec2{-11, 11}, guard + Vec2{11, -11}, 5, Gold);
}

void Gloves(Painter& icon)
{
    icon.Line({50, 44}, {48, 64}, 48, Red).Line({72, 42}, {78, 54}, 19, Red.Shaded(0.82f));
    icon.Line({34, 68}, {42, 77}, 6, Lerp(Red, Color::Grey(1), 0.45f));
    icon.Rectangle({32, 10}, {68, 30}, Red.Shaded(0.8f))
        .Rectangle({32, 16}, {68, 24}, Color::Hex(0xf4f1ea));
}

// The position is the item id less one, so the order is fixed: the medkit is 1, the parcel 2 and
// the weapons 3 to 10. The swords need lambdas, as they share a function that takes a second
// argument.
constexpr std::array<void (*)(Painter&), 10> Icons{Medkit,
                                                   Parcel,
                                                   EnergyPistol,
                                                   ServicePistol,
                                                   SubmachineGun,
                                                   Carbine,
                                                   Katana,
                                                   [](Painter& icon) { Sword(icon, 92); },
                                                   [](Painter& icon) { Sword(icon, 80); },
                                                   Gloves};

} // namespace

std::shared_ptr<Texture> ItemIcon(int itemId)
{
    // The lookup happens here rather than inside the recipe, so an id outside 1 to 10 throws
    // std::out_of_range at the call. Zero is caught too, since -1 becomes a huge index. The recipe
    // holds just the function pointer and can outlive this call.
    const auto paint = [draw = Icons.at(itemId - 1)] {
        // The background is fully transparent but steel in colour, so filtering at the edge of a
        // shape doesn't draw in black.
        Painter icon(Pixels, Pixels, Steel.WithAlpha(0), {0, 0}, {100, 100});
        draw(icon);
        return icon.Finish();
    };
    // Clamping stops the filter from mixing in pixels of the opposite border.
    return Texture::FromRecipe(fmt::format("ItemIcon{}", itemId), paint,
                               {.wrap = TextureWrap::Clamp});
}

} // namespace Zolvan
