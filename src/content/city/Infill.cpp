/*
 * Fills the grid block by block with streets, houses, parks, ground and plants, all kept off what
 * the survey has claimed. A block's layout follows from its corner, which seeds its random
 * numbers, and from the survey's claims nearby, not from the blocks built before it. Plan can
 * therefore foretell Build by running the claiming step alone on a throwaway site. Within a block
 * the claims come first, because the planting reads them back from the site. Streets lie on the
 * edges that blocks share, so one block lays each stretch while both can work out whether it
 * exists.
 */
#include "content/city/Infill.h"

#include "content/city/Survey.h"
#include "content/city/land/Terrain.h"
#include "content/city/parts/Adornments.h"
#include "content/city/parts/Colors.h"
#include "content/city/parts/Furniture.h"
#include "content/city/parts/Playground.h"
#include "content/city/parts/Slab.h"
#include "content/city/parts/Terrace.h"
#include "content/city/parts/Trees.h"
#include "content/city/parts/Works.h"
#include "content/kit/Noise.h"
#include "engine/core/Random.h"
#include "game/conflict/justice/CivicLocations.h"
#include "game/world/graphics/CityGraphics.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace Zolvan::Infill {
namespace {

using Line = std::array<Vec2, 2>;

constexpr float ArterialWidth = 14;
constexpr float StreetWidth = 8;
constexpr float FootwayWidth = 3.5f;
constexpr Vec2 OldTownCenter{450, -500};
constexpr float OldTownRadius = 1150;

constexpr float SpurWidth = 8;
/// Each runs due north from a street of the grid.
constexpr std::array<Line, 3> Spurs{{
    {{{CivicLocations::Recruit.x, 4450},
      {CivicLocations::Recruit.x, CivicLocations::Recruit.z - 5}}},
    {{{CivicLocations::Supply.x, -8050}, {CivicLocations::Supply.x, CivicLocations::Supply.z - 5}}},
    {{{CivicLocations::Release.x, -1050},
      {CivicLocations::Release.x, CivicLocations::Release.z - 8}}},
}};

/// A block of flats in the frame of its block's middle.
struct Plot {
    Vec2 at;
    float yaw;
    float length;
    float depth;
    int storeys;
};

// BuildEstate tests the plots against the survey, but not against each other or the block's own
// streets, so a layout has to fit by itself. A tower 22 m deep at z 36 has its apron end at 36 +
// 11 + 4 = 51 m from the middle, inside the 52 m (62.5 - 10.5) left beside an arterial.
const std::array<std::vector<Plot>, 4> Estates{{
    {{{0, 40}, 0, 90, 13, 9},
     {{0, -40}, 180, 90, 13, 9},
     {{-40, 0}, -90, 52, 13, 5},
     {{38, 0}, 90, 20, 20, 16}},
    {{{-36, 36}, 0, 22, 22, 17},
     {{36, 36}, 0, 22, 22, 14},
     {{0, -40}, 180, 90, 13, 10},
     {{-40, -4}, -90, 40, 13, 5},
     {{40, -4}, 90, 40, 13, 5}},
    {{{-40, 0}, -90, 90, 12, 5},
     {{40, 0}, 90, 90, 12, 5},
     {{0, 40}, 0, 52, 12, 5},
     {{0, -40}, 180, 52, 12, 9}},
    {{{-14, 40}, 0, 64, 14, 12},
     {{40, 14}, 90, 64, 14, 9},
     {{-36, -36}, 180, 22, 22, 19},
     {{18, -40}, 180, 52, 13, 6}},
}};

constexpr std::array SlabWalls{Color::Hex(0xf2ead9), Color::Hex(0xe6e8ea), Color::Hex(0xf0d9b5),
                               Color::Hex(0xe3bba2), Color::Hex(0xd5e0e4)};
constexpr std::array SlabAccents{Color::Hex(0xd9824b), Color::Hex(0x4d8fb5), Color::Hex(0x6fa56b),
                                 Color::Hex(0xb5534d), Color::Hex(0xe0b84d)};
// Repeats serve as weights: three entries in eight are lindens and two are birches.
constexpr std::array Woodland{Tree::Linden, Tree::Linden, Tree::Linden, Tree::Birch,
                              Tree::Birch,  Tree::Poplar, Tree::Spruce, Tree::Bush};

// The same corner gives the same seed in Plan and in Build, which keeps the two in step.
uint32_t SeedOf(Vec2 corner)
{
    return Noise::Hash(static_cast<int>(corner.x), static_cast<int>(corner.y));
}

/// Parks join up into woods, which are the larger the farther they lie from the old town.
bool Wooded(Vec2 corner)
{
    // Metres from the old town.
    constexpr float FirstWoodsAt = 2'000;
    constexpr float AllWoodsAt = 25'000;
    const Vec2 share = (corner - Terrain::Extent.Min()) / Terrain::Extent.height;
    // Falls from 1 at 2 km from the old town to 0.5 at 13.5 km and 0 at 25 km. The noise has to
    // exceed it, so woods spread as it sinks.
    const float builtUp =
        (AllWoodsAt - Distance(corner, OldTownCenter)) / (AllWoodsAt - FirstWoodsAt);
    return Noise::Fractal(share, 9, 4) > builtUp;
}

/// Of the carriageway on a stretch of the grid.
float WidthOf(Line line)
{
    // A stretch with the same x at both ends runs north, so its x picks the width; one that runs
    // east is judged by its y.
    const Vec2 from = line[0] - Terrain::Extent.Min();
    return RoadWidthAt(line[0].x == line[1].x ? from.x : from.y);
}

/// Up to four stretches meet at a corner, and each covers all of it: no two in one plane.
float FootwayLift(Line line)
{
    const Vec2 cell = (line[0] - Terrain::Extent.Min()) / BlockSize;
    const int turn = line[0].x == line[1].x ? 2 : 0;
    // Two stretches in one line start in neighbouring cells and so differ in parity, while `turn`
    // keeps the two directions apart. The four at a corner thus get -0.0012, -0.0024, -0.0036 and
    // -0.0048.
    return -0.0012f * (1 + turn + Math::RoundToInt(cell.x + cell.y) % 2);
}

/// One square of the grid, with the streets on its south and west sides.
class Block {
public:
    // Keeps the footprint pointers, so what they point to must outlive the block. The site's
    // footprints are counted here, so a block is to be made only when the one before it is
    // finished.
    Block(Site& site, Vec2 corner, const std::vector<const Footprint*>& surveyed)
        : site(site), area{corner.x, corner.y, BlockSize, BlockSize}, random(SeedOf(corner)),
          firstOwn(site.Footprints().size())
    {
        // A street on the block's edge reaches at most 7 + 3.5 = 10.5 m outside it, so a margin of
        // 14 m finds every claim that could touch it. That is how the blocks on both sides judge a
        // street alike.
        for (const Footprint* footprint : surveyed) {
            if (footprint->bounds.Overlaps(area.Grown(ArterialWidth)))
                claimed.push_back(footprint);
        }
        const auto margin = [](float distance) { return RoadWidthAt(distance) / 2 + FootwayWidth; };
        const Vec2 from = corner - Terrain::Extent.Min();
        inner = Rect::Between(area.Min() + Vec2{margin(from.x), margin(from.y)},
                              area.Max() -
                                  Vec2{margin(from.x + BlockSize), margin(from.y + BlockSize)});
    }

