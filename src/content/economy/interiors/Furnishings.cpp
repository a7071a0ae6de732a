/*
 * Models the furniture and fittings of the interiors out of simple shapes. A function here only
 * packs its arguments into a drawing callback, in many cases with the size of a box around the
 * piece; the shapes appear when the callback is run on a mesh builder. Pieces face positive z;
 * standing ones have their foot at y = 0, while the window, paintings and mirrors are centred on
 * their origin with the wall behind them. The builder remembers its state: Use sets surface and
 * colour, Tint changes the colour alone, and what At returns moves the shapes that follow for as
 * long as it lives, so the order of calls matters.
 */
#include "content/economy/interiors/Furnishings.h"

#include "content/kit/Noise.h"

#include <array>

namespace Zolvan::Furnishings {
namespace {

constexpr Color Oak = Color::Hex(0xc49a66);
constexpr Color Walnut = Color::Hex(0x7a5237);
constexpr Color Steel = Color::Hex(0xb4bcc2);
constexpr Color Iron = Color::Hex(0x33373d);
constexpr Color Linen = Color::Hex(0xf4eee2);

// Picks one of eight colours from the hash of index and seed; the remainder keeps it inside the
// table. Two neighbours can get the same colour.
Color Bright(int index, int seed)
{
    constexpr std::array colors{Color::Hex(0xd9573f), Color::Hex(0xeab543), Color::Hex(0x3e9c8f),
                                Color::Hex(0x35608f), Color::Hex(0xf0e6d2), Color::Hex(0x9b4f7a),
                                Color::Hex(0x6f9d4a), Color::Hex(0x2f3945)};
    return colors[Noise::Hash(index, seed) % colors.size()];
}

// Spread is measured between the centres of the legs, so 0.36 puts them at 0.18 to either side.
// The builder is left on the matte surface in the leg colour, and callers rely on that when they
// go on with Tint or Box alone.
void Legs(MeshBuilder& mesh, Vec2 spread, float height, Color color)
{
    mesh.Use(Surface::Matte, color);
    for (const float x : {-0.5f, 0.5f}) {
        for (const float z : {-0.5f, 0.5f})
            mesh.Box({x * spread.x, height / 2, z * spread.y}, {0.045, height, 0.045});
    }
}

void Chair(MeshBuilder& mesh, Color seat)
{
    Legs(mesh, {0.36, 0.36}, 0.44f, Walnut);
    // The posts of the backrest run from 0.42 to 0.82 and so overlap the back legs, which end at
    // 0.44.
    mesh.Box({-0.18, 0.62, -0.18}, {0.04, 0.4, 0.04}).Box({0.18, 0.62, -0.18}, {0.04, 0.4, 0.04});
    mesh.Tint(seat).BevelBox({0, 0.46, 0}, {0.44, 0.06, 0.44}, 0.02f);
    mesh.BevelBox({0, 0.76, -0.18}, {0.44, 0.22, 0.06}, 0.02f);
}

// Lies along x; a caller that wants another direction turns the builder first. It leaves the
// builder on metal in the iron colour. Lengths should stay well above 0.2, where the two weights
// would meet in the middle.
void Barbell(MeshBuilder& mesh, Vec3 center, float length, float radius)
{
    const Vec3 half = Vec3::Right * (length / 2);
    mesh.Use(Surface::Metal, Steel).Rod(center - half, center + half, 0.018f, 6);
    mesh.Tint(Iron);
    // The weights stop at 0.98 of the half length so that the bar shows at its tips. For a length
    // of 1.7 they reach from 0.75 to 0.833 on either side, and the bar to 0.85.
    for (const float side : {-1.0f, 1.0f})
        mesh.Rod(center + half * side - Vec3::Right * (0.1f * side), center + half * (0.98f * side),
                 radius, 10);
}

} // namespace

Furnishing Door(Color color)
{
    return {[=](MeshBuilder& mesh) {
        // The layers come forward step by step, the frame to 0.04, the leaf to 0.07 and the panels
        // to 0.08, so that no two faces lie in the same plane.
        mesh.Use(Surface::Matte, Linen).Box({0, 1.15, 0.02}, {1.36, 2.3, 0.04});
        mesh.Tint(color).Box({0, 1.1, 0.04}, {1.16, 2.2, 0.06});
        mesh.Tint(color.Shaded(0.82f))
            .Box({0, 1.55, 0.07}, {0.84, 0.9, 0.02})
            .Box({0, 0.55, 0.07}, {0.84, 0.7, 0.02});
        mesh.Use(Surface::Metal, Color::Hex(0xe0c070)).Box({0.44, 1.02, 0.11}, {0.16, 0.03, 0.03});
        mesh.Use(Surface::Matte, Iron).Box({0, 0.008, 0.5}, {1.3, 0.016, 0.7});
    }};
}

// The town is a flat picture inside the frame: sky at 0.01, houses at 0.02 and their lit windows
// 0.006 in front of those. Sky and houses use the daylit surface and the small windows the lantern
// one, which baked light leaves undimmed.
Furnishing CityWindow(Vec2 size)
{
    return {[=](MeshBuilder& mesh) {
        constexpr int Bands = 8;
        constexpr float Storey = 0.12f;
        // Runs from a warm horizon at the bottom to blue at the top. The blend is 0 for band 0 and
        // 1 for band 7, hence the division by one less than the number of bands.
        for (int band = 0; band < Bands; ++band) {
            mesh.Use(Surface::Daylit,
                     Lerp(Color::Hex(0xffe6c4), Color::Hex(0x86bfee), band / (Bands - 1.0f)));
            mesh.Panel({0, size.y * ((band + 0.5f) / Bands - 0.5f), 0.01},
                       {size.x, size.y / Bands});
        }
        // Five houses to a metre: a window 2.8 wide gets 14, each 0.2 wide.
        const int houses = Math::RoundToInt(size.x * 5);
        for (int house = 0; house < houses; ++house) {
            // The number of houses also feeds the noise, so windows of different widths can show
            // different skylines.
            const float height = size.y * Math::Lerp(0.12f, 0.42f, Noise::White(house, houses));
            const Color wall =
                Lerp(Color::Hex(0x93a9c2), Color::Hex(0xc7b6ad), Noise::White(house, 7));
            // Moves the origin to the foot of this house until the end of the pass; the next house
            // is again placed from the centre of the window.
            const auto foot =
                mesh.At({size.x * ((house + 0.5f) / houses - 0.5f), -size.y / 2, 0.02});
            mesh.Use(Surface::Daylit, wall).Panel({0, height / 2, 0}, {size.x / houses, height});
            mesh.Use(Surface::Lantern, wall.Shaded(0.85f));
            // Stops half a storey below the roof, so that no lit window sticks out above it. A
            // house 0.5 high gets storeys 1 to 3, at 0.12, 0.24 and 0.36.
            for (int storey = 1; (storey + 0.5f) * Storey < height; ++storey) {
                // One number decides both things: below 0.3 the window is on the left, from 0.3 to
                // 0.6 on the right, and above that the storey stays dark.
                if (const float luck = Noise::White(house, storey, 3); luck < 0.6f)
                    mesh.Panel({luck < 0.3f ? -0.04 : 0.04, storey * Storey, 0.006}, {0.035, 0.05});
            }
        }
        mesh.Use(Surface::Matte, Color::Grey(1));
        // Rounded up so that no pane is wider than a metre. A width of 2.8 gives three panes and
        // four bars, the outer two on the edges.
        const int panes = Math::CeilToInt(size.x);
        for (int bar = 0; bar <= panes; ++bar)
            mesh.Box({size.x * (float(bar) / panes - 0.5f), 0, 0.03}, {0.06, size.y, 0.06});
        mesh.Box({0, size.y / 2, 0.03}, {size.x + 0.06, 0.07, 0.07})
            .Box({0, -size.y / 2, 0.08}, {size.x + 0.2, 0.05, 0.18});
    }};
}

Furnishing Painting(Vec2 size, int seed)
{
    return {[=](MeshBuilder& mesh) {
        mesh.Use(Surface::Matte, Walnut).Box({0, 0, 0.02}, {size.x + 0.1, size.y + 0.1, 0.04});
        mesh.Tint(Lerp(Bright(99, seed), Linen, 0.7f)).Panel({0, 0, 0.045}, size);
        // The shapes shrink from 0.36 to 0.12 of the shorter side, so later ones lie on top
        // without hiding the large ones.
        for (int shape = 0; shape < 7; ++shape) {
            const float extent = std::min(size.x, size.y) * (0.36f - 0.04f * shape);
            // How far a centre may move from the middle while the shape stays on the canvas. On a
            // canvas of 1.3 by 0.8, the first shape has a radius of 0.288 and can move 0.362
            // sideways and 0.112 up or down.
            const Vec2 free = size / 2 - Vec2::One * extent;
            const Vec3 center{(2 * Noise::White(shape, seed, 1) - 1) * free.x,
                              (2 * Noise::White(shape, seed, 2) - 1) * free.y,
                              0.05 + 0.002 * shape};
            // Twenty corners pass for a circle; the others are a triangle and a square. The
            // remainder is used as an index, so the seed must not be negative.
            constexpr std::array corners{20, 3, 4};
            mesh.Tint(Bright(shape, seed))
                .Plate(Outlines::Ellipse(Vec2::One * extent, corners[(shape + seed) % 3],
                                         45.0f * shape),
                       center);
        }
    }};
}

// Reflects nothing: it is a pale glowing panel with slanted lighter streaks that suggest glass.
Furnishing Mirror(Vec2 size)
{
    return {[=](MeshBuilder& mesh) {
        mesh.Use(Surface::Metal, Iron).Box({0, 0, 0.015}, {size.x + 0.08, size.y + 0.08, 0.03});
        mesh.Use(Surface::Glowing, Color::Hex(0xa9c3cc)).Panel({0, 0, 0.035}, size);
        const float top = size.y / 2;
        const float slant = size.y * 0.4f;
        mesh.Tint(Color::Hex(0xc6dae0));
        // Here x is the lower left corner of a streak, and the test is on its upper right one,
        // which reaches furthest. A mirror 3 by 2 has a slant of 0.8 and gets streaks at -1.2 and
        // 0.2; one at 1.6 would run over the edge.
        for (float x = 0.3f - size.x / 2; x + slant + 0.3f < size.x / 2; x += 1.4f)
            mesh.Plate({{x, -top}, {x + 0.3, -top}, {x + 0.3 + slant, top}, {x + slant, top}},
                       {0, 0, 0.04});
    }};
}

Furnishing Rug(Vec2 size, Color color)
{
    return {[=](MeshBuilder& mesh) {
        // Three sheets, each 0.005 above the last, leave a border 0.12 wide and a light stripe
        // 0.08 wide around the middle. Both sides of the rug must be longer than 0.4.
        mesh.Use(Surface::Matte, color).Floor(Outlines::Rectangle(size), 0.01f);
        mesh.Tint(Lerp(color, Linen, 0.6f))
            .Floor(Outlines::Rectangle(size - Vec2{0.24, 0.24}), 0.015f);
        mesh.Tint(color).Floor(Outlines::Rectangle(size - Vec2{0.4, 0.4}), 0.02f);
    }};
}

Furnishing Plant(float height)
{
    const auto draw = [=](MeshBuilder& mesh) {
        // The plant is modelled for a height of 1.5 and scaled as a whole, pot included.
        const auto scaled = mesh.At({}, 0, height / 1.5f);
        mesh.Use(Surface::Matte, Color::Hex(0xc9734b)).Cone({}, 0.17f, 0.4f, 10, 0.24f);
        for (int leaf = 0; leaf < 11; ++leaf) {
            // Turning by the golden angle keeps the leaves from lining up above each other. They
            // lean from 8 degrees for the first to 48 for the last, while their length drops from
            // 1.1 to 0.65.
            const auto bent = mesh.At({0, 0.36, 0}, Quat::Euler(8 + 4.0f * leaf, 137.5f * leaf, 0));
            const float length = 1.1f - 0.045f * leaf;
            mesh.Tint(Lerp(Color::Hex(0x3f7f45), Color::Hex(0x7db457), Noise::White(leaf)));
            mesh.Rod({}, {0, length * 0.5, 0}, 0.012f, 3)
                .Ellipsoid({0, length * 0.7, 0}, {0.11, length * 0.32, 0.025}, 6);
        }
    };
    // The box is about that of the pot, and the leaves reach out of it. It has to be scaled
    // separately, because the scaling above acts only on what is drawn.
    return {draw, Vec3{0.4, 0.5, 0.4} * (height / 1.5f)};
}

Furnishing CafeTable(Color seats)
{
    const auto draw = [=](MeshBuilder& mesh) {
        mesh.Use(Surface::Matte, Iron).Cylinder({}, 0.24f, 0.03f).Cylinder({}, 0.035f, 0.72f, 6);
        mesh.Tint(Oak).Cylinder({0, 0.72, 0}, 0.48f, 0.04f, 16);
        mesh.Tint(Linen)
            .Cylinder({0.22, 0.76, 0.08}, 0.04f, 0.08f, 8)
            .Cylinder({-0.2, 0.76, -0.05}, 0.11f, 0.012f, 10);
        for (const float side : {-1.0f, 1.0f}) {
            // Turns both chairs towards the table: the one at positive x faces negative x, and the
            // other way round. It ends with the pass, so the second chair is not placed relative
            // to the first.
            const auto placed = mesh.At({ChairOffset * side, 0, 0}, -90 * side);
            Chair(mesh, seats);
        }
    };
    return {draw, {1.8, 0.76, 0.9}};
}

Furnishing Stool(Color seat)
{
    return {[=](MeshBuilder& mesh) {
        mesh.Use(Surface::Metal, Steel)
            .Cylinder({}, 0.2f, 0.03f)
            .Cylinder({}, 0.03f, 0.72f, 6)
            .Torus({0, 0.3, 0}, 0.15f, 0.012f, 10);
        mesh.Use(Surface::Matte, seat).Cylinder({0, 0.72, 0}, 0.19f, 0.08f);
    }};
}

// The backrest is at negative z, so the sofa is placed with that side to the wall.
Furnishing Sofa(float length, Color cloth)
{
    const auto draw = [=](MeshBuilder& mesh) {
        Legs(mesh, {length - 0.2, 0.7}, 0.12f, Walnut);
        mesh.Tint(cloth.Shaded(0.85f)).BevelBox({0, 0.22, 0}, {length, 0.22, 0.88}, 0.04f);
        mesh.BevelBox({0, 0.55, -0.35}, {length, 0.62, 0.2}, 0.06f);
        for (const float side : {-1.0f, 1.0f})
            mesh.BevelBox({side * (length / 2 - 0.09), 0.4, 0}, {0.2, 0.46, 0.9}, 0.06f);
        // One seat for about 0.85 of length: 2.1 gives two seats and 2.4 gives three. The length
        // must be enough to round to at least one, as the next line divides by it.
        const int seats = Math::RoundToInt(length / 0.85f);
        // The 0.38 is what the two armrests take up between them. At a length of 2.1 the cushions
        // are 0.86 wide.
        const float width = (length - 0.38f) / seats;
        mesh.Tint(cloth);
        for (int seat = 0; seat < seats; ++seat) {
            // Centres the row: two seats lie half a width to either side, and with three the
            // middle one is at 0.
            const float x = width * (seat - (seats - 1) / 2.0f);
            mesh.BevelBox({x, 0.4, 0.08}, {width, 0.16, 0.7}, 0.05f)
                .BevelBox({x, 0.66, -0.2}, {width, 0.42, 0.18}, 0.06f);
        }
    };
    return {draw, {length, 0.8, 0.9}};
}

Furnishing Bench(float length)
{
    const auto draw = [=](MeshBuilder& mesh) {
        Legs(mesh, {length - 0.3, 0.36}, 0.4f, Iron);
        mesh.Use(Surface::Timber, Oak).Box({0, 0.43, 0}, {length, 0.07, 0.5});
    };
    return {draw, {length, 0.46, 0.5}};
}

Furnishing LowTable()
{
    const auto draw = [](MeshBuilder& mesh) {
        Legs(mesh, {0.85, 0.4}, 0.36f, Iron);
        mesh.Tint(Oak).BevelBox({0, 0.38, 0}, {1.05, 0.05, 0.56}, 0.015f);
        mesh.Tint(Bright(1, 1)).Box({-0.2, 0.42, 0}, {0.24, 0.035, 0.18});
        mesh.Tint(Linen).Cylinder({0.25, 0.4, 0.08}, 0.045f, 0.09f, 8);
    };
    return {draw, {1.05, 0.4, 0.56}};
}

Furnishing Counter(float length, Color front, Color top)
{
    const auto draw = [=](MeshBuilder& mesh) {
        // Darker than the slats and set back 0.03 behind their faces, so the gaps between them
        // read as shadow.
        mesh.Use(Surface::Matte, front.Shaded(0.6f)).Box({0, 0.5, -0.02}, {length - 0.06, 1, 0.6});
        // Slats are 0.16 wide and about 0.2 apart. A counter of 2 gets ten, with gaps of 0.04.
        const int slats = Math::RoundToInt(length / 0.2f);
        mesh.Tint(front);
        for (int slat = 0; slat < slats; ++slat)
            mesh.Box({length * ((slat + 0.5f) / slats - 0.5f), 0.55, 0.29}, {0.16, 0.88, 0.04});
        mesh.Use(Surface::Glossy, top).Box({0, 1.03, 0}, {length + 0.1, 0.06, 0.78});
        // Stays half a metre from the end at positive x whatever the length, and keeps the glossy
        // surface of the top.
        mesh.Tint(Iron)
            .Box({length / 2 - 0.5, 1.1, 0}, {0.3, 0.08, 0.28})
            .Box({length / 2 - 0.5, 1.26, 0.08}, {0.3, 0.22, 0.03});
    };
    return {draw, {length, 1.06, 0.7}};
}

Furnishing Shelves(float length, int seed)
{
    const auto draw = [=](MeshBuilder& mesh) {
        mesh.Use(Surface::Matte, Walnut.Shaded(0.8f)).Box({0, 1.05, -0.17}, {length, 2.1, 0.03});
        mesh.Tint(Oak)
            .Box({-length / 2, 1.05, 0}, {0.05, 2.1, 0.38})
            .Box({length / 2, 1.05, 0}, {0.05, 2.1, 0.38});
        // Places are about 0.26 wide, so a length of 1.6 has six in a row.
        const int places = Math::RoundToInt(length / 0.26f);
        for (int row = 0; row < 5; ++row) {
            const float y = 0.08f + 0.5f * row;
            mesh.Tint(Oak).Box({0, y, 0}, {length, 0.04, 0.38});
            // The fifth board is the top of the case and stays empty.
            for (int place = 0; row < 4 && place < places; ++place) {
                const int index = row * places + place;
                // At most 0.36, which fits below the next board 0.5 higher. The width below
                // shrinks as the height grows, from 0.272 for the lowest object to 0.112 for the
                // tallest.
                const float height = Math::Lerp(0.16f, 0.36f, Noise::White(index, seed));
                // Leaves some places empty. The extra argument draws a separate number, so that
                // gaps do not depend on the height.
                if (Noise::White(index, seed, 1) > 0.18f) {
                    mesh.Tint(Bright(index, seed));
                    mesh.Box(
                        {(length - 0.1f) * ((place + 0.5f) / places - 0.5f), y + height / 2, 0.02},
                        {0.4 - height * 0.8, height, 0.2});
                }
            }
        }
    };
    return {draw, {length, 2.1, 0.4}};
}

Furnishing ClothesRack(int seed)
{
    const auto draw = [=](MeshBuilder& mesh) {
        mesh.Use(Surface::Metal, Steel)
            .Tube({{-0.9, 0, 0}, {-0.9, 1.6, 0}, {0.9, 1.6, 0}, {0.9, 0, 0}}, {0.02f}, 5);
        // Points are depth and height, because the shape is extruded along x: the shirts hang side
        // by side with their edges to the front. The collar at 1.55 stays just under the rail at
        // 1.6.
        const Outline shirt{{-0.19, 0.8}, {0.19, 0.8},   {0.2, 1.25}, {0.3, 1.2},  {0.26, 1.44},
                            {0, 1.55},    {-0.26, 1.44}, {-0.3, 1.2}, {-0.2, 1.25}};
        for (int hanger = 0; hanger < 9; ++hanger) {
            // Nine shirts from -0.72 to 0.72, inside the posts at 0.9.
            const float x = 0.18f * (hanger - 4);
            mesh.Use(Surface::Matte, Bright(hanger, seed))
                .ExtrudeAcross(shirt, x - 0.035f, x + 0.035f);
        }
    };
    return {draw, {1.8, 1.6, 0.6}};
}

Furnishing DisplayTable(int seed)
{
    const auto draw = [=](MeshBuilder& mesh) {
        mesh.Use(Surface::Matte, Linen).Box({0, 0.35, 0}, {1.8, 0.7, 0.8});
        mesh.Tint(Oak).Box({0, 0.73, 0}, {2, 0.06, 1});
        for (int pile = 0; pile < 8; ++pile) {
            const float height = Math::Lerp(0.08f, 0.34f, Noise::White(pile, seed));
            // Four columns in two rows: piles 0 to 3 stand at the back and 4 to 7 in front. Adding
            // half the height to the table top at 0.76 rests a pile on it.
            mesh.Tint(Bright(pile, seed))
                .Box({0.46 * (pile % 4 - 1.5), 0.76 + height / 2, pile < 4 ? -0.23 : 0.23},
                     {0.36, height, 0.32});
        }
    };
    return {draw, {2, 0.76, 1}};
}

Furnishing Mannequin(int seed)
{
    const auto draw = [=](MeshBuilder& mesh) {
        mesh.Use(Surface::Matte, Linen)
            .Cylinder({}, 0.4f, 0.2f, 8)
            .Ellipsoid({0, 1.92, 0}, {0.1, 0.13, 0.1}, 6)
            .Cylinder({0, 0.2, 0}, 0.035f, 1.65f, 4);
        // Squeezes the clothes to 0.65 of their depth. The base, head and pole are drawn before it
        // and stay round.
        const auto flattened = mesh.At({}, {}, {1, 1, 0.65});
        mesh.Tint(Bright(0, seed)).Cone({0, 0.6, 0}, 0.34f, 0.7f, 8, 0.15f);
        mesh.Tint(Bright(1, seed))
            .Lathe({}, {{0.16, 1.25}, {0.24, 1.66}, {0.2, 1.73}, {0.04, 1.78}}, 8);
    };
    return {draw, {0.7, 1.9, 0.7}};
}

// Its own foot is at y = 0, so on a counter it must be raised by the 1.06 of the counter's top.
Furnishing CoffeeMachine()
{
    return {[](MeshBuilder& mesh) {
        mesh.Use(Surface::Metal, Steel)
            .Box({0, 0.03, 0}, {0.7, 0.06, 0.44})
            .Box({0, 0.22, -0.1}, {0.7, 0.4, 0.24});
        mesh.Use(Surface::Glossy, Color::Hex(0xb8352c))
            .BevelBox({0, 0.4, 0}, {0.74, 0.18, 0.46}, 0.03f);
        for (const float x : {-0.18f, 0.18f}) {
            mesh.Tint(Iron).Cylinder({x, 0.23, 0.12}, 0.04f, 0.08f, 8);
            mesh.Tint(Linen)
                .Cylinder({x, 0.06, 0.12}, 0.04f, 0.08f, 8)
                .Cylinder({x, 0.49, 0}, 0.04f, 0.07f, 8);
        }
    }};
}

Furnishing Sculpture(int seed)
{
    const auto draw = [=](MeshBuilder& mesh) {
        mesh.Use(Surface::Matte, Linen).Box({0, 0.45, 0}, {0.7, 0.9, 0.7});
        std::vector<Vec3> knot;
        // The last step repeats the first point, a full turn later, so that the tube closes.
        for (int step = 0; step <= 48; ++step) {
            const float turn = Math::Tau * step / 48;
            // Three lobes for an even seed and five for an odd one. The curve goes round the
            // centre twice while its radius swings between 0.17 and 0.43 this many times, which
            // makes it a knot.
            const float lobes = 3.0f + 2 * (seed % 2);
            const float radius = 0.3f + 0.13f * std::cos(lobes * turn);
            // The swing in depth lets the strands pass in front of and behind one another where
            // they cross.
            knot.push_back({radius * std::cos(2 * turn), 1.36 + radius * std::sin(2 * turn),
                            0.15 * std::sin(lobes * turn)});
        }
        mesh.Use(Surface::Metal, seed % 2 ? Color::Hex(0xd9a441) : Color::Hex(0x3e9c8f))
            .Tube(knot, {0.05f}, 6);
    };
    return {draw, {0.7, 1.6, 0.7}};
}

Furnishing Bed(float width, Color blanket)
{
    const auto draw = [=](MeshBuilder& mesh) {
        mesh.Use(Surface::Timber, Walnut)
            .Box({0, 0.17, 0}, {width + 0.1, 0.26, 2.1})
            .Box({0, 0.55, -1.03}, {width + 0.1, 1.1, 0.07});
        mesh.Use(Surface::Matte, Linen).BevelBox({0, 0.4, 0}, {width, 0.22, 2}, 0.06f);
        // The pillows are centred on the two halves of the mattress. A width of 1.4 puts them at
        // 0.35 to either side, each 0.58 wide.
        for (const float side : {-1.0f, 1.0f})
            mesh.BevelBox({side * width / 4, 0.56, -0.74}, {width / 2 - 0.12, 0.13, 0.4}, 0.055f);
        // Slightly wider and higher than the mattress, so that it covers the sides; the folded
        // band after it is larger again and lies over the blanket's edge.
        mesh.Tint(blanket).BevelBox({0, 0.42, 0.32}, {width + 0.06, 0.26, 1.42}, 0.06f);
        mesh.Tint(Lerp(blanket, Linen, 0.5f))
            .BevelBox({0, 0.43, -0.3}, {width + 0.08, 0.27, 0.24}, 0.06f);
    };
    // The height is that of the blanket, not of the headboard, which reaches 1.1.
    return {draw, {width + 0.1, 0.55, 2.1}};
}

Furnishing Kitchen(float length, Color fronts)
{
    const auto draw = [=](MeshBuilder& mesh) {
        // Unit 0 is the tall fridge, unit 1 carries the sink and the last one the hob, so the
        // length must give at least three units for these not to share a place. A length of 2.6
        // gives four.
        const int units = Math::RoundToInt(length / 0.65f);
        const float width = length / units;
        // The centre of a unit. With four units of 0.65 these are -0.975, -0.325, 0.325 and 0.975.
        const auto x = [=](int unit) { return width * (unit + 0.5f) - length / 2; };
        mesh.Use(Surface::Glossy, Color::Grey(0.92f))
            .BevelBox({x(0), 0.95, 0}, {width - 0.02, 1.9, 0.62}, 0.025f);
        mesh.Tint(Iron)
            .Box({x(0), 0.7, 0.31}, {width - 0.04, 0.015, 0.01})
            .Box({x(0) + 0.22, 1.1, 0.33}, {0.025, 0.4, 0.03});
        // Starts after the fridge, which takes the full height. The tiles fill the wall from the
        // worktop up to the cupboards, whose lower edge is at 1.52.
        for (int unit = 1; unit < units; ++unit) {
            mesh.Use(Surface::Matte, fronts).Box({x(unit), 0.46, 0}, {width - 0.02, 0.8, 0.58});
            mesh.Tint(Linen).Box({x(unit), 1.85, -0.13}, {width - 0.02, 0.66, 0.34});
            mesh.Tint(Iron)
                .Box({x(unit), 0.76, 0.3}, {0.24, 0.02, 0.03})
                .Box({x(unit), 1.6, 0.05}, {0.2, 0.02, 0.03});
            mesh.Use(Surface::Timber, Oak).Box({x(unit), 0.885, 0}, {width, 0.05, 0.63});
            mesh.Use(Surface::Tiles, Color::Grey(1))
                .Box({x(unit), 1.21, -0.29}, {width, 0.62, 0.02});
        }
        mesh.Use(Surface::Metal, Steel).Box({x(1), 0.91, 0.02}, {0.46, 0.015, 0.38});
        mesh.Tube(
            {{x(1), 0.9, -0.22}, {x(1), 1.18, -0.22}, {x(1), 1.2, -0.08}, {x(1), 1.12, -0.04}},
            {0.015f}, 5);
        mesh.Tint(Iron)
            .Box({x(units - 1), 0.915, 0}, {0.52, 0.015, 0.46})
            .Box({x(units - 1), 0.42, 0.3}, {0.48, 0.42, 0.01});
        mesh.Tint(Color::Hex(0xd9573f)).Cylinder({x(units - 1) - 0.1, 0.92, 0.06}, 0.11f, 0.14f);
    };
    return {draw, {length, 2.1, 0.64}};
}

Furnishing Desk()
{
    const auto draw = [](MeshBuilder& mesh) {
        Legs(mesh, {1.3, 0.52}, 0.72f, Iron);
        mesh.Box({0, 0.85, -0.18}, {0.05, 0.22, 0.04})
            .Box({0, 1.1, -0.16}, {0.66, 0.4, 0.03})
            .Box({0, 0.77, 0.12}, {0.42, 0.02, 0.14});
        mesh.Use(Surface::Timber, Oak).Box({0, 0.74, 0}, {1.45, 0.04, 0.66});
        mesh.Use(Surface::Glowing, Color::Hex(0x7fd0d8)).Panel({0, 1.1, -0.14}, {0.61, 0.35});
        // Half a turn faces the chair to the desk, and 15 degrees more make it look just left. It
        // moves whatever is drawn after it, so the chair has to come last.
        const auto pulledOut = mesh.At({0.05, 0, 0.5}, 195);
        Chair(mesh, Color::Hex(0x35608f));
    };
    return {draw, {1.45, 0.76, 0.66}};
}

Furnishing Television(float width)
{
    const auto draw = [=](MeshBuilder& mesh) {
        // Half the screen's height added to 0.56, so that the lower edge stays there for any
        // width. A width of 1.4 puts the middle at 0.952.
        const float middle = 0.56f + width * 0.28f;
        mesh.Use(Surface::Timber, Walnut).Box({0, 0.24, 0}, {width + 0.4, 0.42, 0.42});
        mesh.Use(Surface::Matte, Iron)
            .Box({0, middle, 0}, {width, width * 0.56, 0.05})
            .Box({0, 0.5, 0}, {0.3, 0.14, 0.1});
        mesh.Use(Surface::Glowing, Color::Hex(0x27476e))
            .Panel({0, middle, 0.03}, {width - 0.06, width * 0.56 - 0.06});
        mesh.Tint(Color::Hex(0xf0b45a))
            .Plate(Outlines::Ellipse(Vec2::One * (width * 0.09f), 14),
                   {width * 0.2, middle + 0.08, 0.034});
    };
    return {draw, {width + 0.4, 0.5, 0.42}};
}

Furnishing Loudspeaker()
{
    const auto draw = [](MeshBuilder& mesh) {
        mesh.Use(Surface::Matte, Iron).BevelBox({0, 0.9, 0}, {0.8, 1.8, 0.6}, 0.04f);
        // The pairs are the height and radius of a cone. The dark disc is 0.85 as wide as the
        // steel one and 0.005 in front, which leaves a steel ring.
        for (const auto& [y, radius] : {Vec2{0.45, 0.3}, Vec2{1.1, 0.26}, Vec2{1.55, 0.11}}) {
            mesh.Tint(Steel).Plate(Outlines::Ellipse(Vec2::One * radius, 14), {0, y, 0.305});
            mesh.Tint(Color::Grey(0.08f))
                .Plate(Outlines::Ellipse(Vec2::One * (radius * 0.85f), 14), {0, y, 0.31});
        }
    };
    return {draw, {0.8, 1.8, 0.6}};
}

// The handrails and console are at negative z, and the display faces back along the belt.
Furnishing Treadmill()
{
    const auto draw = [](MeshBuilder& mesh) {
        mesh.Use(Surface::Matte, Steel).BevelBox({0, 0.1, 0}, {0.8, 0.16, 1.9}, 0.04f);
        for (const float x : {-0.36f, 0.36f})
            mesh.Tube({{x, 0.1, -0.85}, {x, 1.15, -0.7}, {x, 1.05, -0.15}}, {0.03f}, 5);
        mesh.Tint(Iron)
            .Box({0, 0.185, 0.08}, {0.56, 0.02, 1.6})
            .Box({0, 1.28, -0.72}, {0.72, 0.32, 0.08});
        mesh.Use(Surface::Glowing, Color::Hex(0x6fe0c2)).Panel({0, 1.3, -0.675}, {0.36, 0.18});
    };
    return {draw, {0.8, 1.3, 1.9}};
}

Furnishing WeightBench()
{
    const auto draw = [](MeshBuilder& mesh) {
        Legs(mesh, {0.24, 1}, 0.4f, Steel);
        mesh.Box({-0.5, 0.55, -0.5}, {0.06, 1.1, 0.06}).Box({0.5, 0.55, -0.5}, {0.06, 1.1, 0.06});
        mesh.Tint(Color::Hex(0xb8352c)).BevelBox({0, 0.44, 0}, {0.34, 0.09, 1.3}, 0.03f);
        // Rests on the uprights: they end at 1.1, and the underside of the bar is at 1.102. The
        // weights begin at 0.75, outside the uprights at 0.5.
        Barbell(mesh, {0, 1.12, -0.48}, 1.7f, 0.22f);
    };
    return {draw, {1.5, 1.1, 1.3}};
}

Furnishing DumbbellRack()
{
    const auto draw = [](MeshBuilder& mesh) {
        Legs(mesh, {1.9, 0.36}, 0.85f, Steel);
        for (const float y : {0.4f, 0.85f}) {
            // Set again for the second board, because Barbell has left the builder on metal and
            // iron.
            mesh.Use(Surface::Matte, Steel).Box({0, y, 0}, {2, 0.03, 0.42});
            for (int place = 0; place < 7; ++place) {
                const float radius = 0.05f + 0.008f * place;
                // Raised by its own radius and half the board's thickness, so that it lies on the
                // board whatever its size. The quarter turn points the bars to the front.
                const auto across = mesh.At({0.26 * (place - 3), y + radius + 0.015, 0}, 90);
                Barbell(mesh, {}, 0.36f, radius);
            }
        }
    };
    return {draw, {2, 1, 0.45}};
}

Furnishing WallBars()
{
    return {[](MeshBuilder& mesh) {
        mesh.Use(Surface::Matte, Oak);
        for (const float x : {-0.9f, 0.0f, 0.9f})
            mesh.Box({x, 1.35, 0.07}, {0.06, 2.7, 0.14});
        // Twelve rungs from 0.21 to 2.52, ending below the tops of the posts at 2.7.
        for (int rung = 1; rung <= 12; ++rung)
            mesh.Box({0, 0.21 * rung, 0.1}, {1.8, 0.035, 0.035});
    }};
}

} // namespace Zolvan::Furnishings
