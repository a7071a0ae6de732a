/*
 * Builds the south quarter in two chunks that meet at Seam: the avenue with its shops, bank and
 * taxi rank, and the far road with parking, flats and the ramp down to the plain. Both call
 * LongStreets for their share of the three parallel streets, and Frontline for rows of houses
 * given as data. The helpers place things by fixed coordinates that depend on each other, such as
 * kerbs, house fronts and the edges of paving. What needs scene objects is handed to `site.Then`
 * with copies of its data.
 */
#include "content/city/land/Terrain.h"
#include "content/city/parts/Adornments.h"
#include "content/city/parts/Furniture.h"
#include "content/city/parts/Hall.h"
#include "content/city/parts/Ornaments.h"
#include "content/city/parts/Slab.h"
#include "content/city/parts/Terrace.h"
#include "content/city/parts/Trees.h"
#include "content/city/parts/Works.h"
#include "content/city/places/Places.h"
#include "content/kit/Kit.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "game/world/graphics/CityDecoration.h"

#include <array>

namespace Zolvan {
namespace {

using Line = std::array<Vec2, 2>;

constexpr float MainRoadWidth = 6.5f;
constexpr float SideStreetWidth = 7;
/// Where the avenue's chunk ends and the far road's begins.
constexpr float Seam = -375;
constexpr float PlanterHeight = 0.6f;

/// A stretch of the avenue's edge along which planters and lamps alternate.
struct Verge {
    float side;
    float north;
    float south;
};

constexpr std::array<Verge, 8> Verges{{{1, -141, -162},
                                       {1, -214, -243},
                                       {1, -257, -395},
                                       {-1, -130, -180},
                                       {-1, -235, -245},
                                       {-1, -259, -295},
                                       {-1, -338, -361},
                                       {-1, -369, -395}}};

/// A row of houses that faces the right of its line.
struct Frontage {
    Vec2 from;
    Vec2 to;
    float shops;
    float depth = 12;
};

constexpr std::array<Frontage, 18> Frontages{{
    {{-80, -182}, {-80, -213}, 0.3f},
    {{-80, -238}, {-80, -274}, 0.3f},
    {{-80, -305}, {-80, -323}, 0},
    {{-77, -332}, {-77, -392}, 0.3f, 10},
    {{13, -214}, {13, -243}, 1},
    {{13, -258}, {13, -318}, 1},
    {{13, -343}, {13, -394}, 0.8f},
    {{-13, -179}, {-13, -161}, 1, 8},
    {{-33, -296}, {-33, -266}, 0.6f},
    {{-20, -328}, {-20, -303}, 1},
    {{-13, -360}, {-13, -341}, 1},
    {{-23, -141}, {-50, -141}, 0.5f},
    {{-53, -217}, {-53, -182}, 0.3f},
    {{73, -146}, {73, -178}, 0.6f},
    {{73, -196}, {73, -222}, 0.3f},
    {{73, -350}, {73, -388}, 0.3f},
    {{52, -318}, {52, -297}, 0.5f},
    {{52, -360}, {52, -342}, 0},
}};

// `position` is on the ground. Tub and flowers are separate objects so that the flowers can vanish
// at 45 m and the tub at 80.
void AddPlanter(SceneObject& root, Vec3 position)
{
    static constexpr Vec3 Size{1.5, PlanterHeight, 1.5};
    // The meshes are made on the first call and shared by all later planters.
    static const auto tub = Kit::MakeMesh("Planter", [](MeshBuilder& mesh) {
        mesh.Use(Surface::Matte, Color::Hex(0xcfc6b8)).BevelBox({}, Size, 0.06f);
        // The earth's slab is centred on the rim's height, so half of its 4 cm shows above the
        // tub.
        mesh.Tint(Color::Hex(0x4d6136))
            .Box({0, Size.y / 2, 0}, {Size.x - 0.3f, 0.04, Size.z - 0.3f});
    });
    static const auto flowers = Kit::MakeMesh(
        "PlanterFlowers", [](MeshBuilder& mesh) { Furniture::DrawFlowers(mesh, 0.5f, 0); });

    SceneObject& base =
        Kit::AddSolid(root, "PlanterBase", position + Vec3{0, Size.y / 2, 0}, Size).Object();
    MeshRenderer::AddTo(base, tub, Materials::Palette()).castShadows = false;
    Kit::HideBeyond(base, 80);
    base.Add<CityDecoration>();

    SceneObject& blossom = Kit::AddMesh(root, "PlanterBlossom", flowers, Materials::Palette(),
                                        position + Vec3{0, Size.y, 0})
                               .Object();
    Kit::HideBeyond(blossom, 45);
    blossom.Add<CityDecoration>().minimumQuality = 1;
}

// On the verge from -141 to -162 the planters stand at -141, -149 and -157, and the lamps between
// them at -145, -153 and -161.
void LineAvenue(Site& site)
{
    constexpr float Step = 4;
    for (const auto [side, north, south] : Verges) {
        std::vector<Vec3> trees;
        for (float z = north; z >= south; z -= 2 * Step) {
            // A tree's height is the planter's rim; `Flat` takes it back to the ground for the
            // planter itself.
            trees.push_back({side * 10.8f, PlanterHeight, z});
            site.Then([at = trees.back().Flat()](SceneObject& root) { AddPlanter(root, at); });
            if (z - Step >= south)
                Furniture::Lamp(site, {{side * 9, 0, z - Step}});
            // Bunting hangs from this lamp to the next, so it needs that lamp to be within the
            // verge. From z -141 it spans -145 to -153; from -157 the next lamp would be at -169,
            // past the end.
            if (z - 3 * Step >= south)
                Adornments::Bunting(site, {{side * 9, 0, z - 2 * Step}, 90}, 2 * Step, 4.3f);
        }
        site.Then([trees](SceneObject& root) { Trees::AddSpecimenRow(root, trees, 0.62f); });
    }
}

/// The avenue and the two streets beside it, between two values of z.
void LongStreets(Site& site, float north, float south)
{
    // Half the road and its pavement make 3.25 + 9.75 = 13 m, the x of the house fronts along the
    // avenue.
    Works::Road(site, Line{{{0, north}, {0, south}}}, MainRoadWidth, 9.75f);
    for (const float side : {-1.0f, 1.0f}) {
        site.Inlay(Convex::Span(side * 8.6f, side * 11.9f, north, south), Pavements::Clinker);
        site.Mark(Convex::Span(side * 2.95f, side * 3.07f, north, south), Colors::RoadPaint);
    }
    for (const float x : {60.0f, -90.0f}) {
        // The side streets are shorter than the avenue. They start no farther north than -140 and
        // end at -483.5, the far edge of the 7 m road that FarRoad lays along z -480.
        const Line street{{{x, std::min(north, -140.0f)}, {x, std::max(south, -483.5f)}}};
        // The pavements reach the house fronts: 60 + 3.5 + 9.5 = 73 on one street and -90 + 3.5 +
        // 6.5 = -80 on the other.
        Works::Road(site, street, SideStreetWidth, x > 0 ? 9.5f : 6.5f);
        Furniture::Lamps(site, street, 34, x > 0 ? 4 : -4);
    }
}

void TaxiRank(Site& site)
{
    site.Pave(Convex::Span(13, 39, -178, -136), Pavements::Footway);
    site.Pave(Convex::Span(18.8f, 28.5f, -178, -146), Pavements::Asphalt);
    // Begins at 3.25, the avenue's kerb, so cars can drive in from it.
    site.Pave(Convex::Span(3.25f, 28.5f, -210, -178), Pavements::Asphalt);
    site.Pave(Convex::Span(13, 16, -200, -128), Pavements::CycleLane);
    Works::ParkingBays(site, {{22.8, 0, -207.5}}, 4);
    for (const float x : {18.95f, 23.25f, 28.3f})
        site.Mark(Convex::Span(x - 0.08f, x + 0.08f, -160, -147), Color::Hex(0xf2c230));
    Furniture::Signboard(site, OnGround({24, -139}), "ТАКСИ", 3.6f, 3, Color::Hex(0xc98f1a));
}

/// The bank's hall is open to the street, between two pairs of columns.
void Bank(Site& site)
{
    const Spot front{{-64, 0, -160}, 90};
    constexpr float Height = 6;
    // One list for collision and drawing: two side walls, the back wall and a roof slab. The front
    // has no part, which leaves the hall open.
    constexpr std::array<Bounds, 4> Shell{{{{-8, 0, -18}, {-7.5, Height, 0}},
                                           {{7.5, 0, -18}, {8, Height, 0}},
                                           {{-7.5, 0, -18}, {7.5, Height, -17.5}},
                                           {{-8.3, Height, -18.3}, {8.3, Height + 0.9f, 0}}}};
    site.Pave(Convex::Span(-84, -52, -176, -145), Pavements::Square);
    for (const Bounds& part : Shell)
        site.Building("BankWallCollision", front, part.min, part.max);
    // The same four places are used again in the drawing, and both lists must change together.
    for (const float x : {-6.4f, -4.2f, 4.2f, 6.4f})
        site.Column("BankColumns", front({x, 0, -0.5}), 0.45f, Height);
    site.Draw(front, {21, 11}, [Shell](MeshBuilder& mesh, Detail detail) {
        mesh.Use(Surface::Stone, Colors::Cream);
        for (const Bounds& part : Shell)
            mesh.Block(part.min, part.max);
        mesh.Use(Surface::Plaster, Colors::Trim);
        for (const float x : {-6.4f, -4.2f, 4.2f, 6.4f})
            Ornaments::Column(mesh, {x, 0, -0.5}, 0.4f, Height, detail);
        const Outline pediment{{-8.6, Height + 0.9f}, {8.6, Height + 0.9f}, {0, Height + 3.8f}};
        mesh.Extrude(pediment, -0.4f, 0.3f);
        mesh.Use(Surface::Roof, Colors::RoofGreen).Extrude(pediment, -18.4f, -0.4f);
        mesh.Use(Surface::Tiles, Color::Hex(0xe8e2d4))
            .Floor(Convex::Span(-7.5f, 7.5f, -17.5f, 0), 0.004f);
        for (const float z : {-4.0f, -9.0f, -14.0f})
            mesh.Use(Surface::Glowing, Color::Hex(0xfff1d0)).Box({0, Height, z}, {6, 0.1, 0.8});
    });
    // The pediment's face is at z 0.3, so the letters stand 4 cm before it.
    site.Sign(front.Moved({0, Height + 2, 0.34}), "БАНК", 1.3f, Color::Hex(0x2f6b57));
}

// `house` is a copy, changed before Build so that the shop and its middle entrance are part of
// what is built.
void Shop(Site& site, const Spot& spot, House house, const std::string& name)
{
    house.shop = true;
    house.entrance = 0;
    house.Build(site, spot);
    house.Name(site, spot, name);
}

void Workplaces(Site& site)
{
    for (const float z : {-255.0f, -365.0f})
        Works::Walkway(site, Line{{{-13, z}, {-49, z}}}, 5);
    site.Pave(Convex::Span(-60, -40, -263, -244), Pavements::Square);
    for (const Vec2 at : {Vec2{-46.5, -260.5}, Vec2{-46.5, -249.5}, Vec2{-45.5, -370}})
        Furniture::Lamp(site, OnGround(at));
    site.Pave(Convex::Span(-66, -36, -376, -354), Pavements::Sand.Tinted(Colors::Concrete));
    Hall{14, 13, 6.5f, Color::Hex(0x9fb2c0), Color::Hex(0x2d527d), true}.Build(
        site, {{-49, 0, -365}, 90}, "СКЛАД");

    site.Pave(Convex::Span(-24, -13, -160, -149), Pavements::Footway);
    Shop(site, {{-17.5, 0, -149}, 180},
         {9, 8, 2, HouseStyle::Nouveau, Colors::Rose, Colors::RoofGreen, true, 1}, "ОДЕЖДА");

    site.Pave(Convex::Span(26, 51, -294, -264), Pavements::Asphalt);
    site.Pave(Convex::Span(51, 57, -294, -264), Pavements::Asphalt);
    for (const float z : {-268.0f, -276.0f, -284.0f, -292.0f})
        site.Mark(Convex::Span(34, 46, z - 0.08f, z + 0.08f), Color::Hex(0xf2c230));

    Hall{20, 16, 8, Color::Hex(0x3b3550), Color::Hex(0xb8458f)}.Build(site, {{72, 0, -330}, -90},
                                                                      "Клуб «Полночь»");
    Hall{22, 18, 7.5f, Colors::Concrete, Color::Hex(0xd9772e)}.Build(site, {{-78, 0, -290}, -90},
                                                                     "Спортзал «Разряд»");
    site.Pave(Convex::Span(-80, -78, -302, -278), Pavements::Footway);

    // The clinic's terminal.
    const Spot clinic{{10.8, 0, -168}, -90};
    // This box has the size and place of the one drawn below.
    site.Solid("ClinicTerminal", clinic, {0, 0.95, 0}, {1, 1.9, 0.8});
    site.Draw(clinic, {1, 2}, [](MeshBuilder& mesh, Detail) {
        mesh.Use(Surface::Glossy, Colors::Trim).BevelBox({0, 0.95, 0}, {1, 1.9, 0.8}, 0.1f);
        mesh.Use(Surface::Glowing, Color::Hex(0x2fb9a5)).Panel({0, 1.3, 0.41}, {0.7, 0.7});
        // Two crossed panels make a white cross, 1 cm before the coloured one so that it is not
        // hidden in the same plane.
        mesh.Tint(Color::Grey(1))
            .Panel({0, 1.3, 0.42}, {0.14, 0.46})
            .Panel({0, 1.3, 0.42}, {0.46, 0.14});
    });
}

/// Beside the rink and the basketball court, which have no floodlights.
void CourtLamps(Site& site)
{
    constexpr Vec2 Rink{-122, -260};
    constexpr Vec2 Hoops{-122, -315};
    // The signs turn one offset into four corners, so the rink's first lamp is at (-111, -251).
    for (const Vec2 corner : {Vec2{1, 1}, Vec2{-1, 1}, Vec2{1, -1}, Vec2{-1, -1}}) {
        Furniture::Lamp(site, OnGround(Rink + corner * Vec2{11, 9}));
        Furniture::Lamp(site, OnGround(Hoops + corner * Vec2{8.5, 7}));
    }
}

void CombatRange(Site& site)
{
    site.Pave(Convex::Span(-25, -13, -233, -198), Pavements::Sand);
    const Spot backstop{{-15.5, 0, -212}};
    site.Building("RangeBackstop", backstop, {-7.5, 0, -0.3}, {7.5, 2.6, 0.3});
    site.Draw(backstop, {8, 3}, [](MeshBuilder& mesh, Detail) {
        mesh.Use(Surface::Timber, Colors::Wood).Block({-7.5, 0, -0.25}, {7.5, 2.5, 0.25});
        // The posts stand in the middle of their bays, half a bay in from the ends, so the width
        // given exceeds the wall's 15 m. Six bays of 2.93 m would put the outer posts at 7.33,
        // just inside the wall's end at 7.5.
        Ornaments::OnBays(mesh, 17.6f, 3, [&](float, int) {
            mesh.Tint(Colors::OldWood).Box({0, 1.3, 0}, {0.3, 2.6, 0.6});
        });
    });
    site.Sign(backstop.Moved({0, 2.15, 0.32}), "ТРЕНИРОВКА", 0.5f);
}

void Frontline(Site& site, std::span<const Frontage> rows)
{
    for (const auto& [from, to, shops, depth] : rows) {
        // A line of two points gives a single piece, hence `[0]`. The paving runs from 1.5 m
        // behind the houses to 2.5 m before their fronts.
        site.Pave(Convex::Ribbon(Line{from, to}, -depth - 1.5f, 2.5f)[0], Pavements::Footway);
        Terrace::Build(site, from, to, shops, depth);
    }
}

} // namespace

void Places::SouthAvenue(Site& site)
{
    LongStreets(site, -107, Seam);
    // The last point is where the first section of Profsoyuznaya begins, so the two roads join
    // only while both files give the same coordinates.
    Works::Road(site, std::array<Vec2, 3>{{{-35, -250}, {60, -250}, {80.858, -254.66}}},
                SideStreetWidth, 3);
    Works::Road(site, Line{{{-93.5, -142}, {-54, -142}}}, SideStreetWidth);
    Works::Walkway(site, Line{{{-100, -132}, {-13, -132}}}, 4);
    Works::Walkway(site, Line{{{13, -134}, {70, -134}}}, 4);
    site.Pave(Convex::Span(39, 57, -148, -136), Pavements::Square);
    // The crossings at -243 and -257 lie on either side of the side road at -250, whose edges are
    // at -246.5 and -253.5.
    for (const float z : {-124.0f, -243.0f, -257.0f, -334.0f})
        Works::Crossing(site, {{0, 0, z}}, MainRoadWidth);
    for (const float x : {-6.5f, 6.5f})
        Works::Crossing(site, {{x, 0, -250}, 90}, SideStreetWidth);

    LineAvenue(site);
    TaxiRank(site);
    Bank(site);
    Workplaces(site);
    CombatRange(site);
    CourtLamps(site);
    Frontline(site, Frontages);

    // The first row starts at -180, past the taxi rank's footway, which ends at -178; the second
    // starts at -152, past the small square ending at -148.
    for (const float x : {31.5f, 48.6f})
        Trees::Row(site, Line{{{x, x < 40 ? -180 : -152}, {x, -214}}}, 9, 0, Tree::Linden);
    for (const float side : {-1.0f, 1.0f}) {
        Furniture::FlowerBed(site, OnGround({side * 27, -125}), 2.6f);
        Trees::Row(site, Line{{{side * 56, -124}, {side * 98, -124 - side * 3}}}, 8, 0,
                   Tree::Spruce);
    }

    // A garden between the avenue and the houses that stand back from it.
    Works::Walkway(site, Line{{{-28, -257}, {-28, -300}}}, 5);
    Works::Walkway(site, Line{{{-15.5, -272}, {-15.5, -338}}}, 6);
    for (const float z : {-266.0f, -280.0f, -294.0f}) {
        Furniture::FlowerBed(site, OnGround({-21.6, z}), 1.9f);
        // The benches go halfway between the beds, at -273 and -287. The last bed has no neighbour
        // beyond it and so gets none.
        if (z > -290)
            Furniture::Bench(site, OnGround({-21.6, z - 7}, 90));
    }
}

void Places::FarRoad(Site& site)
{
    // Starting at Seam continues the three streets without a gap or an overlap. The avenue ends at
    // -490, where the ramp begins.
    LongStreets(site, Seam, -490);
    Works::Road(site, Line{{{-93.5, -480}, {63.5, -480}}}, SideStreetWidth, 3);
    site.Pave(Convex::Span(-52.5f, 26, -446, -396), Pavements::Footway);
    site.Pave(Convex::Span(-21, 21, -442, -398), Pavements::Asphalt);
    // The north-east corner is the way out of a parking site.
    for (const Spot& row :
         {Spot{{-13, 0, -439.5}}, Spot{{13, 0, -439.5}}, Spot{{-13, 0, -428.5}, 180},
          Spot{{13, 0, -428.5}, 180}, Spot{{-13, 0, -423.5}}, Spot{{13, 0, -423.5}},
          Spot{{-13, 0, -412.5}, 180}, Spot{{-13, 0, -407.5}}})
        Works::ParkingBays(site, row, 5);
    // The term in x slants the rectangle: the lamps at x 25.5 stand about 10 m farther south than
    // those at x -25.5.
    for (const Vec2 corner : Outlines::Rectangle({51, 30}))
        Furniture::Lamp(site, OnGround(corner + Vec2{0, -425 - 0.2f * corner.x}));
    for (const float z : {-408.0f, -432.0f})
        Furniture::FlowerBed(site, OnGround({-38, z}), 3);

    const Spot flats{{-63.75, 0, -420}, 90};
    Slab{24, 22.5f, 7, Color::Hex(0xf0e3cd), Color::Hex(0xc9764f), 7, false}.Build(site, flats);
    site.Draw(flats, {14, 4}, [](MeshBuilder& mesh, Detail) {
        mesh.Use(Surface::Matte, Color::Hex(0x2f6b57)).Block({-2.2, 0, 11.2}, {2.2, 3.7, 11.56});
        for (const float x : {-0.6f, 0.6f})
            Ornaments::Glaze(mesh, Surface::Glazing, {x, 1.3, 11.6}, {1.2, 2.6}, {1, 1}, 0);
    });
    // Covers the drawn door surround, 4.4 m wide and 3.7 m high, and reaches 4 cm past its face.
    site.Solid(DoorCollider, flats, {0, 1.85, 11.4}, {4.4, 3.7, 0.4});
    site.Sign(flats.Moved({0, 3.15, 11.6}), "ЖИЛОЙ ДОМ", 0.5f);

    site.Pave(Convex::Span(-18, -13, -396, -378), Pavements::Footway);
    Shop(site, {{-18, 0, -388}, 90},
         {15, 12, 2, HouseStyle::Brick, Colors::Brick, Colors::RoofGreen, true, 4},
         "Столовая «Очаг»");
    Frontline(site, std::array<Frontage, 2>{
                        {{{49, -456}, {14, -456}, 0.6f}, {{-14, -462}, {-58, -462}, 0.6f}}});

    const std::vector<Vec3> ramp{{0, 0, -490}, {0, Terrain::Plain, -680}};
    Works::Causeway(site, ramp, 13, Terrain::Plain - 1, Pavements::Asphalt, 0.9f);
    // Shares of the 190 m ramp make dashes about 3 m long, one every 7 m. The bound leaves room
    // for the last dash, which ends at about 0.988, before the ramp does.
    for (float share = 0.01f; share < 0.98f; share += 0.037f) {
        const Vec3 a = Lerp(ramp[0], ramp[1], share);
        const Vec3 b = Lerp(ramp[0], ramp[1], share + 0.016f);
        const Vec3 side{0.07, 0, 0};
        // Built from points on the slope, the dash tilts with the ramp. The corners run
        // counter-clockwise seen from above.
        site.Inlay(std::vector<Facet>{{a + side, b + side, b - side, a - side}},
                   {Surface::Matte, Colors::Trim, 0.024f});
    }
    Works::Road(site, Line{{{0, -680}, {0, -745}}}, 9, 3);
    Works::Road(site, Line{{{-150, -745}, {35, -745}}}, 9, 3);
}

} // namespace Zolvan