    /// All that claims ground.
    void Build()
    {
        // South and west only: the other two sides belong to the next blocks, so no stretch is
        // laid twice.
        LayStreet({area.Min(), area.Min() + Vec2{BlockSize, 0}});
        LayStreet({area.Min(), area.Min() + Vec2{0, BlockSize}});

        switch (QuarterAt(area.Min())) {
        case Quarter::OldTown:
            BuildTerraces();
            break;
        case Quarter::Estate:
            BuildEstate();
            break;
        case Quarter::Park:
            LayOutPark();
            break;
        }
    }

    /// What lies under that, and grows round it.
    void Landscape()
    {
        LayGround();
        WallOffTheEdge();
        PlantTrees();
        // Comes last in the block's random sequence, so leaving it out when headless does not move
        // a single tree.
        if (Adornments::Centre.Contains(area.Center()) && !CityGraphics::Headless())
            AdornLawns();
    }

private:
    // The cheap test of bounds comes first and the exact one last. With the default empty list, a
    // claim of any use counts.
    bool Claimed(const Outline& plan, std::initializer_list<LandUse> allowed = {}) const
    {
        const Rect bounds = Convex::BoundsOf(plan);
        return std::ranges::any_of(claimed, [&](const Footprint* footprint) {
            return footprint->bounds.Overlaps(bounds) &&
                   std::ranges::find(allowed, footprint->use) == allowed.end() &&
                   Convex::Overlap(footprint->plan, plan);
        });
    }

