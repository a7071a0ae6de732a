/*
 * Furnishes the park beside the plaza, then builds a sloping road down to the plain and the
 * parapets along it. Positions are absolute, so the road, its parapets and its lamps agree only
 * through matching numbers. The park also asks for the fortress wall within its own rectangle.
 */
#include "content/city/land/Terrain.h"
#include "content/city/parts/Colors.h"
#include "content/city/parts/Furniture.h"
#include "content/city/parts/House.h"
#include "content/city/parts/Trees.h"
#include "content/city/parts/Works.h"
#include "content/city/places/Places.h"

#include <array>

namespace Zolvan {

void Places::KremlinPark(Site& site)
{
    // A terrace one low kerb above the plaza.
    Works::Causeway(site, {{64, 0.18, -65}, {64, 0.18, -42}}, 20, 0, Pavements::Clinker, 0,
                    "ParkTerrace");
    // The furniture repeats the terrace's height of 0.18, and both must change together.
    for (const float z : {-60.0f, -47.0f}) {
        Furniture::Bench(site, {{72, 0.18, z}, -90});
        Furniture::FlowerBed(site, {{57.5, 0.18, z}}, 2);
    }

    const std::array<Vec2, 2> eastWalk{{{80, -90}, {240, -90}}};
    Works::Walkway(site, eastWalk, 10, Pavements::Square);
    Furniture::Lamps(site, eastWalk, 27, -4.5f);
    Works::Walkway(site, std::array<Vec2, 2>{{{160, -130}, {160, -10}}}, 7);
    const std::array<Vec2, 2> alley{{{80, -10}, {200, -10}}};
    Works::Walkway(site, alley, 6);
    // The alley reaches 3 to either side, so benches and lamps stand just off its opposite edges,
    // with the trees behind the benches.
    Furniture::Benches(site, alley, 40, -3.6f);
    Furniture::Lamps(site, alley, 40, 3.4f);
    Trees::Row(site, alley, 11, -7, Tree::Linden);
    // The round paving covers the crossing of the walks and leaves 8.5 of room round the fountain.
    site.Pave(Convex::Disc({160, -10}, 13, 24), Pavements::Clinker);
    Furniture::Fountain(site, OnGround({160, -10}), 4.5f);

    // The former government offices face the plaza across the park.
    House{.width = 48, .storeys = 2, .wall = Colors::Ochre, .roof = Colors::RoofGreen}.Build(
        site, {{106, 0, 36}, -90});
    House{.width = 42,
          .storeys = 2,
          .style = HouseStyle::Merchant,
          .wall = Colors::Cream,
          .roof = Colors::RoofGreen}
        .Build(site, {{116, 0, -76}, 180});
    // Pieces of wall are chosen by their starting point, so the last one may reach past this
    // rectangle.
    KremlinWall(site, Rect::Between({85, -200}, {300, 70}));
}

void Places::Descent(Site& site)
{
    constexpr float Width = 10;
    const Pavement cobbles = Pavements::Square;
    Works::Causeway(site, {{240, 0, -90}, {270, -3, -90}}, Width, Terrain::Plain, cobbles, 1);
    // The first 10 units are a level landing at -3. It spans z -95 to -85, exactly the width of
    // the upper slope that arrives at x 270. The base lies 1 below the plain, so the road keeps
    // some thickness where it runs out.
    Works::Causeway(site,
                    {{275, -3, -95},
                     {275, -3, -85},
                     {275, -10, 120},
                     {285, -12, 190},
                     {310, Terrain::Plain, 250}},
                    Width, Terrain::Plain - 1, cobbles);
}

void Places::DescentParapet(Site& site)
{
    constexpr Pavement Coping{Surface::Stone, Color::Hex(0xcdc5b6), 0};
    const auto parapet = [&](const std::vector<Vec3>& top) {
        Works::Causeway(site, top, 1, Terrain::Plain, Coping, 0, "EastWallCollision");
    };
    // The top follows the road 1 above it, and the line at 280.5 puts a wall of width 1 right
    // outside the road's edge at 280. The second parapet starts at z -84.5, which leaves the way
    // in from the upper slope open.
    parapet({{270, -2, -95.5}, {280.5, -2, -95.5}, {280.5, -2, -85}, {280.5, -9, 120}});
    parapet({{269.5, -2, -84.5}, {269.5, -9, 120}});
    // Dividing by 6 puts seven lamps from end to end, 34 apart in z, standing on the parapet's
    // sloping top.
    for (int lamp = 0; lamp <= 6; ++lamp)
        Furniture::Lamp(site, {Lerp(Vec3{280.5, -2, -85}, {280.5, -9, 119}, lamp / 6.0f)});
}

} // namespace Zolvan
