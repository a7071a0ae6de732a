/*
 * Divides the city into chunks and describes them for streaming. NamedChunks lists the authored
 * places by hand, and AddTiles lays a regular grid of generated tiles over the terrain. CityChunks
 * joins the two once, and CityManifest turns that list, also once, into chunk definitions. Apart
 * from Chunk_Background, the authored chunks bring no ground of their own and rely on the filled
 * chunk beneath them.
 */
#include "content/city/CityChunks.h"

#include "content/city/land/Terrain.h"
#include "content/city/places/Places.h"
#include "game/conflict/justice/CivicLocations.h"
#include "game/world/streaming/WorldChunkManifest.h"

#include <fmt/format.h>

#include <map>

namespace Zolvan {
namespace {

using namespace Places;
using enum Residence;

// Takes both x limits before both z limits, where Rect::Between takes two corners. Area(-115, 85,
// -120, 75) runs from (-115, -120) to (85, 75).
constexpr Rect Area(float x0, float x1, float z0, float z1)
{
    return Rect::Between({x0, z0}, {x1, z1});
}

// 1250 metres square. Chunk_Background fills this cell, and AddTiles leaves it out.
constexpr Rect CentreCell = Area(-400, 850, -550, 700);

/// A place that is one of several made by the same function.
template <class... Arguments>
auto With(void (*place)(Site&, Arguments...), std::type_identity_t<Arguments>... arguments)
{
    // The std::type_identity_t leaves deduction to the function pointer, so that an argument such
    // as "kfu" converts to the declared parameter type. The arguments are held by value because
    // the place is built after this call has returned.
    return [=](Site& site) { place(site, arguments...); };
}

// A final true marks a chunk that brings its own ground. Destinations.cpp puts together chunk
// names that begin with Chunk_Dam_ and Chunk_University_, so the id of such a row cannot be
// changed here alone.
std::vector<CityChunk> NamedChunks()
{
    // clang-format off
    return {
        {"Chunk_Background", Required, CentreCell, {0, 0.12, -70}, Descent, true},
        {"Chunk_Courtyard", Required, Area(-115, 85, -120, 75), {0, 0.12, -40}, Courtyard},
        {"Chunk_South_Avenue", Permanent, Area(-150, 130, -375, -107), {4, 0.12, -122}, SouthAvenue},
        {"Chunk_Park", Permanent, Area(40, 255, -140, 75), {64, 0.12, -50}, KremlinPark},
        {"Chunk_East_Walls", Permanent, Area(277, 330, -100, 130), {278, -6.5, 15}, DescentParapet},
        {"Chunk_Suyumbike", Permanent, Area(-115, 215, 70, 425), {24, 0.05, 272}, NorthKremlin},
        {"Chunk_Far_Road", Permanent, Area(-150, 130, -750, -375), {0, 0.12, -420}, FarRoad},
        {"Chunk_Palace", Permanent, Area(250, 520, 130, 400), {396, -14, 314}, Palace},
        {"Chunk_Embankment", Permanent, Area(-80, 760, 400, 830), {360, -14, 534}, Embankment},
        {"Chunk_Profsoyuznaya_0", Permanent, Area(60, 480, -590, -235), {275, -14, -430},
         With(Profsoyuznaya, 0)},
        {"Chunk_Profsoyuznaya_1", Permanent, Area(420, 880, -910, -540), {720, -14, -770},
         With(Profsoyuznaya, 1)},
        {"Chunk_Profsoyuznaya_2", Permanent, Area(820, 1140, -1130, -855), {1100, -14, -1100},
         With(Profsoyuznaya, 2)},
        {"Chunk_Millennium_Bridge", Permanent, Area(2360, 2560, 290, 1690), {2476, 1, 840},
         MillenniumBridge},
        {"Chunk_Millennium_Quay", Streamed, Area(720, 2330, 380, 800), {1650, -13.88, 430},
         MillenniumQuay},
        {"Chunk_Millennium_Uram", Streamed, Area(2330, 2600, 520, 760), {2420, -14, 670}, Uram},
        {"Chunk_Millennium_Gorky", Streamed, Area(2600, 2950, 300, 760), {2750, -14, 520}, GorkyPark},
        {"Chunk_Baumana_0", Streamed, Area(230, 560, -790, -495), {400, -13.9, -642.4},
         With(Baumana, 0)},
        {"Chunk_Baumana_1", Streamed, Area(540, 860, -1050, -750), {618, -13.9, -820},
         With(Baumana, 1)},
        {"Chunk_Baumana_2", Streamed, Area(840, 1100, -1245, -1010), {1035, -13.9, -1195},
         TukaySquare},
        {"Chunk_Bulak", Streamed, Area(20, 925, -1480, -570), {556, -14, -1184}, Bulak},
        {"Chunk_KabanNorth", Streamed, Area(700, 1260, -1800, -1200), {945, -14, -1338}, KabanNorth},
        {"Chunk_KabanMiddle", Streamed, Area(860, 1320, -2500, -1800), {900, -14, -2100}, KabanMiddle},
        {"Chunk_KabanSouth", Streamed, Area(1040, 1600, -3200, -2500), {1455, -14, -3036}, KabanSouth},
        {"Chunk_Chasha", Streamed, Area(100, 330, 1550, 1740), {192.804, -13.8, 1595}, Chasha},
        {"Chunk_ZevudMall", Streamed, Area(2500, 2760, -3400, -3200), {2587, -13.9, -3298}, ZevudMall},
        {"Chunk_Tandem", Streamed, Area(-230, -70, 2540, 2700), {-150, -14, 2600}, Tandem},
        {"Chunk_University_kfu", Streamed, Area(610, 710, -470, -390), {660, -14, -440},
         With(University, "kfu")},
        {"Chunk_University_kai", Streamed, Area(650, 750, -90, -10), {700, -14, -60},
         With(University, "kai")},
        {"Chunk_University_kgeu", Streamed, Area(-950, -650, 2270, 2350), {-800, -14, 2300},
         With(University, "kgeu")},
        {"Chunk_Growth_Landmark_tandem", Streamed, Area(360, 460, 2650, 2750), {410, -14, 2660},
         MarketSquare},
        {"Chunk_Growth_Landmark_parkhouse", Streamed, Area(2990, 3090, 2590, 2690),
         {3040, -14, 2600}, ParkHouse},
        {"Chunk_Growth_Landmark_kfu", Streamed, Area(1360, 1460, -540, -440), {1410, -14, -530},
         StudentSquare},
        {"Chunk_Growth_Landmark_kai", Streamed, Area(1360, 1460, -40, 60), {1410, -14, -30},
         StudentGarden},
        {"Chunk_Growth_Landmark_kgeu", Streamed, Area(-1510, -1410, 2710, 2810), {-1460, -14, 2720},
         StudentStadium},
        {"Chunk_Dam_kirov", Streamed, Area(-1670, -1630, 500, 1240), {-1650, -14, 870}, With(Dam, 0)},
        {"Chunk_Dam_kremlin", Streamed, Area(-420, -380, 500, 1450), {-400, -14, 975}, With(Dam, 1)},
        {"Chunk_Dam_third", Streamed, Area(3330, 3370, 710, 1240), {3350, -14, 975}, With(Dam, 2)},
        {"Chunk_Dam_east", Streamed, Area(4580, 4620, 710, 1240), {4600, -14, 975}, With(Dam, 3)},
        {"Chunk_CityZoo", Streamed, Area(1900, 2200, -4200, -3950), {2050, -14, -3970}, Zoo},
        {"Chunk_Technopark", Streamed, Area(5100, 5350, 2400, 2650), {5230, -14, 2480}, Technopark},
        {"Chunk_Army_North", Streamed, Area(-3700, -3560, 5560, 5685), CivicLocations::Recruit,
         With(ArmyBase, CivicLocations::NorthBase.XZ())},
        {"Chunk_Army_South", Streamed, Area(4200, 4340, -7365, -7235), CivicLocations::Supply,
         With(ArmyBase, CivicLocations::SouthBase.XZ())},
        {"Chunk_Prison", Streamed, Area(6630, 6755, -1015, -875), CivicLocations::Release, Prison},
    };
    // clang-format on
}

// Names put the column first and pad both numbers to two digits: column 3 in row 7 is
// Chunk_District_03_07. A key in movedSafePoints must have the same form, or the tile falls back
// to its middle.
void AddTiles(std::vector<CityChunk>& chunks)
{
    // The middles of these are in the water or in a named place.
    const std::map<std::string, Vec2> movedSafePoints{
        {"10_15", {-150, -1175}}, {"10_17", {225, 1825}}, {"14_18", {5225, 2700}}};

    const Vec2 size{Terrain::CellSize, Terrain::CellSize};
    // Kept as fractions. Were the terrain 2.5 cells high, rows 0, 1 and 2 would be laid and the
    // last would overhang the edge, so no strip would stay bare.
    const Vec2 cells = Terrain::Extent.Size() / size;
    for (int row = 0; row < cells.y; ++row) {
        for (int column = 0; column < cells.x; ++column) {
            const Vec2 corner = Terrain::Extent.Min() + size * Vec2{column, row};
            const Rect area = Rect::Between(corner, corner + size);
            // The comparison is exact, so CentreCell has to coincide with a cell of the grid. If
            // the grid were shifted or resized, no tile would be skipped and the centre would be
            // filled twice.
            if (area == CentreCell)
                continue;
            const std::string cell = fmt::format("{:02}_{:02}", column, row);
            const auto moved = movedSafePoints.find(cell);
            const Vec2 safe = moved == movedSafePoints.end() ? area.Center() : moved->second;
            chunks.push_back({"Chunk_District_" + cell, Streamed, area,
                              Vec3::FromXZ(safe, Terrain::Plain), nullptr, true});
        }
    }
}

// A Permanent chunk such as Chunk_Park gets required false, serverRequired true and serverStreamed
// false; a Required one differs only in required. Each unload distance is 40 metres more than its
// load distance, so that a player who lingers near the limit does not load and unload the chunk
// over and over.
WorldChunkDefinition Definition(const CityChunk& chunk)
{
    // Chunks that a server keeps are loaded from beyond the farthest clip plane, so that a change
    // of graphics preset loads none of them.
    const bool streamed = chunk.residence == Streamed;
    return {.id = chunk.id,
            .scenePath = chunk.id,
            .bounds = {Vec3::FromXZ(chunk.area.Min(), -20), Vec3::FromXZ(chunk.area.Max(), 80)},
            .required = chunk.residence == Required,
            .serverRequired = !streamed,
            .serverStreamed = streamed,
            .loadDistance = streamed ? 140.0f : 290.0f,
            .unloadDistance = streamed ? 180.0f : 330.0f,
            .safePoint = chunk.safePoint};
}

} // namespace

// Callers may keep references to the elements, as RegisterCity does, so the vector must not change
// after it is built.
const std::vector<CityChunk>& CityChunks()
{
    static const std::vector<CityChunk> chunks = [] {
        std::vector<CityChunk> all = NamedChunks();
        AddTiles(all);
        return all;
    }();
    return chunks;
}

std::shared_ptr<const WorldChunkManifest> CityManifest()
{
    // All callers share this one manifest, and the pointer to const that they get keeps them from
    // altering it for each other.
    static const auto manifest = [] {
        auto made = std::make_shared<WorldChunkManifest>();
        for (const CityChunk& chunk : CityChunks())
            made->chunks.push_back(Definition(chunk));
        return made;
    }();
    return manifest;
}

} // namespace Zolvan