    bool Vacant(const Outline& plan) const { return !Claimed(plan) && Terrain::OnPlain(plan); }

    void LayGround()
    {
        const Outline plan = Convex::Of(area);
        const auto sunk = [](std::vector<Facet> facets) {
            for (Facet& facet : facets) {
                for (Vec3& corner : facet)
                    corner.y -= LawnDepth;
            }
            return facets;
        };
        site.Lay(LawnCollider, sunk(Terrain::Drape(plan)), {Surface::Lawn, Color::Grey(1), 0});
        site.Lay("RiverBed", sunk(Terrain::Banks(plan)),
                 {Surface::Asphalt, Color::Hex(0xc2b490), 0});
        site.Lay("QuayWalls", Terrain::Quays(plan), {Surface::Stone, Color::Hex(0xb3aca2), 0});
    }

    /// Whether that stretch of the grid is built. Both blocks beside it come to the same answer.
    bool HasStreet(Line line) const
    {
        // A street may cross open ground, footways and other roads; any other claim stops the
        // whole stretch. The terrain test also takes in the corner squares, into which LayStreet
        // extends its strips.
        const float whole = WidthOf(line) + 2 * FootwayWidth;
        const Outline plan = Convex::Strip(line[0], line[1], whole);
        return !Claimed(plan, {LandUse::Open, LandUse::Footway, LandUse::Road}) &&
               Terrain::OnPlain(Convex::Of(Convex::BoundsOf({line[0], line[1]}).Grown(whole / 2)));
    }

    void LayStreet(Line line)
    {
        if (!HasStreet(line))
            return;
        const float width = WidthOf(line);
        const Vec2 along = (line[1] - line[0]).Normalized();
        // Each strip runs on by half its own width at both ends to fill the corners. For an 8 m
        // carriageway the footway strip is 15 m wide and 125 + 15 = 140 m long.
        const auto strip = [&](float across) {
            return Convex::Strip(line[0] - along * (across / 2), line[1] + along * (across / 2),
                                 across);
        };
        site.Pave(strip(width + 2 * FootwayWidth), Pavements::Footway.Lifted(FootwayLift(line)));
        site.Inlay(strip(width + 0.6f), Pavements::Kerb);
        site.Inlay(strip(width), Pavements::Asphalt);
        site.Claim(LandUse::Road, strip(width));
        Works::Dashes(site, line[0] + along * 14, line[1] - along * 14);
        const float heading = Vec3::FromXZ(along).Yaw();
        Works::Crossing(site, {Vec3::FromXZ(line[0] + along * 10, Terrain::Plain), heading}, width);

        for (const float side : {-1.0f, 1.0f}) {
            const Spot start{Vec3::FromXZ(line[0], Terrain::Plain), heading};
            // The lamps are staggered: one at 62.5 - 31 = 31.5 m along, the other across the
            // street at 93.5 m. The next stretch in line begins again at 31.5 m, so the spacing
            // alternates between 62 and 63 m.
            const Spot lamp =
                start.Moved({side * (width / 2 + 0.8f), 0, BlockSize / 2 + side * 31});
            if (!Claimed(lamp.Plan(-2, 2, -2, 2)))
                Furniture::Lamp(site, lamp);
        }
    }

