/*
 * Lays out a mall in one Interior: three bays of shops along either side of a three-storey hall,
 * with a stairwell and an atrium cut through the upper floors. BuildMall goes through the floors
 * from the bottom up, adds daylight, fountain, food court and entrance, and builds once the plan
 * is complete. The entrance is at z -End, and a side of -1 or 1 mirrors x. The openings' constants
 * place the slabs, railings and flights, while columns, lamps and benches have positions of their
 * own.
 */
#include "content/economy/interiors/MallRooms.h"

#include "content/economy/interiors/Furnishings.h"
#include "engine/core/Rect.h"
#include "game/economy/lifestyle/BodyRules.h"
#include "game/economy/lifestyle/MallInteriorSite.h"

#include <fmt/format.h>

#include <array>

namespace Zolvan {
namespace {

using namespace Furnishings;
using BodyRules::Dish;
using BodyRules::MenuLine;

constexpr int Floors = 3;
// Floor to floor; the slab above takes 0.5 of it, so 5.5 is left clear.
constexpr float Storey = 6;
constexpr float Side = 28;
constexpr float End = 31.5f;
constexpr float ShopFront = 17;
constexpr float FasciaHeight = 3.7f;

/// Two openings through the upper floors, as x and z: the stairwell and the atrium.
constexpr Rect Stairwell = Rect::Between({-5.6, -20}, {5.6, -5});
// A Rect's y stands for the room's z, so Min().y is the edge nearer the entrance. UpperFloor
// mirrors Max().x for the other side, which needs both openings centred on x 0.
constexpr Rect Atrium = Rect::Between({-8, 1}, {8, 13});

constexpr Finish Paving{Surface::Tiles, Color::Hex(0xe9e0d0)};
constexpr Finish White{Surface::Matte, Color::Hex(0xf5f2ec)};
constexpr std::array Accents{Color::Hex(0xc9683f), Color::Hex(0x2f8f86), Color::Hex(0x5f9147),
                             Color::Hex(0x3f6cae), Color::Hex(0xa8487a), Color::Hex(0xd39c2f)};
// Shop gives even numbers clothes racks and odd ones boxed goods, and these names alternate
// likewise. Their count must stay even, or name and goods fall out of step when the number wraps.
constexpr std::array ShopNames{"ОДЕЖДА", "КНИГИ",   "СПОРТ",  "ПОДАРКИ",
                               "ДЖИНСЫ", "ТЕХНИКА", "ПАЛЬТО", "ИГРУШКИ"};

void Railing(Interior& mall, Vec3 from, Vec3 to)
{
    // The barrier is 1.2 high and centred on its line, so lifting it by 0.6 puts its foot on the
    // floor.
    mall.Barrier(from + Vec3::Up * 0.6f, to + Vec3::Up * 0.6f, {0.1, 1.2});
    mall.Draw([=](MeshBuilder& mesh) {
        constexpr Vec3 Top{0, 1.1, 0};
        // Panes are at most 2 m long: 15 m gives 8 of 1.875 m. The ends may differ in height, as
        // along a flight, since the panes slant while their posts stay upright.
        const int panes = Math::CeilToInt(Distance(from, to) / 2);
        for (int pane = 0; pane < panes; ++pane) {
            const Vec3 a = Lerp(from, to, float(pane) / panes);
            const Vec3 b = Lerp(from, to, float(pane + 1) / panes);
            mesh.Use(Surface::Glass, Color::Hex(0xa9d8de))
                .Quad(a, b, b + Top, a + Top)
                .Quad(b, a, a + Top, b + Top);
            mesh.Use(Surface::Metal, Color::Grey(0.6f)).Beam(a, a + Top, {0.05, 0.05});
            mesh.Use(Surface::Matte, Color::Hex(0xb98a56)).Beam(a + Top, b + Top, {0.09, 0.06});
        }
    });
}

void Flight(Interior& mall, float x, float y)
{
    constexpr int Steps = 32;
    constexpr float HalfWidth = 1.5f;
    const Vec3 foot{x, y, Stairwell.Max().y};
    const Vec3 head{x, y + Storey, Stairwell.Min().y};
    // Feet tread a smooth ramp whose surface runs from foot to head.
    const Vec3 sunk = Quat::LookRotation(head - foot) * Vec3::Down * 0.15f;
    // Sinking the ramp by half its thickness, at right angles to the slope, brings its top face
    // rather than its middle onto the line.
    mall.Barrier(foot + sunk, head + sunk, {2 * HalfWidth, 0.3});
    for (int step = 0; step < Steps; ++step) {
        const Vec3 a = Lerp(foot, head, float(step) / Steps);
        const Vec3 b = Lerp(foot, head, float(step + 1) / Steps);
        // A step rises 6 / 32 = 0.1875 and its top lies 0.09 below b, which is 0.0975 above a.
        // Halfway along the tread the ramp is 0.094 above a, so feet stay level with what is seen.
        mall.Trim(a - Vec3{HalfWidth, 0.25, 0}, b + Vec3{HalfWidth, -0.09, 0},
                  {Surface::Matte, Color::Hex(0xd5c8b2)});
    }
    for (const float side : {-HalfWidth, HalfWidth})
        Railing(mall, foot + Vec3::Right * side, head + Vec3::Right * side);
}

void UpperFloor(Interior& mall, int floor, Color accent)
{
    const float y = Storey * floor;
    const auto slab = [&](float x0, float x1, float z0, float z1) {
        mall.Block({x0, y - 0.5, z0}, {x1, y, z1}, Paving);
        mall.Trim({x0, y - 0.54, z0}, {x1, y - 0.5, z1}, White);
    };
    // Three slabs span the full width before, between and behind the openings; the loop fills in
    // beside them. On the -1 side x0 is larger than x1, which works because Block and Trim sort
    // their corners.
    slab(-Side, Side, -End, Stairwell.Min().y);
    slab(-Side, Side, Stairwell.Max().y, Atrium.Min().y);
    slab(-Side, Side, Atrium.Max().y, End);
    for (const Rect& opening : {Stairwell, Atrium}) {
        const float near = opening.Min().y;
        const float far = opening.Max().y;
        for (const float side : {-1.0f, 1.0f}) {
            const float x = side * opening.Max().x;
            slab(x, side * Side, near, far);
            Railing(mall, {x, y, near}, {x, y, far});
            mall.Trim({x - 0.04, y - 0.4, near}, {x + 0.04, y - 0.2, far},
                      {Surface::Glowing, Lerp(accent, Color::Grey(1), 0.4f)});
        }
    }
    mall.Put(CityWindow({22, 3.4}), {0, y + 2.9, -End});
    const auto across = [&](float halfWidth, float z) {
        Railing(mall, {-halfWidth, y, z}, {halfWidth, y, z});
    };
    across(Atrium.Max().x, Atrium.Min().y);
    across(Atrium.Max().x, Atrium.Max().y);
    // Flights stand at x -4 and 4 and are 3 wide, so a rail from -2.5 to 2.5 closes the gap
    // between them and leaves the way to them open. At the foot end of the top floor no flight
    // begins, so the rail there spans the whole stairwell.
    across(2.5f, Stairwell.Min().y);
    across(floor == Floors - 1 ? Stairwell.Max().x : 2.5f, Stairwell.Max().y);
}

/// Plate glass from a shop's `corner` to its doorway at z `jamb`, with goods on show behind it.
void ShopWindow(Interior& mall, Vec3 corner, float jamb, int number)
{
    const Vec3 door{corner.x, corner.y, jamb};
    const Vec3 top = Vec3::Up * FasciaHeight;
    const Finish frame{Surface::Matte, Color::Hex(0x39434c)};
    // Barrier and Trim take the place of Block, which would also enter the glass as an occluder in
    // the baked light.
    mall.Barrier(corner + top / 2, door + top / 2, {0.1, FasciaHeight});
    mall.Trim(corner - Vec3{0.01, 0, 0}, door + top + Vec3{0.01, 0, 0},
              {Surface::Glass, Color::Hex(0xdff0f2)});
    mall.Trim(corner - Vec3{0.06, 0, 0}, door + Vec3{0.06, 0.25, 0}, frame);
    for (const float share : {0.0f, 0.5f, 1.0f}) {
        const Vec3 post = Lerp(corner, door, share);
        mall.Trim(post - Vec3{0.07, 0, 0.07}, post + top + Vec3{0.07, 0, 0.07}, frame);
    }

    const float side = Math::Sign(corner.x);
    // Goods stand at shares of the way from corner to door, as the window at `far` runs backwards
    // in z. For corner -24 and jamb -16.5 they are at about -22 and -18.5, with seeds number + 22
    // and number + 19.
    for (const float share : {0.27f, 0.73f}) {
        const Vec3 spot = Lerp(corner, door, share) + Vec3::Right * side;
        const int seed = number + Math::RoundToInt(std::abs(spot.z));
        mall.Put(number % 2 ? DisplayTable(seed) : Mannequin(seed), spot, -90 * side);
    }
}

/// A shop that opens towards the middle of the mall, from `near` to `far` along z.
void Shop(Interior& mall, float side, float y, float near, float far, int number)
{
    const Color color = Accents[number % Accents.size()];
    const float middle = (near + far) / 2;
    const float front = side * ShopFront;
    const float yaw = -90 * side;
    // This builds the wall at `near` alone: the next bay's wall closes `far`, and the last bay
    // ends at the mall's outer wall.
    mall.Block({front, y, near - 0.15}, {side * Side, y + Storey - 0.5, near + 0.15},
               {Surface::Plaster, Lerp(color, Color::Grey(1), 0.6f)});
    mall.Trim({front - 0.2, y + FasciaHeight, near}, {front + 0.2, y + Storey - 0.5, far},
              {Surface::Matte, color});
    mall.Trim({front, y, near}, {side * Side, y + 0.02, far},
              {Surface::Timber, Color::Hex(0xd2ab7c)});
    mall.Sign(ShopNames[number % ShopNames.size()], {front - side * 0.25, y + 4.6, middle}, yaw, 1);
    mall.Glow({side * 22, y + 3.5, middle}, {0.5f, 0.45f, 0.36f}, 11);

    // Clothes and boxed goods alternate, as the names do.
    const bool clothes = number % 2 == 0;
    for (const float along : {-5.0f, 0.0f, 5.0f}) {
        // Adds 0, 5 or 10 to number * 9. Divided by 9 these leave 0, 5 and 1, so shops with
        // different numbers do not share a painting's seed.
        const int seed = number * 9 + static_cast<int>(along) + 5;
        mall.Put(Painting({2.4, 1.5}, seed), {side * Side, y + 3.4, middle + along}, yaw);
        mall.Put(along == 0 ? Shelves(4, seed)
                 : clothes  ? ClothesRack(seed)
                            : Shelves(2, seed),
                 {side * (Side - 0.4), y, middle + along}, yaw);
        mall.Put(clothes && along != 0 ? ClothesRack(seed + 1) : DisplayTable(seed),
                 {side * 22, y, middle + along * 0.8}, yaw);
    }
    mall.Put(Rug({3, 5}, Lerp(color, Color::Grey(1), 0.25f)), {side * 19.2, y + 0.02, middle});
    ShopWindow(mall, {front, y, near}, middle - 2.5f, number);
    ShopWindow(mall, {front, y, far}, middle + 2.5f, number);
    mall.Put(Counter(2.4f, color, White.tint), {side * 21.5, y, far - 1.6}, 180);
}

/// A board that hangs from the ceiling before the stairs.
void FloorSign(Interior& mall, int floor, Color accent)
{
    constexpr Vec3 Half{1.4, 0.45, 0.05};
    const float ceiling = Storey * (floor + 1) - 0.5f;
    const Vec3 board{0, ceiling - 1.5f, Stairwell.Max().y + 0.6f};
    mall.Trim(board - Half, board + Half, {Surface::Matte, accent.Shaded(0.7f)});
    // One loop serves both cords and both faces: `side` is the x of a cord and also chooses the
    // front or back of the board for the text.
    for (const float side : {-1.0f, 1.0f}) {
        const Vec3 cord = board + Vec3::Right * side;
        mall.Trim(cord - Vec3{0.02, 0, 0.02}, (cord + Vec3{0.02, 0, 0.02}).WithY(ceiling),
                  {Surface::Matte, Color::Hex(0x39434c)});
        mall.Sign(fmt::format("{} этаж", floor + 1), board + Vec3{0, 0, side * 0.07f},
                  side > 0 ? 0 : 180, 0.6f);
    }
}

void Concourse(Interior& mall, const CityVenue& venue, int floor, int index)
{
    constexpr std::array<float, 4> Partitions{-24, -4, 14, End};
    const float y = Storey * floor;
    for (const float side : {-1.0f, 1.0f}) {
        // Four borders make three bays. The six shops of a floor get consecutive numbers and so
        // six different accents; adding 7 per storey keeps a number from coming twice in one mall.
        for (int bay = 0; bay < 3; ++bay)
            Shop(mall, side, y, Partitions[bay], Partitions[bay + 1],
                 index + floor * 7 + bay * 2 + (side > 0));
        for (const float z : {-24.0f, -12.0f, 0.0f, 14.0f}) {
            mall.Block({side * 10 - 0.4, y, z - 0.4}, {side * 10 + 0.4, y + Storey - 0.5, z + 0.4},
                       White);
            mall.Put(Plant(2.2f), {side * 10, y, z + 1.2});
            const Vec3 lamp{side * 13.5, y + Storey - 0.58, z + 3};
            mall.Trim(lamp - Vec3{0.25, 0, 3}, lamp + Vec3{0.25, 0.04, 3},
                      {Surface::Glowing, Color::Grey(1)});
            mall.Glow(lamp + Vec3::Down * 1.5f, Color::Grey(0.22f), 11);
        }
        mall.Put(Bench(3), {side * 10, y, 7}, 90);
        mall.Trim({side * 12.6, y, -End}, {side * 14.4, y + 0.012, End},
                  {Surface::Tiles, Lerp(Accents[index % Accents.size()], Paving.tint, 0.6f)});

        const int number = 11 * index + 5 * floor + (side > 0 ? 3 : 0);
        // The starting position is relative to the root, whereas the route's points include
        // venue.interior. On side 1 the route runs from z -27 to 12, on side -1 from 27 to -12.
        const Vec3 lane = venue.interior + Vec3{side * 13.5, y, 0};
        mall.Person(
            "MallShopper", {side * 13.5, y, 0}, 0,
            {.number = number,
             .attire = {number % 2 == 0},
             .route = {lane + Vec3::Back * (27 * side), lane + Vec3::Forward * (12 * side)}});
    }
    FloorSign(mall, floor, Accents[index % Accents.size()]);
}

void FoodCourt(Interior& mall, Vec3 counter, Color accent, int index)
{
    // The rest is placed from this spot, whose height is that of the top floor, 12, whatever the
    // offset's own. Going up in z come counter, seller, kitchen and wall.
    const Vec3 spot = counter.WithY(Storey * (Floors - 1));
    mall.Put(Counter(9, accent, White.tint), spot + Vec3{0, 0, 1.2}, 180);
    mall.Put(CoffeeMachine(), spot + Vec3{3, 1.06, 1.2}, 180);
    mall.Block(spot + Vec3{-5, 0, 4}, spot + Vec3{5, 4.6, 4.4},
               {Surface::Plaster, accent.Shaded(0.7f)});
    mall.Put(Kitchen(7.8f, accent), spot + Vec3{0, 0, 3.65}, 180);
    mall.Sign("ФУД-КОРТ", spot + Vec3{0, 3.8, 3.95}, 180, 0.9f);
    mall.Sign(fmt::format("{}     {}", MenuLine(Dish::Burger), MenuLine(Dish::LightMeal)),
              spot + Vec3{0, 2.8, 3.95}, 180, 0.3f);
    mall.Person("FoodCourtSeller", spot + Vec3{0.5, 0, 2.3}, 180,
                {.number = index, .attire = {true}, .activity = AmbientActivity::Talk});
    for (const float x : {-10.5f, -7.0f, 7.0f, 10.5f}) {
        for (const float z : {-3.0f, 1.0f, 5.0f})
            mall.Put(CafeTable(accent), spot + Vec3{x, 0, z});
        // One lamp hangs over a column of three tables. At 15.2 its cord, at most 2.3 long, just
        // meets the roof at 17.5.
        mall.Pendant(spot + Vec3{x, 3.2, 1}, accent, 8);
    }
    // The positions must match a table from the loops above, or the diner sits beside none.
    mall.Diner(spot + Vec3{-7, 0, -3}, -1, 20 + index);
    mall.Diner(spot + Vec3{7, 0, 1}, 1, 31 + index);
}

void EntranceHall(Interior& mall, const std::string& title, Color accent)
{
    for (const float x : {-0.68f, 0.68f})
        mall.Put(Door(accent), {x, 0, -End});
    mall.Trim({-2.4, 0, -End}, {2.4, Storey - 0.5, 0.015 - End},
              {Surface::Timber, Color::Hex(0xb98a56)});
    mall.Trim({-1.2, 2.5, -End}, {1.2, 3.1, 0.06 - End}, {Surface::Glowing, Color::Hex(0x1f8a54)});
    mall.Sign("ВЫХОД", {0, 2.8, 0.09 - End}, 0, 0.42f);
    mall.Trim({-5.6, 4.2, Stairwell.Min().y - 0.2}, {5.6, 5.5, Stairwell.Min().y},
              {Surface::Matte, accent});
    // Set 0.04 in front of the board, on the entrance side, so that text and board do not share a
    // plane.
    mall.Sign(title, {0, 4.85, Stairwell.Min().y - 0.24}, 180, 0.9f);

    mall.Put(Rug({4, 10}, accent), {0, 0, 5.6 - End});
    for (const float side : {-1.0f, 1.0f}) {
        mall.Put(CityWindow({12, 3.8}), {side * 9, 2.6, -End});
        mall.Put(Sofa(2.6f, accent), {side * 6, 0, -24}, -90 * side);
        mall.Put(Plant(2), {side * 3.2, 0, -21.5});
        mall.Pendant({side * 3.5, 3.4, -24.5}, accent, 7);
    }
}

void Fountain(Interior& mall)
{
    const auto draw = [](MeshBuilder& mesh) {
        mesh.Use(Surface::Matte, Color::Hex(0xd9cdb8))
            .Lathe({}, {{2.8, 0}, {2.8, 0.5}, {2.5, 0.5}, {2.5, 0.2}}, 24);
        mesh.Lathe(
            {},
            {{0.5, 0.2}, {0.25, 1.2}, {1.2, 1.6}, {0.2, 1.6}, {0.15, 2.3}, {0.6, 2.6}, {0, 2.6}},
            16);
        // The water's radius of 2.52 passes the basin's inner 2.5, so its edge is hidden in the
        // rim.
        mesh.Use(Surface::Glowing, Color::Hex(0x6cc4d4)).Cylinder({0, 0.3, 0}, 2.52f, 0.06f, 24);
        mesh.Use(Surface::Glass, Color::Hex(0xc9f0f7))
            .Lathe({}, {{1.45, 0.36}, {1.22, 1.6}}, 16)
            .Lathe({}, {{0.75, 1.6}, {0.6, 2.6}}, 12);
    };
    const Vec3 middle = Vec3::FromXZ(Atrium.Center());
    // No solid size is given, so Put adds no box, whose corners would block the way round the
    // basin. Two round barriers do that work, 0.5 high for the basin and 2.6 for the bowls.
    mall.Put({draw}, middle);
    mall.RoundBarrier(middle, 2.8f, 0.5f);
    mall.RoundBarrier(middle, 1.45f, 2.6f);
}

} // namespace

void BuildMall(SceneObject& root, const CityVenue& venue, int index)
{
    constexpr float Roof = Storey * Floors - 0.5f;
    const Color accent = Accents[index % Accents.size()];
    Interior mall({{-Side, 0, -End}, {Side, Roof, End}}, Paving,
                  {Surface::Plaster, Color::Hex(0xf0e9dd)}, {0.92f, 0.9f, 0.87f}, 3);

    for (int floor = 0; floor < Floors; ++floor) {
        Concourse(mall, venue, floor, index);
        // The room's own floor serves the ground storey, so slabs start at floor 1; flights stop
        // one floor short, as the top has none above it.
        if (floor > 0)
            UpperFloor(mall, floor, accent);
        if (floor < Floors - 1) {
            Flight(mall, -4, Storey * floor);
            Flight(mall, 4, Storey * floor);
        }
        mall.Put(CityWindow({22, 3.4}), {0, Storey * floor + 2.9, End}, 180);
    }
    for (const Rect& opening : {Stairwell, Atrium}) {
        mall.Trim(Vec3::FromXZ(opening.Min(), Roof - 0.05f), Vec3::FromXZ(opening.Max(), Roof),
                  {Surface::Daylit, Color::Hex(0xd8ecfb)});
        mall.Glow(Vec3::FromXZ(opening.Center(), 10), {0.3f, 0.33f, 0.36f}, 22);
    }
    Fountain(mall);
    FoodCourt(mall, venue.counterOffset, accent, index);

    EntranceHall(mall, venue.title, accent);
    mall.BuildUnder(root);

    MallInteriorSite& site = root.Add<MallInteriorSite>();
    site.venueIndex = index;
    site.floors = Floors;
}

} // namespace Zolvan
