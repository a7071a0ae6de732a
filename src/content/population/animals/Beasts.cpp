/*
 * Holds the builds of ten four-legged animals with the coats and ornaments they point to, and
 * BeastModels turns each row into a model. A coat function gives the colour of one point of the
 * side view, in metres, and runs for each pixel of the texture. An ornament adds manes, horns or
 * tufts to the finished body. Ornaments share the settings of one Sculpt, so material and bones
 * have to be right before each shape.
 */
#include "content/kit/Noise.h"
#include "content/population/animals/Beast.h"
#include "content/population/animals/Species.h"

namespace Zolvan {
namespace {

using enum CityAnimalKind;
using Ears = Beast::Ears;

constexpr Color Ivory = Color::Hex(0xf1e8d4);

/// Coats are painted over (z, y), so a point's x is along the animal.
Color Countershaded(const Beast& beast, Vec2 point, uint32_t back, uint32_t belly)
{
    // This is 0 at the middle of the trunk, 1 at its top and -1 at its bottom. The belly colour
    // sets in below -0.3 and is full at -0.8, so -0.55 gives an even mix. The second factor fades
    // it out by 0.46 lengths from the middle, which keeps it off the legs at 0.5.
    const float height = (point.y - beast.TrunkHeight()) / beast.girth.y;
    const float underside = Math::InverseLerp(-0.3f, -0.8f, height) *
                            Math::InverseLerp(0.46f, 0.3f, std::abs(point.x) / beast.length);
    // Scaled by the girth, so that small and large animals are mottled alike in proportion.
    const Vec2 tuft = point * (5 / beast.girth.y);
    return Lerp(Color::Hex(back), Color::Hex(belly), underside)
        .Shaded(0.94f + 0.1f * Math::Noise(tuft.x, tuft.y) - 0.07f * Math::Clamp01(height));
}

// The colours are template arguments because the coat is a plain function pointer, which can't
// carry them.
template <uint32_t Back, uint32_t Belly>
Color Plain(const Beast& beast, Vec2 point)
{
    return Countershaded(beast, point, Back, Belly);
}

/// Upright on the trunk and level on the legs. `share` is how much of the coat they cover.
float Stripe(const Beast& beast, Vec2 point, float spacing, float share)
{
    // Below the trunk the stripes follow the height instead, 1.5 times as densely: a spacing of
    // 0.15 gives bands 0.1 apart.
    const bool leg = point.y < beast.TrunkHeight() - 0.95f * beast.girth.y;
    const float lean = 0.9f * (point.x / beast.length) * (point.y - beast.TrunkHeight());
    const float across = (leg ? 1.5f * point.y : point.x + lean) / spacing +
                         0.7f * Math::Noise(point.x / spacing * 0.6f, point.y / spacing * 0.6f);
    // The distance from a stripe's middle runs from 0 to 1, and the result is 0.5 where it equals
    // the share. The factor 7 softens the edge: with a share of 0.24 the stripe is full up to 0.17
    // and gone from 0.31.
    return Math::Clamp01((share - 2 * std::abs(Math::Repeat(across, 1) - 0.5f)) * 7 + 0.5f);
}

Color Tabby(const Beast& beast, Vec2 point)
{
    return Lerp(Countershaded(beast, point, 0xe39a4c, 0xf6e6cf), Color::Hex(0xb4652a),
                0.8f * Stripe(beast, point, 0.05f, 0.35f));
}

Color TigerStripes(const Beast& beast, Vec2 point)
{
    return Lerp(Countershaded(beast, point, 0xe98a2e, 0xf7efe0), Color::Hex(0x241a16),
                Stripe(beast, point, 0.15f, 0.24f));
}

Color ZebraStripes(const Beast& beast, Vec2 point)
{
    return Lerp(Color::Hex(0xf3f0e8), Color::Hex(0x232124), Stripe(beast, point, 0.15f, 0.5f));
}

/// The distances to the nearest and the next of some scattered points, in units of their spacing.
Vec2 Cells(Vec2 point, float spacing)
{
    const Vec2 place = point / spacing;
    Vec2 nearest{9, 9};
    for (int cell = 0; cell < 9; ++cell) {
        const int x = Math::FloorToInt(place.x) + cell % 3 - 1;
        const int y = Math::FloorToInt(place.y) + cell / 3 - 1;
        // The offsets depend only on the cell, so neighbouring pixels see the same points. The
        // second one takes another seed, or the points would all lie on the diagonals of their
        // cells.
        const float distance = Distance(place, {x + 0.15f + 0.7f * Noise::White(x, y),
                                                y + 0.15f + 0.7f * Noise::White(x, y, 1)});
        // A new nearest pushes the old one into second place: distances of 0.8, 0.5 and 0.6 give
        // (0.8, 9), (0.5, 0.8) and (0.5, 0.6).
        nearest = distance < nearest.x ? Vec2{distance, nearest.x}
                                       : Vec2{nearest.x, std::min(nearest.y, distance)};
    }
    return nearest;
}

Color GiraffePatches(const Beast&, Vec2 point)
{
    const Vec2 cell = Cells(point, 0.24f);
    // Two equal distances mark the border between cells, so a pale net remains where they differ
    // by less than 0.1. The legs stay pale below 0.6, and at a height of 0.95 the patches have
    // half their strength.
    return Lerp(Color::Hex(0xf0dfb8), Color::Hex(0xb06a30),
                Math::InverseLerp(0.1f, 0.2f, cell.y - cell.x) *
                    Math::InverseLerp(0.6f, 1.3f, point.y));
}

Color Dappled(const Beast& beast, Vec2 point)
{
    // Counts as 1 or 0 in the product below and so keeps the spots to the upper trunk, away from
    // neck and head. A spot is full up to 0.16 spacings from its point and gone at 0.24, which
    // makes it about 0.02 in radius.
    const bool back = point.y > beast.TrunkHeight() && point.x < 0.4f * beast.length;
    return Lerp(Countershaded(beast, point, 0xb9783f, 0xf0e2c8), Ivory,
                back * Math::InverseLerp(0.24f, 0.16f, Cells(point, 0.1f).x));
}

// Leaves the tail's bone bound, so a later shape on the head has to bind its own.
void Tuft(const Beast& beast, Sculpt& sculpt, Color color)
{
    sculpt.Bind(Bone(AnimalJoint::Tail)).Use(Beast::PlainSlot, color);
    sculpt.Blob(beast.TailRoot() + Vec3{0, beast.tail.y, -beast.tail.x},
                Vec3{2, 5, 2} * beast.tailRadius, 6);
}

/// A short mane that stands along the neck.
void Crest(const Beast& beast, Sculpt& sculpt, Color tint)
{
    // Square to the neck, away from its upper side, and one neck radius long. An `out` of 1.2
    // therefore lies 0.2 radii above the neck's nominal surface.
    const Vec3 up =
        Cross(beast.Head() - beast.NeckBase(), Vec3::Right).Normalized() * beast.neckRadius;
    const auto along = [&](float share, float out) {
        return Lerp(beast.NeckBase(), beast.Head(), share) + up * out;
    };
    const Vec2 blade{0.025, 0.1};
    sculpt.bones = [&beast](Vec3 point) { return beast.OnNeck(point); };
    sculpt.Use(Beast::CoatSlot, tint)
        .Tube({{along(0.05f, 1.5f), {}},
               {along(0.4f, 1.2f), blade},
               {along(0.92f, 0.9f), blade},
               {beast.OnHead({0, 1.1, 0}), {}}},
              {.sides = 6});
    Tuft(beast, sculpt, Color::Hex(0x2b2220));
}

/// A tapering horn through points on the head, and its mirror image.
void Horns(const Beast& beast, Sculpt& sculpt, std::initializer_list<Vec3> line, float radius,
           float tipRadius = 0)
{
    // The caller chooses material and colour beforehand. The points are in head radii, but both
    // radii are in metres.
    sculpt.Bind(Bone(AnimalJoint::Head));
    for (const float side : {-1.0f, 1.0f}) {
        // The size is read before the new ring is added, so size + 1 marks the last point. With a
        // tipRadius of 0 that ring closes the horn.
        std::vector<Sculpt::Ring> rings;
        for (const Vec3& point : line)
            rings.push_back({beast.OnHead(point * Vec3{side, 1, 1}),
                             Vec2::One * (rings.size() + 1 == line.size() ? tipRadius : radius)});
        sculpt.Tube(rings, {.sides = 6, .across = Vec3{1, 0, 0.2}});
    }
}

void TrunkAndTusks(const Beast& beast, Sculpt& sculpt)
{
    const std::vector<Vec3> line = beast.TrunkLine();
    std::vector<Sculpt::Ring> rings;
    // The five radii pair up with the five points of an elephant's line. For another kind the line
    // is empty and these reads would run past its end.
    for (const float radius : {0.3f, 0.21f, 0.15f, 0.11f, 0.085f})
        rings.push_back({line[rings.size()], {radius, radius}});
    rings.push_back({line.back() + Vec3::Forward * 0.02f, {}});
    sculpt.bones = [line](Vec3 point) {
        // With 3.99 instead of 4 the lowest point still falls in the fourth link, not in a bone
        // beyond it. A place of 2.4 gives the third link 0.4 and the second 0.6. Before the first
        // link comes the head, as link - 1 would there be a joint of a leg.
        const float place = 3.99f * Math::InverseLerp(line.front().y, line.back().y, point.y);
        const int link = AnimalJoint::FirstOfTrunk + static_cast<int>(place);
        return Blend(Bone(place < 1 ? AnimalJoint::Head : link - 1), Bone(link),
                     Math::Repeat(place, 1));
    };
    sculpt.Use(Beast::CoatSlot).Tube(rings, {.stepsBetweenRings = 3});
    Horns(beast, sculpt.Use(Beast::PlainSlot, Ivory),
          {{0.42, -0.5, 0.7}, {0.6, -1.15, 1.35}, {0.6, -1.1, 2.2}}, 0.06f);
    Tuft(beast, sculpt, Color::Hex(0x4a4646));
}

void Ossicones(const Beast& beast, Sculpt& sculpt)
{
    Crest(beast, sculpt, Color::Hex(0xb08a68));
    // The last two points lie close together, so the horn keeps its radius nearly to the end and
    // looks blunt.
    Horns(beast, sculpt.Use(Beast::PlainSlot, Color::Hex(0x7a4a26)),
          {{0.3, 0.7, -0.3}, {0.36, 1.7, -0.7}, {0.37, 1.85, -0.76}}, 0.03f);
}

void ZebraMane(const Beast& beast, Sculpt& sculpt)
{
    Crest(beast, sculpt, Color::Grey(0.6f));
}

void LionsMane(const Beast& beast, Sculpt& sculpt)
{
    const Color mane = Color::Hex(0x7d4720);
    sculpt.Bind(Bone(AnimalJoint::Head)).Use(Beast::PlainSlot, mane);
    sculpt.Blob(beast.OnHead({0, -0.25, -0.85}), Vec3{1.45, 1.6, 1.35} * beast.headRadius, 12);
    // Twelve locks at 30 degrees complete the circle. Each is turned along with its place, so its
    // longest side points away from the head.
    for (int lock = 0; lock < 12; ++lock) {
        const Quat around = Quat::Euler(0, 0, 30.0f * lock);
        sculpt.Use(Beast::PlainSlot, mane.Shaded(lock % 2 == 0 ? 1.2f : 1.05f));
        sculpt.Blob(beast.OnHead(around * Vec3{0, 1.1, -0.3} + Vec3::Down * 0.12f),
                    Vec3{0.42, 0.6, 0.5} * beast.headRadius, 6, around);
    }
    Tuft(beast, sculpt, mane);
}

void Antlers(const Beast& beast, Sculpt& sculpt)
{
    sculpt.Use(Beast::PlainSlot, Color::Hex(0xcdb892));
    Horns(beast, sculpt, {{0.35, 0.7, -0.2}, {1.2, 2.2, -1.3}, {1.9, 3.6, -2.2}, {1.6, 5.2, -2.2}},
          0.017f);
    // Both side branches start close to the middle of a stretch of the main beam, and so grow out
    // of it.
    Horns(beast, sculpt, {{0.7, 1.4, -0.7}, {1, 2.2, 0}, {1, 3, 0.2}}, 0.013f);
    Horns(beast, sculpt, {{1.5, 2.8, -1.7}, {1.9, 3.7, -0.9}, {1.9, 4.5, -0.7}}, 0.013f);
}

// Fields left out keep the defaults of Beast, such as round ears and no ornament. A row needs a
// coat, a neck that isn't zero and a muzzle longer than 0.1. For the cat, the trunk's middle is at
// 0.19 + 0.3 * 0.07 = 0.211, the neck's base at 0.218 and the head at 0.288, which is 0.115 +
// 0.085 = 0.2 ahead of the body's middle.
constexpr Beast Beasts[] = {
    {.kind = Cat,
     .hip = 0.19f,
     .length = 0.25f,
     .girth = {0.062, 0.07},
     .legRadius = 0.017f,
     .neck = {0.085, 0.07},
     .neckRadius = 0.04f,
     .headRadius = 0.058f,
     .muzzle = {0.4, 0.4},
     .ears = Ears::Pointed,
     .earSize = 0.85f,
     .tail = {0.12, 0.2},
     .tailRadius = 0.014f,
     .muzzleColor = 0xf8eee0,
     .footColor = 0xf8eee0,
     .coat = Tabby},
    {.kind = Dog,
     .hip = 0.38f,
     .length = 0.44f,
     .girth = {0.11, 0.13},
     .legRadius = 0.029f,
     .neck = {0.17, 0.19},
     .neckRadius = 0.066f,
     .headRadius = 0.088f,
     .muzzle = {0.95, 0.46},
     .headPitch = 8,
     .ears = Ears::Drooping,
     .earSize = 0.85f,
     .tail = {0.2, 0.18},
     .tailRadius = 0.024f,
     .muzzleColor = 0xf0dcb8,
     .footColor = 0xf0dcb8,
     .coat = Plain<0xd19c56, 0xf0dcb8>},
    {.kind = Elephant,
     .hip = 1.65f,
     .length = 1.7f,
     .girth = {0.8, 0.9},
     .legRadius = 0.24f,
     .neck = {0.95, 0.25},
     .neckRadius = 0.55f,
     .headRadius = 0.6f,
     .muzzle = {0.3, 0.48},
     .ears = Ears::Fans,
     .earSize = 1.1f,
     .tail = {0.3, -1.1},
     .tailRadius = 0.035f,
     .muzzleColor = 0x8f8c8e,
     .footColor = 0x858183,
     .coat = Plain<0x979496, 0x858183>,
     .ornament = TrunkAndTusks},
    {.kind = Giraffe,
     .hip = 2.05f,
     .length = 1.2f,
     .girth = {0.38, 0.5},
     .legRadius = 0.068f,
     .neck = {1, 2.2},
     .neckRadius = 0.16f,
     .headRadius = 0.18f,
     .muzzle = {1.6, 0.52},
     .headPitch = 16,
     .ears = Ears::Pointed,
     .earSize = 1.1f,
     .tail = {0.25, -0.95},
     .tailRadius = 0.025f,
     .muzzleColor = 0xcba878,
     .footColor = 0x3a2e28,
     .coat = GiraffePatches,
     .ornament = Ossicones},
    {.kind = Tiger,
     .hip = 0.68f,
     .length = 1.08f,
     .girth = {0.23, 0.27},
     .legRadius = 0.075f,
     .neck = {0.42, 0.12},
     .neckRadius = 0.17f,
     .headRadius = 0.2f,
     .muzzle = {0.5, 0.48},
     .headPitch = 6,
     .earSize = 0.28f,
     .tail = {0.7, -0.42},
     .tailRadius = 0.036f,
     .muzzleColor = 0xf7efe0,
     .footColor = 0xf0d9b5,
     .coat = TigerStripes},
    {.kind = Zebra,
     .hip = 0.95f,
     .length = 1,
     .girth = {0.29, 0.33},
     .legRadius = 0.05f,
     .neck = {0.52, 0.55},
     .neckRadius = 0.15f,
     .headRadius = 0.145f,
     .muzzle = {1.9, 0.58},
     .headPitch = 42,
     .ears = Ears::Pointed,
     .earSize = 1.2f,
     .tail = {0.2, -0.55},
     .tailRadius = 0.022f,
     .muzzleColor = 0x2e2a2c,
     .footColor = 0x2e2a2c,
     .coat = ZebraStripes,
     .ornament = ZebraMane},
    {.kind = Lion,
     .hip = 0.74f,
     .length = 1.05f,
     .girth = {0.23, 0.28},
     .legRadius = 0.074f,
     .neck = {0.42, 0.26},
     .neckRadius = 0.17f,
     .headRadius = 0.2f,
     .muzzle = {0.65, 0.48},
     .headPitch = 6,
     .earSize = 0.26f,
     .tail = {0.6, -0.5},
     .tailRadius = 0.025f,
     .muzzleColor = 0xf1e0bf,
     .footColor = 0xd6ac68,
     .coat = Plain<0xd3a35a, 0xecd6a8>,
     .ornament = LionsMane},
    {.kind = Hippo,
     .hip = 0.72f,
     .length = 1.55f,
     .girth = {0.64, 0.6},
     .legRadius = 0.165f,
     .neck = {0.78, 0.05},
     .neckRadius = 0.42f,
     .headRadius = 0.4f,
     .muzzle = {1.05, 0.88},
     .headPitch = 16,
     .earSize = 0.18f,
     .tail = {0.25, -0.35},
     .tailRadius = 0.04f,
     .muzzleColor = 0xa88c96,
     .footColor = 0x756a7a,
     .coat = Plain<0x8b8092, 0xc79fa0>},
    {.kind = Bear,
     .hip = 0.72f,
     .length = 0.92f,
     .girth = {0.38, 0.42},
     .legRadius = 0.125f,
     .neck = {0.52, 0.08},
     .neckRadius = 0.24f,
     .headRadius = 0.24f,
     .muzzle = {0.75, 0.42},
     .headPitch = 12,
     .earSize = 0.28f,
     .tail = {0.2, -0.08},
     .tailRadius = 0.06f,
     .muzzleColor = 0xb9946a,
     .footColor = 0x43301f,
     .coat = Plain<0x6f4a2d, 0x553823>},
    {.kind = Deer,
     .hip = 0.84f,
     .length = 0.76f,
     .girth = {0.19, 0.23},
     .legRadius = 0.029f,
     .neck = {0.36, 0.5},
     .neckRadius = 0.085f,
     .headRadius = 0.1f,
     .muzzle = {1.4, 0.42},
     .headPitch = 20,
     .ears = Ears::Pointed,
     .earSize = 1.4f,
     .tail = {0.14, -0.06},
     .tailRadius = 0.035f,
     .muzzleColor = 0x5a4536,
     .footColor = 0x2e2622,
     .coat = Dappled,
     .ornament = Antlers},
};

} // namespace

std::vector<NaturalAnimalModel> BeastModels()
{
    std::vector<NaturalAnimalModel> models;
    for (const Beast& beast : Beasts)
        models.push_back(beast.Model());
    return models;
}

} // namespace Zolvan