    void WallOffTheEdge()
    {
        constexpr Vec3 Size{BlockSize, 5, 1};
        for (const float yaw : {0.0f, 90.0f, 180.0f, 270.0f}) {
            const Spot middle{Vec3::FromXZ(area.Center(), Terrain::Plain), yaw};
            // The point one block away in this direction shows whether the city goes on there; a
            // side gets a wall only if it does not.
            if (Terrain::Extent.Contains(middle({0, 0, BlockSize}).XZ()))
                continue;
            const Spot wall = middle.Moved({0, Size.y / 2, BlockSize / 2 - Size.z / 2});
            site.Solid("CityWallCollision", wall, {}, Size);
            site.Draw(wall, {BlockSize / 2, Size.y, Size.y}, [Size](MeshBuilder& mesh, Detail) {
                mesh.Use(Surface::Stone, Colors::Concrete).Box({}, Size);
            });
        }
    }

    /// Houses along each street of the block, with a way into the yard at each corner.
    void BuildTerraces()
    {
        constexpr float Depth = 12;
        constexpr float Passage = 4;
        const Outline corners = Convex::Of(inner);
        const Outline crossings = Convex::Of(area);
        int streets = 0;
        for (size_t i = 0; i < corners.size(); ++i) {
            if (!HasStreet({crossings[i], crossings[(i + 1) % crossings.size()]}))
                continue;
            ++streets;
            const Vec2 to = corners[(i + 1) % corners.size()];
            // Each row starts 12 + 4 = 16 m past its corner, because the row before it runs right
            // up to that corner and is 12 m deep. The remaining 4 m are the way into the yard.
            const Vec2 from = corners[i] + (to - corners[i]).Normalized() * (Depth + Passage);
            for (Lot& lot : Terrace::Divide(from, to, Depth)) {
                const float half = lot.house.width / 2;
                if (!Vacant(lot.spot.Plan(-half - 1, half + 1, -Depth - 1, 1)))
                    continue;
                if (random.Chance(0.12f))
                    Terrace::OpenShop(site, lot);
                lot.house.Build(site, lot.spot);
            }
        }
        if (streets > 1)
            FurnishYard();
    }

    void BuildEstate()
    {
        const Spot middle{Vec3::FromXZ(area.Center(), Terrain::Plain), 90.0f * random.Int(0, 4)};
        const Color wall = random.Pick(SlabWalls);
        for (const Plot& plot : random.Pick(Estates)) {
            // Braces evaluate from left to right, which fixes the order of the random draws. They
            // come before the test for room, so a plot that is dropped does not change the look of
            // those after it.
            const Slab slab{plot.length,
                            plot.depth,
                            plot.storeys + random.Int(0, 3),
                            random.Chance(0.7f) ? wall : random.Pick(SlabWalls),
                            random.Pick(SlabAccents),
                            random.Int(0, 1'000'000)};
            const Spot spot = middle.Moved(Vec3::FromXZ(plot.at), plot.yaw);
            const Outline apron = spot.Plan(-plot.length / 2 - 2, plot.length / 2 + 2,
                                            -plot.depth / 2 - 2, plot.depth / 2 + 4);
            if (!Vacant(apron))
                continue;
            site.Pave(apron, Pavements::Footway);
            slab.Build(site, spot);
        }
        FurnishYard();

        Outline verge = Convex::Of(inner.Grown(-1.6f));
        verge.push_back(verge.front());
        const Tree kind = random.Chance(0.5f) ? Tree::Linden : Tree::Birch;
        for (const Spot& spot : SpotsAlong(verge, 22)) {
            if (Vacant(spot.Plan(-2, 2, -2, 2)))
                Trees::Plant(site, spot.position, kind);
        }
    }

    void FurnishYard()
    {
        // The test knows only the survey, so the terraces and each estate layout have to leave the
        // middle free.
        if (Vacant(Convex::Disc(area.Center(), Playground::Radius + 2, 4)))
            Playground::Build(site,
                              {Vec3::FromXZ(area.Center(), Terrain::Plain), random.Range(0, 360)});
    }

