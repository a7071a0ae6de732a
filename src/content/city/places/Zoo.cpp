/*
 * Lays out a zoo at fixed world coordinates. The way in leads from the forecourt down an alley to
 * two cross paths, which four links join, and the pens stand in rows that face these paths. Paths
 * and pens are separate numbers that have to agree, so moving one means moving the other.
 */
#include "content/city/land/Terrain.h"
#include "content/city/parts/Furniture.h"
#include "content/city/parts/Hall.h"
#include "content/city/parts/Parks.h"
#include "content/city/parts/Trees.h"
#include "content/city/parts/Works.h"
#include "content/city/places/Places.h"

#include <array>

namespace Zolvan {
namespace {

using Line = std::array<Vec2, 2>;

constexpr Vec2 PenSize{56, 36};

struct Pen {
    const char* title;
    Vec2 center;
    bool sandy;
    /// Towards the visitors' path.
    float facing = 0;
};

// Each row's front is 8 metres from the middle of its path: centre -4066 plus half of 36 is -4048,
// and the path is at -4040. The row at -4014 looks back at the same path, hence the 180, and has
// no middle pen because the alley passes there.
constexpr Pen Pens[]{
    {"СЛОН", {1970, -4066}, true},          {"ЖИРАФ", {2050, -4066}, true},
    {"ТИГР", {2130, -4066}, false},         {"ЗЕБРА", {1970, -4126}, false},
    {"ЛЕВ", {2050, -4126}, true},           {"БЕГЕМОТ", {2130, -4126}, true},
    {"МЕДВЕДЬ", {1970, -4014}, false, 180}, {"ОЛЕНЬ", {2130, -4014}, false, 180},
};

void BuildPen(Site& site, const Pen& pen)
{
    // This area is not turned with the pen, so `facing` has to be 0 or 180 for the sign and trees
    // to match it.
    const Rect area = Rect::Around(pen.center, PenSize);
    site.Claim(LandUse::Open, Convex::Of(area));
    if (pen.sandy)
        site.Inlay(Convex::Of(area), Pavements::Sand);
    Works::Enclosure(site, area,
                     {"PenCollision", 1.4f, 4, 0.8f, Color::Hex(0x9c8468), Color::Hex(0x6b5442)});
    const Spot middle = OnGround(pen.center, pen.facing);
    Furniture::Signboard(site, middle.Moved({9, 0, PenSize.y / 2 + 0.6f}), pen.title, 3, 1.9f,
                         Color::Hex(0x2f6b57));
    for (const float side : {-1.0f, 1.0f}) {
        // The two far corners, 4 metres in from the edges: 24 to either side of the middle and 14
        // behind it.
        const Spot corner = middle.Moved({side * (PenSize.x / 2 - 4), 0, 4 - PenSize.y / 2});
        Trees::Plant(site, corner.position, Tree::Linden);
        site.Draw(corner.Moved({side * -5, 0, -1}, side * 40), {4, 2},
                  [](MeshBuilder& mesh, Detail) {
                      mesh.Use(Surface::Plaster, Color::Hex(0x9a938d));
                      mesh.BevelBox({0, 0.5, 0}, {3, 2, 2.2}, 0.7f, Shading::Flat);
                      mesh.BevelBox({2, 0.2, 0.8}, {1.6, 1.2, 1.5}, 0.45f, Shading::Flat);
                  });
    }
}

} // namespace

void Places::Zoo(Site& site)
{
    site.Claim(LandUse::Park, Convex::Span(1900, 2200, -4170, -3950));
    Parks::Forecourt(site, Rect::Between({2028, -3984}, {2072, -3936}));
    Furniture::Signboard(site, OnGround({2050, -3978}), "ЗООПАРК", 12, 5, Color::Hex(0x2f6b57));
    Parks::Alley(site, Line{{{2050, -3984}, {2050, -4034}}}, 10, 20);
    Hall{14, 9, 4.8f, Color::Hex(0xf0e0bb), Color::Hex(0x2f6b57)}.Build(
        site, OnGround({2072, -3966}, -90), "КАССА");

    for (const float z : {-4040.0f, -4100.0f}) {
        const Line path{{{1925, z}, {2175, z}}};
        Works::Walkway(site, path, 12, Pavements::Square);
        Furniture::Lamps(site, path, 42, -6.3f);
    }
    // Each link keeps 12 metres from the nearest pen: x 2010 lies between edges at 1998 and 2022.
    for (const float x : {1930.0f, 2010.0f, 2090.0f, 2170.0f})
        Works::Walkway(site, Line{{{x, -4040}, {x, -4100}}}, 8);
    for (const Pen& pen : Pens)
        BuildPen(site, pen);
}

} // namespace Zolvan
