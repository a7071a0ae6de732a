/*
 * Plans four kinds of venue inside the same shell and builds the one that the venue's kind
 * selects. Hall makes the shell, with door, counter, attendant and lights for people, and returns
 * a plan that Club, Eatery, Gallery or Gym goes on to furnish. The door is at Front, the counter
 * towards Back, and a side of -1 or 1 mirrors x. A gym also gets its bag and target as separate
 * objects, placed by coordinates that must agree with the rug and lane in its plan.
 */
#include "content/economy/interiors/VenueRooms.h"

#include "content/economy/interiors/Furnishings.h"
#include "engine/render/MeshRenderer.h"
#include "game/economy/lifestyle/BodyRules.h"
#include "game/economy/lifestyle/BoxingBagMotion.h"

#include <array>

namespace Zolvan {
namespace {

using namespace Furnishings;
using BodyRules::Dish;
using BodyRules::MenuLine;

constexpr float Side = 8;
constexpr float Front = -7.2f;
constexpr float Back = 7.4f;
constexpr float Height = 4.4f;
constexpr float CounterLine = 5.1f;
constexpr Color WarmWhite = Color::Hex(0xfff1de);

/// The door at the front, and a counter with its attendant under the venue's name at the back.
Interior Hall(const CityVenue& venue, int index, Finish floor, Finish walls, Color accent,
              Color ambient)
{
    Interior hall({{-Side, 0, Front}, {Side, Height, Back}}, floor, walls, ambient);
    hall.Put(Door(accent), {0, 0, Front});
    hall.Trim({-0.5, 2.45, Front}, {0.5, 2.8, Front + 0.06},
              {Surface::Glowing, Color::Hex(0x1f8a54)});
    hall.Sign("ВЫХОД", {0, 2.62, Front + 0.08}, 0, 0.22f);

    hall.Put(Counter(4.6f, accent, Color::Hex(0xe9e2d4)), {0, 0, CounterLine}, 180);
    hall.Trim({-3, 2.95, Back - 0.06}, {3, 3.85, Back}, {Surface::Matte, accent.Shaded(0.55f)});
    hall.Sign(venue.title, {0, 3.4, Back - 0.09}, 180, 0.46f, WarmWhite);
    // Stands behind the counter and faces the door. Odd and even `index` differ in attire, and the
    // number moves on by 5 per venue.
    hall.Person(
        "VenueAttendant", {0.4, 0, CounterLine + 1}, 180,
        {.number = 3 + 5 * index, .attire = {index % 2 == 1}, .activity = AmbientActivity::Talk});
    for (const float z : {-3.5f, 3.5f})
        hall.LightPeople({0, 3.6, z},
                         venue.kind == VenueKind::Club ? Color::Hex(0xe0b0ff) : WarmWhite, 13);
    return hall;
}

void CeilingPanels(Interior& hall)
{
    for (const float x : {-4.5f, 0.0f, 4.5f}) {
        for (const float z : {-4.0f, 0.3f, 4.6f}) {
            hall.Trim({x - 1, Height - 0.06, z - 0.2}, {x + 1, Height, z + 0.2},
                      {Surface::Glowing, Color::Grey(1)});
            hall.Glow({x, Height - 1, z}, Color::Grey(0.4f), 7);
        }
    }
}

void CeilingBeams(Interior& hall, Finish finish)
{
    // These beams miss the rows of CeilingPanels at z -4, 0.3 and 4.6, so a room can have both;
    // move one set with an eye on the other.
    for (const float z : {-6.2f, -2.0f, 2.5f})
        hall.Trim({-Side, Height - 0.25, z - 0.12}, {Side, Height, z + 0.12}, finish);
}

void BackShelves(Interior& hall, int seed)
{
    // Two shelves of 2.8 leave 0.2 between them, and the seed goes up by one for the second, so
    // the pair is not coloured from the same seed.
    for (const float x : {-1.5f, 1.5f})
        hall.Put(Shelves(2.8f, seed++), {x, 0, Back - 0.22}, 180);
}

Interior Club(const CityVenue& venue, int index)
{
    constexpr std::array Neon{Color::Hex(0xff4fa3), Color::Hex(0x47d6ff), Color::Hex(0xa06bff),
                              Color::Hex(0xffb347)};
    Interior club =
        Hall(venue, index, {Surface::Tiles, Color::Hex(0x6a6480)},
             {Surface::Stone, Color::Hex(0x8d80ad)}, Color::Hex(0x8a3f8f), {0.52f, 0.47f, 0.66f});
    BackShelves(club, index);
    for (const float x : {-2.0f, -1.1f, 1.1f, 2.0f}) {
        club.Put(Stool(Neon[0]), {x, 0, CounterLine - 0.75});
        club.Pendant({x, 2.6, CounterLine}, Color::Hex(0x2a2438), 3.5f);
    }

    for (int tile = 0; tile < 36; ++tile) {
        // Six rows of six cover x -3 to 3 and z -3.5 to 2.5. The division tile / 6 is between
        // whole numbers and gives the row: tile 8 is in row 1, with its corner at x -1, z -2.5.
        const Vec3 corner{tile % 6 - 3, 0, tile / 6 - 3.5};
        // Neighbours in a row differ by 7 in the colour sum and those a row apart by 43, neither a
        // multiple of 4, so their colours differ. Adding the row to the parity gives a chequered
        // pattern; with six tiles to a row, tile % 2 alone would give stripes.
        const Color color =
            Neon[(tile * 7 + tile / 6) % Neon.size()].Shaded((tile + tile / 6) % 2 ? 0.8f : 0.4f);
        club.Trim(corner + Vec3{0.04, 0, 0.04}, corner + Vec3{0.96, 0.015, 0.96},
                  {Surface::Glowing, color});
    }
    club.Draw([](MeshBuilder& mesh) {
        mesh.Use(Surface::Glowing, Color::Grey(0.3f))
            .Rod({0, 3.7, -0.5}, {0, Height, -0.5}, 0.015f, 4);
        for (int facet = 0; facet < 120; ++facet) {
            // Even steps in the sine are even steps in height, which spread the facets evenly over
            // the ball, from about -83 to 83 degrees. Turning by 137.5 degrees, the golden angle,
            // keeps them from lining up in columns.
            const float pitch = Math::Degrees(std::asin((facet + 0.5f) / 60 - 1));
            const auto turned = mesh.At({0, 3.45, -0.5}, Quat::Euler(pitch, 137.5f * facet, 0));
            mesh.Tint(Lerp(Color::Grey(0.55f + 0.15f * (facet % 4)), Color::Hex(0xb9a6ff), 0.3f))
                .Panel({0, 0, 0.3}, {0.11, 0.11});
        }
    });

    for (const float side : {-1.0f, 1.0f}) {
        club.Put(Loudspeaker(), {side * 5.5, 0, Back - 0.8}, 180);
        for (int booth = 0; booth < 3; ++booth) {
            const float z = -4.5f + 3.8f * booth;
            // Booths across from each other take neighbouring colours from the list, not the same
            // one.
            const Color neon = Neon[(booth + (side > 0)) % Neon.size()];
            club.Put(Sofa(2.6f, Color::Hex(0xb03a5e)), {side * (Side - 0.55), 0, z}, -90 * side);
            club.Put(LowTable(), {side * (Side - 1.9), 0, z}, 90);
            club.Trim({side * Side, 2.3, z - 1.4}, {side * (Side - 0.06), 2.38, z + 1.4},
                      {Surface::Glowing, neon});
            club.Glow({side * (Side - 0.9), 2.3, z}, neon, 5);
        }
        club.Person("ClubDancer", {side * 1.9, 0, side - 0.3}, -90 * side,
                    {.number = side > 0 ? 12 : 22,
                     .attire = {side > 0},
                     .activity = AmbientActivity::Dance});
    }
    club.Person("ClubDancer", {-0.9, 0, 1.4}, 160,
                {.number = 35, .attire = {true}, .activity = AmbientActivity::Dance});
    // Sits on the sofa of the middle booth at -x, which spans z -2 to 0.6; if the booths move,
    // this position has to follow.
    club.Person("ClubGuest", {0.65 - Side, 0, -0.3}, 90,
                {.number = 41, .activity = AmbientActivity::Lounge});
    CeilingBeams(club, {Surface::Glowing, Neon[2].Shaded(0.8f)});
    club.Glow({0, 1.5, -0.5}, Color::Hex(0x8f6fd0), 8);
    return club;
}

Interior Eatery(const CityVenue& venue, int index)
{
    const Color accent = index % 2 ? Color::Hex(0xc4643a) : Color::Hex(0x3f8f7a);
    Interior eatery = Hall(venue, index, {Surface::Tiles, Color::Hex(0xe2cfb0)},
                           {Surface::Plaster, Color::Hex(0xf3e3c4)}, accent, {0.84f, 0.83f, 0.82f});
    BackShelves(eatery, index);
    eatery.Put(CoffeeMachine(), {1.6, 1.06, CounterLine}, 180);
    eatery.Put(Kitchen(3.9f, accent), {-5.6, 0, Back - 0.33}, 180);
    eatery.Trim({3.8, 1.3, Back - 0.05}, {7.2, 3.2, Back}, {Surface::Matte, Color::Hex(0x2b3532)});
    eatery.Sign(fmt::format("МЕНЮ\n{}\n{}", MenuLine(Dish::Burger), MenuLine(Dish::LightMeal)),
                {5.5, 2.25, Back - 0.08}, 180, 0.21f, WarmWhite);
    eatery.Glow({0, 2.6, CounterLine - 0.4}, {0.6f, 0.52f, 0.4f}, 6);
    eatery.Put(Rug({2, 9}, accent.Shaded(0.8f)), {0, 0, -1.2});

    for (const float side : {-1.0f, 1.0f}) {
        // Starts at 0.12, on top of the skirting that Interior draws.
        eatery.Trim({side * Side, 0.12, Front}, {side * (Side - 0.04), 1.1, Back},
                    {Surface::Timber, accent.Shaded(0.9f)});
        eatery.Put(Plant(1.9f), {side * 1.7, 0, Front + 0.6});
        for (int row = 0; row < 3; ++row) {
            const float z = -4.6f + 3.4f * row;
            // Left unturned, with chairs along x as Diner expects. The outer tables are turned by
            // 90, so their chairs lie along z and Diner does not fit them.
            eatery.Put(CafeTable(accent), {side * 3.2, 0, z});
            eatery.Put(CafeTable(Color::Hex(0xe3b04b)), {side * 6.5, 0, z}, 90);
            eatery.Put(CityWindow({2.2, 1.8}), {side * Side, 2.3, z}, -90 * side);
            eatery.Pendant({side * 4.2, 2.7, z}, accent, 5);
        }
        eatery.Put(Painting({2.4, 1.5}, index + (side > 0)), {side * 4.6, 2.2, Front});
    }
    // The first two face each other across a table in the second row, and the third sits in the
    // last row. Their x and z must match the loop's tables at 3.2 to either side and at z -4.6,
    // -1.2 or 2.2.
    eatery.Diner({-3.2, 0, -1.2}, -1, 7 + index);
    eatery.Diner({-3.2, 0, -1.2}, 1, 18 + index);
    eatery.Diner({3.2, 0, 2.2}, 1, 29 + index);
    CeilingBeams(eatery, {Surface::Matte, Color::Hex(0x9a7048)});
    return eatery;
}

Interior Gallery(const CityVenue& venue, int index)
{
    Interior gallery =
        Hall(venue, index, {Surface::Timber, Color::Hex(0xd9bb90)},
             {Surface::Matte, Color::Hex(0xf1efea)}, Color::Hex(0x44586e), Color::Grey(0.76f));
    CeilingPanels(gallery);
    CeilingBeams(gallery, {Surface::Matte, Color::Hex(0x44586e)});
    for (const float side : {-1.0f, 1.0f}) {
        // The offsets below are 0 to 3, 5 and 6, so one side uses seeds 10 to 16 and the other 20
        // to 26, and no two paintings share one.
        const int seed = side > 0 ? 10 : 20;
        for (int place = 0; place < 4; ++place) {
            const float z = -5.1f + 3.4f * place;
            gallery.Put(Painting(place % 2 ? Vec2{1.4, 1.9} : Vec2{2.3, 1.5}, seed + place),
                        {side * Side, 2, z}, -90 * side);
            gallery.Glow({side * (Side - 1), 3, z}, {0.4f, 0.35f, 0.27f}, 3);
        }
        gallery.Put(Painting({3, 2}, seed + 5), {side * 5.5, 2.1, Back}, 180);
        gallery.Put(Painting({3.4, 2}, seed + 6), {side * 4.6, 2.1, Front});
        gallery.Put(Sculpture(side > 0), {side * 3, 0, 1.4});
        gallery.Put(Bench(2.4f), {side * 4.6, 0, -2.2}, 90);
    }
    // Faces the wall at -x, close to the picture at z 1.7.
    gallery.Person("GalleryVisitor", {-6, 0, 1.6}, 270,
                   {.number = 9, .activity = AmbientActivity::Phone});
    return gallery;
}

Interior Gym(const CityVenue& venue, int index)
{
    const Color accent = index % 2 ? Color::Hex(0x2f7fb5) : Color::Hex(0xe07b2f);
    Interior gym = Hall(venue, index, {Surface::Tiles, Color::Hex(0x8f979c)},
                        {Surface::Plaster, Color::Hex(0xe6e8e6)}, accent, Color::Grey(0.76f));
    CeilingPanels(gym);
    gym.Put(Rug({2.2, 3.2}, Color::Hex(0x2f9a86)), {0, 0, 2.9});
    gym.Put(DumbbellRack(), {5.2, 0, Back - 0.4}, 180);
    gym.Put(WeightBench(), {4.6, 0, 4}, 180);
    gym.Put(Bench(2.6f), {-5.5, 0, Front + 0.5});
    for (const float z : {0.4f, 2.0f, 3.6f})
        gym.Put(Treadmill(), {6.8, 0, z}, 270);
    gym.Put(CityWindow({5, 1.6}), {Side, 2.5, 2}, 270);
    for (const float side : {-1.0f, 1.0f})
        gym.Trim({side * Side, 1, Front}, {side * (Side - 0.03), 1.35, Back},
                 {Surface::Matte, accent});
    for (int locker = 0; locker < 10; ++locker) {
        // Lockers are 0.59 wide and set 0.62 apart, which leaves gaps of 0.03; the ten run from z
        // -3 to 3.17.
        const float z = -3.0f + 0.62f * locker;
        gym.Block({-Side, 0, z}, {0.5 - Side, 2, z + 0.59},
                  {Surface::Matte, accent.Shaded(locker % 2 ? 1 : 0.85f)});
        gym.Trim({0.5 - Side, 1, z + 0.08}, {0.53 - Side, 1.18, z + 0.11},
                 {Surface::Metal, Color::Grey(0.9f)});
    }

    CeilingBeams(gym, {Surface::Matte, accent.Shaded(0.8f)});
    gym.Put(Mirror({4.2, 2}), {5.4, 1.7, Back}, 180);
    gym.Put(Mirror({4.2, 2}), {5, 1.5, Front});
    gym.Put(WallBars(), {-6.3, 0, Back}, 180);
    gym.Put(Painting({2.2, 1.3}, index), {-5.5, 2.1, Front});
    gym.Put(Plant(1.9f), {-1.6, 0, Front + 0.6});
    gym.Person("GymVisitor", {2.9, 0, 3}, 230,
               {.number = 14 + index, .activity = AmbientActivity::Phone});

    // Lies beneath the bag, which AddTrainingGear hangs at x 5, z -2.5.
    gym.Put(Rug({3.6, 3.6}, Color::Hex(0xb8402f)), {5, 0, -3});
    gym.Sign("БОКС", {Side - 0.05, 2.7, -3}, 270, 0.7f, accent.Shaded(0.8f));

    // Strip, mark and end wall are centred on x -3.4, where AddTrainingGear puts the target. Its
    // discs reach back 0.2 from z 5 and so meet the wall's face at 5.2.
    gym.Trim({-4.2, 0, -3.9}, {-2.6, 0.012, 5.2}, {Surface::Matte, Color::Hex(0x3f4a52)});
    // At 0.02 the mark rises above the strip's 0.012, or the strip would cover it.
    gym.Trim({-3.9, 0, -3.8}, {-2.9, 0.02, -3}, {Surface::Matte, Color::Hex(0xf0c040)});
    gym.Block({-4.4, 0, 5.2}, {-2.4, 2.7, 5.5}, {Surface::Timber, Color::Hex(0xa07a50)});
    gym.Sign("ТИР", {-3.4, 2.35, 5.17}, 180, 0.4f);
    return gym;
}

/// Adds what the boxing and shooting lessons use, as objects of their own.
void AddTrainingGear(SceneObject& root)
{
    // Being static, it can be used by the recipes below without a capture, even after this
    // function has returned. Its lamp is placed in the frame of a piece's mesh, not of the room,
    // as Apply works on the mesh before the object is positioned.
    static const BakedLight light{Color::Grey(0.7f), 1, {{{-1, 0, -3}, Color::Grey(0.9f), 9}}};
    const auto add = [](SceneObject& parent, const char* name, Vec3 position,
                        Kit::Drawing drawing) -> SceneObject& {
        const auto mesh = Mesh::FromRecipe(name, [=] {
            MeshBuilder builder;
            drawing(builder);
            return light.Apply(builder.Finish());
        });
        return Kit::AddMesh(parent, name, mesh, BakedLight::Palette(), position).Object();
    };

    // The bag swings about its hook.
    add(root.CreateChild("BoxingArea", {5, 0, -2.5}), "BoxingBag", {0, Height, 0},
        [](MeshBuilder& mesh) {
            // The origin is the hook at the ceiling, so the parts hang at negative y. The bag's
            // lowest point is -3.45 - 0.23 = -3.68, which is 0.72 above the floor.
            mesh.Use(Surface::Metal, Color::Grey(0.6f))
                .Rod({}, {0, -2.2, 0}, 0.015f, 4)
                .Cone({0, -2.4, 0}, 0.16f, 0.25f, 4);
            mesh.Use(Surface::Matte, Color::Hex(0xc2352b))
                .Capsule({0, -2.55, 0}, {0, -3.45, 0}, 0.23f, 0.23f, 14);
            mesh.Tint(Color::Grey(0.15f)).Cylinder({0, -3.1, 0}, 0.235f, 0.2f, 14);
        })
        .Add<BoxingBagMotion>();

    add(root.CreateChild("ShootingLane", {-3.4, 0, 0}), "ShootingTarget", {0, 1.4, 5},
        [](MeshBuilder& mesh) {
            for (int ring = 0; ring < 5; ++ring) {
                mesh.Use(Surface::Matte, ring % 2 ? Color::Grey(0.95f) : Color::Hex(0xc2352b));
                // Radii shrink from 0.55 to 0.09. Each smaller disc comes forward by another
                // 0.004, as faces in one plane would flicker through each other.
                mesh.Rod({0, 0, -0.004 * ring}, {0, 0, 0.2}, 0.55f - 0.115f * ring, 20);
            }
        });
}

} // namespace

void BuildVenueRoom(SceneObject& root, const CityVenue& venue, int index)
{
    // The kind serves as the index, so the order must follow VenueKind's values; a value past the
    // last entry makes `at` throw std::out_of_range.
    constexpr std::array Plans{Club, Eatery, Gym, Gallery};
    Plans.at(static_cast<size_t>(venue.kind))(venue, index).BuildUnder(root);
    if (venue.kind == VenueKind::Gym)
        AddTrainingGear(root);
}

} // namespace Zolvan