    void LayOutPark()
    {
        if (!Vacant(Convex::Of(inner)))
            return;
        const Vec2 middle = area.Center();
        site.Pave(Convex::Span(inner.x, inner.Max().x, middle.y - 2, middle.y + 2),
                  Pavements::Sand);
        site.Pave(Convex::Span(middle.x - 2, middle.x + 2, inner.y, inner.Max().y),
                  Pavements::Sand);
        site.Pave(Convex::Disc(middle, 11), Pavements::Footway);
        Furniture::FlowerBed(site, OnGround(middle), 4);
        for (const float yaw : {45.0f, 135.0f, 225.0f, 315.0f})
            Furniture::Bench(site, OnGround(middle, yaw).Moved({0, 0, -9}));
    }

    /// A point in that cell of a shaken grid, `across` cells wide.
    Vec2 Scattered(const Rect& ground, int cell, int across)
    {
        // The remainder is the column, the quotient the row. With 8 cells across a 125 m block,
        // cell 19 is column 3 of row 2, and its x falls between 48.4 and 60.9 m from the west
        // edge.
        const Vec2 share{cell % across + random.Range(0.1f, 0.9f),
                         cell / across + random.Range(0.1f, 0.9f)};
        return ground.Min() + ground.Size() * share / across;
    }

    /// Whether all of it is lawn that nothing else needs.
    bool MayGrowIn(const Rect& room) const
    {
        const Outline plan = Convex::Of(room);
        const auto taken = [&](const Footprint& footprint) {
            return footprint.bounds.Overlaps(room) && Convex::Overlap(footprint.plan, plan);
        };
        // Only footprints from `firstOwn` on are searched, so the planting does not depend on
        // which blocks were built earlier. They exist only once Build has run, hence Landscape
        // must follow it.
        return std::ranges::none_of(std::span(site.Footprints()).subspan(firstOwn), taken) &&
               !Claimed(plan, {LandUse::Park}) && !Terrain::TouchesWater(plan);
    }

    // Looks at the survey's claims alone, so a block that LayOutPark has filled does not count as
    // a park here.
    bool InPark(const Rect& room) const
    {
        return std::ranges::any_of(claimed, [&](const Footprint* footprint) {
            return footprint->use == LandUse::Park && footprint->bounds.Overlaps(room) &&
                   Convex::Overlap(footprint->plan, Convex::Of(room));
        });
    }

    /// Wherever nothing else is; thinly between blocks of flats.
    void PlantTrees()
    {
        const int across = QuarterAt(area.Min()) == Quarter::Estate && claimed.empty() ? 5 : 8;
        // On the plain, trees keep 4 m inside the footways. Elsewhere the whole block is open to
        // them, and `byStreet` guards its flat rim.
        const Rect ground = Terrain::OnPlain(Convex::Of(area)) ? inner.Grown(-4) : area;
        for (int cell = 0; cell < across * across; ++cell) {
            const Vec2 at = Scattered(ground, cell, across);
            const Tree kind = random.Pick(Woodland);
            const Rect room = Rect::Around(at, {5, 5});
            // Flat ground outside `inner` may carry a street of the next block, which MayGrowIn
            // does not see.
            const bool byStreet = !inner.Contains(at) && !Terrain::TouchesSlope(Convex::Of(room)) &&
                                  Terrain::Ground(at).y == Terrain::Plain;
            // The random draw stands first so that no other test can skip it; an obstacle in one
            // cell then leaves the later cells unchanged.
            if (!random.Chance(0.25f) && !byStreet && MayGrowIn(room))
                Trees::Plant(site, Terrain::Ground(at), kind);
        }
    }

    /// Thickly in the parks of the named places, and here and there elsewhere.
    void AdornLawns()
    {
        constexpr int Across = 20;
        constexpr float ShareElsewhere = 0.1f;
        // The streets on the north and east sides are those of the next blocks.
        const Outline corners = Convex::Of(area);
        // Corners 1 to 2 are the east side, 3 to 2 the north. Without a street there, plants may
        // go up to the block's edge.
        const Vec2 limit{HasStreet({corners[1], corners[2]}) ? inner.Max().x : Math::Infinity,
                         HasStreet({corners[3], corners[2]}) ? inner.Max().y : Math::Infinity};
        for (int cell = 0; cell < Across * Across; ++cell) {
            const Vec2 at = Scattered(area, cell, Across);
            const Rect room = Rect::Around(at, Vec2::One * (2 * Adornments::PlantingRadius));
            if (!random.Chance(ShareElsewhere) && !InPark(room))
                continue;
            const auto plant = random.Chance(0.42f) ? Adornments::Shrubs : Adornments::Meadow;
            // South and west need no limit, as this block's own streets are among its footprints.
            // The plants go down by LawnDepth to stand on the lawn that LayGround has sunk.
            if (room.Max().x < limit.x && room.Max().y < limit.y && MayGrowIn(room) &&
                !Terrain::TouchesSlope(Convex::Of(room)))
                plant(site, Terrain::Ground(at) + Vec3::Down * LawnDepth);
        }
    }

    Site& site;
    Rect area;
    /// Within the footways.
    Rect inner;
    Random random;
    /// Where this block's own footprints start among the site's.
    size_t firstOwn;
    std::vector<const Footprint*> claimed;
};

// `area` must start on a line of the grid, as seeds and road widths are taken from these corners.
std::vector<Vec2> BlockCorners(const Rect& area)
{
    std::vector<Vec2> corners;
    for (float z = area.y; z < area.Max().y; z += BlockSize) {
        for (float x = area.x; x < area.Max().x; x += BlockSize)
            corners.push_back({x, z});
    }
    return corners;
}

std::vector<const Footprint*> SurveyedNear(const Rect& area)
{
    std::vector<const Footprint*> surveyed;
    for (const Footprint& footprint : Survey()) {
        if (footprint.bounds.Overlaps(area.Grown(ArterialWidth)))
            surveyed.push_back(&footprint);
    }
    return surveyed;
}

void BuildSpurs(Site& site, const Rect& area)
{
    for (const Line& spur : Spurs) {
        // Clamps both ends to the area. A spur that passes to the east or west gets another x, and
        // one that lies wholly to the north or south shrinks to a point; neither has a share here.
        const Line share{area.ClosestPoint(spur[0]), area.ClosestPoint(spur[1])};
        if (share[0].x == spur[0].x && share[0] != share[1])
            Works::Road(site, share, SpurWidth);
    }
}

} // namespace

// Parks win over the old town: the hash alone makes about one block in eleven a park, and Wooded
// adds more.
Quarter QuarterAt(Vec2 corner)
{
    if (SeedOf(corner) % 11 == 0 || Wooded(corner))
        return Quarter::Park;
    return Distance(corner, OldTownCenter) < OldTownRadius ? Quarter::OldTown : Quarter::Estate;
}

// Tests for exactly zero, so `distance` must not carry rounding errors. The city's edge, at 0,
// counts as an arterial.
float RoadWidthAt(float distance)
{
    return std::fmod(distance, Terrain::CellSize) == 0 ? ArterialWidth : StreetWidth;
}

void Build(Site& site, const Rect& area)
{
    const std::vector<const Footprint*> surveyed = SurveyedNear(area);
    for (const Vec2 corner : BlockCorners(area)) {
        Block block(site, corner, surveyed);
        block.Build();
        block.Landscape();
    }
    BuildSpurs(site, area);
}

std::vector<Footprint> Plan(const Rect& area)
{
    const std::vector<const Footprint*> surveyed = SurveyedNear(area);
    std::vector<Footprint> claims;
    for (const Vec2 corner : BlockCorners(area)) {
        // Each block gets a fresh site, of which only the footprints are kept. Planting is left
        // out, and so are the spurs, which the survey claims.
        Site site;
        Block(site, corner, surveyed).Build();
        claims.insert(claims.end(), site.Footprints().begin(), site.Footprints().end());
    }
    return claims;
}

// Claims 12 m for an 8 m road, 2 m more on each side. Being a road claim, it lets grid streets
// cross but keeps houses and trees off. It must not call Survey(), which runs it while still being
// built.
void ClaimSpurs(Site& site)
{
    for (const Line& spur : Spurs)
        site.Claim(LandUse::Road, Convex::Strip(spur[0], spur[1], SpurWidth + 4));
}

} // namespace Zolvan::Infill
