/*
 * Checks that the places the game relies on are still usable after the city's ground, buildings or
 * water change. Tables of points, paths and lanes come first, and the tests below them feed each
 * table to a check: room to stand, a path walked by a body, a free corridor, a clear line, a ray
 * that meets a named collider. Tests that search for objects or probe the air load the chunks
 * concerned first, because an empty world would have nothing to find or to collide with. The walks
 * serve two tests, once to be walked and once to be kept free of citizens, so a new entry must
 * pass both.
 */
#include "CityTest.h"

#include "content/vehicles/VehicleTemplates.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Walker.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Resources.h"
#include "game/characters/motor/PlayerSwimming.h"
#include "game/characters/vehicles/VehicleSpawnPoint.h"
#include "game/conflict/justice/CivicLocations.h"
#include "game/economy/business/BusinessEconomy.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/places/WalkRoutes.h"
#include "game/world/WaterSurface.h"
#include "game/world/props/DamSite.h"
#include "game/world/streaming/WorldChunkStreamer.h"
#include "hud/map/WalkGuide.h"

#include <ranges>

namespace Zolvan {
namespace {

using Path = std::vector<Vec2>;

// clang-format off
/// Where the game and its smoke tests put a player down. Points that follow from a placed thing
/// are in CityPlacementsTest.cpp.
const Vec3 Stands[]{
    // The plaza and the mosque
    {0, 0, -60}, {0, 0.1, -58}, {0, 0.1, -70}, {0, 0.12, -40}, {0, 0.1, -30}, {0, 0.15, -24},
    {0, 0.12, -20}, {0, 0.12, -12}, {38, 0, -88}, {0, 0.2, -84}, {0, 0.12, -100}, {100, 0, 0},
    {-100, 0, 0}, {0, 0, 100}, {-3, 0.1, -34}, {-3, 0.1, -22}, {6, 0.1, -18.7}, {8, 0.1, -17},
    {0, 1.8, 3}, {0, 1.8, 6.5}, {2, 1.8, 12}, {0, 1.8, 18.5}, {0, 1.8, 32}, {2, 1.8, 27.3},
    {43, 0.1, 79}, {24, 0.05, 272},
    // The south quarter
    {0, 0.2, -120}, {0, 0.2, -121}, {0, 0, -125}, {0, 0.15, -170}, {17, 0.2, -172}, {0, 0, -310},
    {0, 0, -425}, {-7, 0, -145}, {-7, 0, -300}, {-7, 0, -303}, {-7, 0, -304}, {-7, 0, -308},
    {-7, 0, -330}, {-7, 0, -333}, {-7, 0, -334}, {-7, 0, -350}, {-7, 0, -357}, {-8, 0, -302},
    {-8, 0, -309}, {7, 0.12, -260}, {7, 0.12, -312}, {-10, 0, -185}, {-10, 0, -190}, {-35, 0, -200},
    {6, 0, -119}, {9, 0, -119}, {12, 0, -119}, {6.625, 0.18, -160},
    // The taxi's passengers, shops, the clinic, the flats and the service staff
    {17.4, 0, -145.5}, {23, 0, -150}, {5, 0, -225}, {5, 0, -315}, {9, 0, -167}, {9.2, 0, -168.6},
    {-14, 0, -151.7}, {7, 0, -197}, {7, 0, -198.8}, {7, 0, -200.3}, {9, 0, -199.2},
    {-14, 0, -236.2}, {-47.5, 0, -255}, {-46.8, 0, -255}, {-47.5, 0, -365}, {-46.8, 0, -365},
    {-51.5, 0, -420}, {-50.7, 0, -420}, {32, 0, -280}, {30, 0, -268},
    // The shooting range
    {-20, 0, -201}, {-20, 0, -204}, {-20, 0, -206.7}, {-20, 0, -216}, {-10, 0, -201},
    {-10, 0, -204}, {-10, 0, -206.7}, {-10, 0, -216}, {-10, 0, -220.7}, {-10, 0, -222},
    {-10, 0, -230},
    // The embankment
    {396, -14, 314}, {360, -14, 440}, {360, -13.8, 535}, {360, -14, 534}, {390, -13.9, 534},
    {400, -13.88, 532}, {420, -14, 532}, {540, -14, 467}, {640, -13.9, 536}, {680, -13.9, 534},
    // Profsoyuznaya with its guitarist, Baumana and the canal
    {80.858, 0, -254.66}, {275, -14, -430}, {720, -14, -770}, {1100, -14, -1100}, {289, -14, -448},
    {285, -14, -444}, {323.84, -14, -578.99}, {586.35, -14, -797.63}, {720.57, -14, -916.75},
    {960.49, -14, -1130.75}, {935, -13.9, -1115}, {560, -14, -1180},
    // The mall's apron, the zoo's enclosures, the technopark and the five estates
    {2575, -13.9, -3298}, {2600, -13.9, -3298}, {1970, -14, -4042}, {2050, -14, -4042},
    {2130, -14, -4042}, {5232, -14, 2480}, {2225, -14, 3825}, {-2525, -14, 4325},
    {3475, -14, -7300}, {5725, -14, -4175}, {3850, -14, 2200},
    // The army and the prison
    CivicLocations::Recruit, CivicLocations::Supply, {-3671.81, -14, 5607.12},
    {-3611.81, -14, 5629.12}, {-3631.81, -14, 5662.12}, CivicLocations::Cell,
    CivicLocations::Cell + Vec3{1.8, 0, 0}, CivicLocations::Cell + Vec3{4, 0, 0},
    CivicLocations::LegalDesk, CivicLocations::Release + Vec3{0, 0, 3},
    CivicLocations::Release + Vec3{2, 0, 0}, CivicLocations::Release + Vec3{1.8, 0, 3},
};

/// Walked in straight lines, between these two heights of the ground.
struct Walk {
    // Height of the ground under the first point of the path; the walker starts there.
    float from;
    // Height the walker must have at the last point, within 0.3. It also widens the band in which
    // citizens are measured against this walk.
    float to;
    // Map points, x and z without a height. The first one is the start itself, so a path needs at
    // least one point to be walked and two to have a leg that citizens are measured against.
    Path path;
};

// A change of level shows in the two heights: the mosque's stairs start at 0 and must end between
// 1.45 and 2.05, since 1.75 is expected. A walker stopped by a step would end too low, even if
// nothing else complained.
const Walk Walks[]{
    // To the first jobs and the flats
    {0, 0, {{-10, -60}, {-7, -40}, {-7, -97}, {-7, -209}, {-5, -210}, {-5, -214}, {-7, -216},
            {-7, -255}, {-47.5, -255}}},
    {0, 0, {{-7, -255}, {-7, -365}, {-47.5, -365}}},
    {0, 0, {{-7, -365}, {-7, -420}, {-50.7, -420}}},
    {0, 0, {{7, -40}, {7, -97}, {-7, -97}, {0, -100}, {0, -139}}},
    {0, 0, {{7, -260}, {7, -312}}},
    {0, 0, {{-8, -302}, {-8, -298}}},
    // Over the edge of the plaza's paving
    {0, 0, {{-2, -83}, {-2, -121}, {0, -121}, {0, -83}, {2, -83}, {2, -121}, {2, -83}, {0, -103}}},
    // The courier's round, the mosque's stairs and ramp, the park's kerb and the western trees
    {0, 0, {{6, -18.7}, {0, -20}, {0, -8}, {0, 26}, {2, 27.3}, {0, 25}, {0, -8}, {0, -20}}},
    {0, 1.75, {{0, -8}, {0, 5.6}}},
    {0, 1.75, {{13, -11}, {13, 7}}},
    {0, 0, {{64, -68}, {64, -55}}},
    {0, 0, {{-43, -75}, {-43, -60}}},
    // Round the tower, and down from the hill by each of its three ways
    {0, 0, {{43, 79}, {43, 200}, {24, 250}, {24, 280}, {36, 280}, {36, 304}, {12, 304}, {12, 280},
            {24, 280}}},
    {0, -14, {{0, -90}, {160, -90}, {275, -90}, {275, 120}, {285, 190}, {310, 250}, {340, 310},
              {396, 314}}},
    {-14, 0, {{396, 314}, {340, 310}, {310, 250}, {285, 190}, {275, 120}, {275, -90}, {0, -90}}},
    {-14, 0, {{1100, -1100}, {850, -882.9}, {720, -770}, {450, -563.7}, {275, -430},
              {80.858, -254.66}, {81, -235}, {160, -130}, {160, -90}, {0, -90}}},
    {0, 0, {{0, -480}, {0, -745}, {0, -480}}},
    // The river and the lake
    {-14, -14, {{396, 314}, {360, 440}, {360, 467}, {540, 467}, {540, 534}, {300, 534}, {300, 467},
                {360, 467}, {360, 534}, {420, 534}, {300, 534}, {360, 534}, {360, 548}}},
    {-14, -14, {{640, 536}, {640, 568}, {640, 537}, {680, 534}, {700, 534}, {750, 570.54}}},
    {-14, 1, {{2476, 290}, {2476, 1140}}},
    {1, -14, {{2476, 1140}, {2476, 1690}}},
    {-14, -14, {{1035, -1195}, {1035, -1238}, {998, -1270}, {945, -1338}, {869, -1430},
                {820, -1518}, {827, -1565}}},
    // The links from Baumana to Profsoyuznaya
    {-14, -14, {{323.84, -578.99}, {378, -508}}},  {-14, -14, {{586.35, -797.63}, {649, -716}}},
    {-14, -14, {{720.57, -916.75}, {793, -833}}},  {-14, -14, {{960.49, -1130.75}, {1036, -1044}}},
    // The patrol, the supply point, and a lawyer's way from the street to the desk and the gate,
    // and from a prisoner to the gate
    {-14, -14, {{-3613.81, 5560}, {-3613.81, 5600}, {-3671.81, 5607.12}, {-3611.81, 5629.12},
                {-3631.81, 5662.12}}},
    {-14, -14, {{4288.4, -7360}, {4288.4, -7338.08}, {4288.4, -7320}, {4270.4, -7303.08}}},
    {-14, -14, {{6693.77, -1050}, {6693.77, -995.28}, {6714.77, -980.28}, {6693.77, -980.28},
                {6693.77, -954}}},
    {-14, -14, {{6695.57, -921.28}, {6693.77, -933.28}, {6693.77, -951}}},
};

/// Pairs of foot points that see each other.
const std::pair<Vec3, Vec3> ClearLines[]{
    {{6, 0.1, -23.4}, {6, 0.1, -17.5}},     {{2, 1.75, 22.6}, {2, 1.75, 28.5}},
    {{9, 0.12, -167}, {10, 0, -168}},       {{9.2, 0.12, -168.6}, {10, 0, -168}},
    {{17.4, 0, -145.5}, {18, 0, -143}},     {{-50.7, 0, -420}, {-51.5, 0, -420}},
    {{7, 0, -200.3}, {9, 0, -201}},         {{10.4, 0.35, -197}, {9, 0, -201}},
    {{-10, 0, -185}, {-10, 0, -190}},       {{-20, 0, -201}, {-20, 0, -208}},
    {{-15, 0, -201}, {-15, 0, -208}},       {{-10, 0, -201}, {-10, 0, -208}},
    {{-18.4, 0.35, -198.5}, {-20, 0, -208}}, {{-8.4, 0.35, -198.5}, {-10, 0, -208}},
    {{-9.5, 0.3, -218}, {-10, 0, -222}},    {{4, 0.12, -122}, {4, 9.2, -128.5}},
    {{6, 1, -134}, {10.8, 0.6, -141}},      {{-47.5, 0, -255}, {-42.5, 1.6, -250}},
    {{-47.5, 0, -255}, {-38.5, 4.9, -265}},
    {CivicLocations::Cell, CivicLocations::Cell + Vec3{4, 0, 0}},
};

/// Where the pictures of the smoke tests are taken from.
const Vec3 Viewpoints[]{
    {-57, 26, -49}, {0, 3, -63}, {29, 9, 1}, {-77, 23, -22}, {-35, 2.1, -91}, {64, 6, 230},
    {361, 0, 346}, {415, 14, 545}, {2380, 18, 603}, {860, 28, -1590}, {1350, 48, -2990},
    {1070, 12, -1140}, {465, 25, -1060}, {258.804, -8, 1566.61}, {2520, 15, -3355},
};

/// Where the weather reaches a player, and where a thing can rise.
const Vec3 UnderOpenSky[]{
    {0, 0, -60}, {10, 0, -168}, {-10, 0, -185}, {-10, 0, -190}, {-10, 0, -204}, {-20, 0, -204},
    {1.625, 0, -160}, {360, -14, 440}, {360, -14, 535}, {2225, -14, 3825}, {-2525, -14, 4325},
    {3475, -14, -7300}, {5725, -14, -4175}, {3850, -14, 2200},
};

/// The ends of the boats' courses, and the swimmers' way out from the slipway.
const Vec2 OpenWater[]{
    {-30, 635}, {620, 635}, {295, 590}, {295, 680}, {440, 760}, {760, 760}, {720, 735}, {480, 785},
    {640, 580}, {640, 600},
};

/// Level runs that are kept free to this width.
struct Drive {
    Vec3 from;
    Vec3 to;
    // Full width of the lane, not the distance to each side; the dams below pass twice their half
    // width to the same check.
    float width;
};

const Drive Drives[]{
    {{-1.625, 0, -126}, {-1.625, 0, -470}, 3}, {{2.6, 0, -140}, {2.6, 0, -470}, 2},
    {{6, 0, -140}, {6, 0, -320}, 3},           {{20.5, 0, -151}, {14, 0, -175}, 5},
    {{14, 0, -178}, {3, 0, -190}, 5},          {{3, 0, -190}, {3, 0, -225}, 5},
    {{3, 0, -225}, {3, 0, -315}, 3},           {{1.625, 0, -285}, {1.625, 0, -400}, 3},
    {{2467, 1, 930}, {2467, 1, 1030}, 3},
    // The scooter's lane, and room for its two turns
    {{14.5, 0, -130}, {14.5, 0, -200}, 3},     {{14.5, 0, -124}, {14.5, 0, -137}, 12.5},
    {{5.5, 0, -130.5}, {23.5, 0, -130.5}, 4},  {{19.75, 0, -185}, {19.75, 0, -205}, 10.5},
    // The side streets of the south quarter, and its way to the bus loop and the arterial
    {{60, 0, -140}, {60, 0, -480}, 7},         {{-90, 0, -140}, {-90, 0, -480}, 7},
    {{-90, 0, -480}, {60, 0, -480}, 7},        {{-90, 0, -142}, {-54, 0, -142}, 3},
    {{-35, 0, -250}, {60, 0, -250}, 7},        {{35, -14, -745}, {-150, -14, -745}, 7},
    {{-150, -14, -745}, {-150, -14, -800}, 7}, {{-150, -14, -800}, {-400, -14, -800}, 7},
    // Open ground: the spawns, the test quarter, the lot, the green and the flats of the avenue
    {{-1, 0, -82}, {-1, 0, -36}, 40},          {{6, 0, -117}, {6, 0, -127}, 10},
    {{20, 0, -178}, {20, 0, -210}, 17},        {{-35, 0, -210}, {-35, 0, -180}, 22},
    {{-7, 0, -297}, {-7, 0, -311}, 6},         {{-7, 0, -327}, {-7, 0, -333}, 6},
    // The zoo keeper's way, and the shuttle's loop
    {{2050, -14, -3970}, {2050, -14, -4040}, 2}, {{1970, -14, -4040}, {2130, -14, -4040}, 2},
    {{5200, -14, 2500}, {5320, -14, 2500}, 4}, {{5320, -14, 2500}, {5320, -14, 2620}, 4},
    {{5320, -14, 2620}, {5200, -14, 2620}, 4}, {{5200, -14, 2620}, {5200, -14, 2500}, 4},
    // The bus loop, with the kerb where its passengers wait
    {{35, -14, -745}, {750, -14, -1460}, 5},   {{750, -14, -1460}, {905, -14, -1305}, 5},
    {{905, -14, -1305}, {190, -14, -590}, 5},  {{190, -14, -590}, {35, -14, -745}, 5},
    // The army's supply run
    {{-3613.81, -14, 5590}, {-3613.81, -14, 4450}, 5}, {{-3613.81, -14, 4450}, {-2900, -14, 4450}, 5},
    {{-2900, -14, 4450}, {-2900, -14, -8050}, 5},      {{-2900, -14, -8050}, {4288.4, -14, -8050}, 5},
    {{4288.4, -14, -8050}, {4288.4, -14, -7338}, 5},
};
// clang-format on

float DistanceToLeg(Vec2 point, Vec2 from, Vec2 to)
{
    // The nearest point is found by projecting onto the leg and clamping the share to its ends.
    // From (0, 0) to (10, 0), the point (13, 4) has share 1.3, which becomes 1, so the distance is
    // 5 to the end and not 4 to the endless line.
    const Vec2 leg = to - from;
    // A leg of no length would divide zero by zero. With the lower bound the share is 0 and the
    // result is the distance to the single point, which the citizens' test needs for the first
    // point of a route.
    const float share = Dot(point - from, leg) / std::max(leg.LengthSquared(), 1e-6f);
    return Distance(point, from + leg * std::clamp(share, 0.0f, 1.0f));
}

/// Between two legs on the map; zero when they cross.
float Gap(Vec2 a, Vec2 b, Vec2 c, Vec2 d)
{
    // True when two points lie strictly on opposite sides of the line through a leg: their
    // products with its perpendicular then differ in sign. A point on the line gives zero and does
    // not count as parted.
    const auto parts = [](Vec2 from, Vec2 to, Vec2 first, Vec2 second) {
        const Vec2 across{to.y - from.y, from.x - to.x};
        return Dot(first - from, across) * Dot(second - from, across) < 0;
    };
    // Both pairs must part each other, since one leg may cross the other's endless line and still
    // miss the leg itself.
    if (parts(a, b, c, d) && parts(c, d, a, b))
        return 0;
    // Legs that do not cross are nearest at one of their four ends, so these four distances are
    // enough. Legs that only touch or overlap also come here and get zero, as an end of one lies
    // on the other.
    return std::min({DistanceToLeg(a, c, d), DistanceToLeg(b, c, d), DistanceToLeg(c, a, b),
                     DistanceToLeg(d, a, b)});
}

using CityGround = CityTest;

// Stands in for a parked car with nothing but its box, taken from the prototype of the marker's
// own template or of the sedan when it has none. The box takes the marker's pose, so it blocks a
// walker where the vehicle would.
void AddParked(const VehicleSpawnPoint& marker)
{
    const auto recipe = marker.templateOverride
                            ? marker.templateOverride
                            : Resources::Require<ObjectTemplate>(VehicleTemplates::Sedan);
    const BoxCollider& hull = recipe->Prototype().Require<BoxCollider>();
    SceneObject& car = SceneObject::Create(marker.stableId);
    car.SetLayer(Layers::Vehicle);
    car.SetPose(marker.Position(), marker.Object().Rotation());
    BoxCollider& box = car.Add<BoxCollider>();
    box.SetCenter(hull.Center());
    box.SetSize(hull.Size());
}

// Takes the table of stands and the chunks with a place; the remaining chunks are left to
// CityTiles, which skips exactly those checked here.
TEST_F(CityGround, StandsHaveGroundAndRoom)
{
    for (const Vec3 point : Stands)
        ExpectStand(point);
    for (const CityChunk& chunk : CityChunks()) {
        // Every chunk is held to this one, tiles included. The margin of 1 lets a safe point lie
        // on the border of its area or just past it.
        EXPECT_TRUE(chunk.area.Grown(1).Contains(chunk.safePoint.XZ())) << chunk.id;
        if (chunk.place)
            ExpectStand(chunk.safePoint, chunk.id);
    }
}

/// The tiles are dealt out to several tests, which can run side by side.
constexpr int TileShares = 6;

// The parameter is the share a test instance takes: share 2 checks the chunks at 2, 8, 14 and so
// on. Together the shares from 0 to 5 meet each chunk once.
class CityTiles : public CityTest, public testing::WithParamInterface<int> {};

TEST_P(CityTiles, SafePointsAreStands)
{
    const std::vector<CityChunk>& chunks = CityChunks();
    for (size_t index = GetParam(); index < chunks.size(); index += TileShares) {
        const CityChunk& chunk = chunks[index];
        if (chunk.place)
            continue;
        ExpectStand(chunk.safePoint, chunk.id);
        // Takes the tile's first root down again before the next one is checked, so the tiles of a
        // share do not pile up in the world. It relies on the check above having left a scene
        // under the chunk's id.
        Scenes::Find(chunk.id)->Roots().front()->DestroyNow();
    }
}

// Range leaves out its upper end, so this gives 0 to TileShares - 1. Both the stride and the range
// come from the same constant; if they differed, tiles would be skipped or checked twice.
INSTANTIATE_TEST_SUITE_P(Share, CityTiles, testing::Range(0, TileShares));

TEST_F(CityGround, WalksCanBeWalked)
{
    for (const auto& [from, to, path] : Walks) {
        // The path's first point only gets its height here; the rest is left to the walk, which
        // returns where the body really ended.
        const Vec3 end = ExpectWalk(Vec3::FromXZ(path.front(), from), path);
        EXPECT_NEAR(end.y, to, 0.3) << Shown(end);
    }
}

/// Newcomers look at the arrow now and then, and do not aim well.
TEST_F(CityGround, TheFirstJobsArrowLeadsSteadilyFromAnywhereInTheQuarter)
{
    // At 15 frames a second, Look is about half a second, Glance about 0.7 and Moment 3 seconds. A
    // walker covers nearly 3 units between two glances, so it goes on in an outdated direction for
    // that long.
    constexpr float Frame = 1 / 15.0f;
    constexpr int Look = 8; // In frames, as the next two.
    constexpr int Glance = 11;
    constexpr int Moment = 45;
    constexpr float Misjudged = 10;
    constexpr float Abrupt = 25;
    constexpr float Speed = 4;
    // Loads the quarter in steps of 60, from -60 to -420, before the spawn points are searched
    // for. All of them get a car at once, which is the tightest the streets can be.
    for (float z = -60; z > -430; z -= 60)
        LoadAt({0, 0, z});
    for (const Ref<VehicleSpawnPoint>& marker : Objects::FindAll<VehicleSpawnPoint>())
        AddParked(*marker);
    // Who walks about in the game stands still here.
    Physics::SetLayersCollide(Layers::Player, Layers::CitizenBody, false);
    SceneObject& body = SceneObject::Create("Walker");
    body.SetLayer(Layers::Player);
    Walker& walker = body.Add<Walker>();
    walker.SetCenter({0, 0.9, 0});

    int walks = 0;
    int waverings = 0;
    // Walks one way from start to goal and adds to the waverings of all walks. The body is shared
    // and teleported, while the guide is new each time, so no walk inherits the last one's arrow.
    const auto follow = [&](Vec3 start, Vec3 goal) {
        // Frames enough for three times the straight distance and 60 units more. For a goal 100
        // away that is 360 units, 90 seconds at speed 4, or about 1350 frames.
        const int patience = int((3 * Distance(start, goal) + 60) / Speed / Frame);
        walker.Teleport(start);
        WalkGuide guide;
        Vec3 way;
        Vec3 arrow;
        Vec3 arrowBefore;
        // Far enough back that the first sharp turn cannot count as a wavering: at any frame after
        // 0 the difference is already more than Moment. This also keeps arrowBefore from being
        // read before it is set.
        int turned = -Moment;
        for (int frame = 0; frame < patience; ++frame) {
            const Vec3 at = body.Position();
            if (FlatDistance(at, goal) < 2.5f)
                return;
            // Frame 0 is a multiple of Look, so the guide has looked once before its direction is
            // first asked for. Later it looks on the beat, or sooner when it says it is due.
            if (frame % Look == 0 || guide.IsDue(at, goal))
                guide.Look(at, goal);
            const Vec3 ahead = (guide.Ahead() - at).Flat();
            // Compared with the frame before, so a slow bend never counts, only a jump. Frame 0
            // has no earlier arrow to compare with.
            if (frame > 0 && Angle(ahead, arrow) > Abrupt) {
                // A wavering is a jump back to the direction held before the previous jump, within
                // Moment. If the arrow goes from 0 to 40 at frame 100 and back to 5 at frame 130,
                // it counts: 30 frames have passed and 5 is near 0. A street corner, where the
                // arrow turns on to a new direction, does not.
                waverings += frame - turned < Moment && Angle(ahead, arrowBefore) < Abrupt;
                arrowBefore = arrow;
                turned = frame;
            }
            arrow = ahead;
            // The arrow is read every frame to judge it, but followed only at a glance. The error
            // is the same in every run: the sine gives 0 at frame 0, about -10 at frame 11, nearly
            // 0 at frame 22 and about 10 at frame 33.
            if (frame % Glance == 0)
                way = Quat::FromYaw(Misjudged * std::sin(frame)) * arrow.Normalized();
            // The downward part keeps the walker on the ground over kerbs and slopes, as nothing
            // else pulls it down here.
            walker.Move((way * Speed + Vec3::Down * 2) * Frame);
        }
        // Reached only when the patience has run out, since arriving returns from the loop.
        ADD_FAILURE() << "from " << Shown(start) << " as far as " << Shown(body.Position());
    };
    // A grid of 8 by 14 makes 112 candidates, of which those inside buildings or without a stand
    // drop out.
    for (float x = -95; x < 60; x += 20) {
        for (float z = -430; z <= -40; z += 30) {
            const std::optional<Vec3> start = WorldChunkStreamer::TryStand({x, 0, z});
            // Leaves out stands raised above the street. The counter moves only for walks that are
            // made, so odd ones go to the warehouse and even ones to the shop, whatever was
            // skipped between them.
            if (start && start->y < 0.2f)
                follow(*start, ++walks % 2 ? BusinessEconomy::Warehouse : BusinessEconomy::Shop);
        }
    }
    // Without this, a quarter in which hardly any start was found would pass with nothing tested.
    EXPECT_GT(walks, 80);
    // Whole division: 95 walks give a limit of 9, so at most 8 waverings pass.
    EXPECT_LT(waverings, walks / 10);
}

/// Citizens are solid, and a dragged player does not step round them.
TEST_F(CityGround, CitizensKeepOffTheWalks)
{
    // Brings in the citizens to be searched for; with none loaded the loops below would check
    // nothing.
    LoadNamedChunks();
    for (const Ref<AmbientCitizen>& citizen : Objects::FindAll<AmbientCitizen>()) {
        const std::vector<Vec3>& route = citizen->route;
        for (size_t point = 0; point < route.size(); ++point) {
            const Vec3 here = route[point];
            // The first point is paired with itself, so a citizen with a single point, who stands
            // still, is still measured as a leg of no length.
            const Vec3 before = route[point == 0 ? 0 : point - 1];
            for (const auto& [from, to, path] : Walks) {
                // Leaves out walks on another level, which may cross on the map without meeting.
                // For a walk from 0 to -14 the band reaches from -16 to 2.
                if (here.y < std::min(from, to) - 2 || here.y > std::max(from, to) + 2)
                    continue;
                // The gap lies between the middle lines of citizen and walk, so it has to hold
                // half the width of both bodies. Crossing legs give zero and fail.
                for (size_t leg = 1; leg < path.size(); ++leg)
                    EXPECT_GT(Gap(before.XZ(), here.XZ(), path[leg - 1], path[leg]), 0.95f)
                        << citizen->Name() << " between " << Shown(before) << " and "
                        << Shown(here);
            }
        }
    }
}

TEST_F(CityGround, SightAirAndWaterAreOpen)
{
    for (const auto& [from, to] : ClearLines)
        ExpectClearLine(from, to);
    for (const Vec3 eye : Viewpoints) {
        // Loaded first, as a sphere in an empty world touches nothing and the check would pass for
        // the wrong reason.
        LoadAt(eye);
        EXPECT_FALSE(Physics::AnyInSphere(eye, 0.5f, Environment)) << Shown(eye);
    }
    // An empty name means that the ray met nothing. It starts at 1.6 above the foot point, so the
    // ground and anything lower than that do not count as a roof.
    for (const Vec3 point : UnderOpenSky)
        EXPECT_EQ(FirstHit(point + Vec3::Up * 1.6f, Vec3::Up, 180), "") << Shown(point);
    for (const Vec2 place : OpenWater) {
        // The table holds only map points; the depth is asked 2 below the level of the banks at
        // -14.
        const Vec3 point = Vec3::FromXZ(place, -16);
        LoadAt(point);
        EXPECT_TRUE(WaterSurface::Deep(point)) << Shown(point);
    }
}

/// Goes straight there, as the player's motor swims and walks.
bool Reaches(SceneObject& body, Vec2 goal)
{
    constexpr float Frame = 1 / 60.0f;
    constexpr float Patience = 15;
    constexpr float WalkSpeed = 4;
    Walker& walker = body.Require<Walker>();
    PlayerSwimming& swimming = body.Require<PlayerSwimming>();
    for (float time = 0; time < Patience; time += Frame) {
        const Vec2 left = goal - body.Position().XZ();
        // Besides ending the trip, this keeps the vector below from being normalized at zero
        // length.
        if (left.Length() < 0.3f)
            return true;
        const Vec3 way = Vec3::FromXZ(left.Normalized());
        // Asked anew in each frame, because the body passes from water to land on the way and then
        // has to change from swimming to walking.
        swimming.Refresh();
        const Vec3 walk = way * WalkSpeed + Vec3::Down * 2;
        walker.Move((swimming.Swimming() ? swimming.Velocity(way) : walk) * Frame);
    }
    return false;
}

TEST_F(CityGround, ASwimmerInTheCanalIsNeverFarFromAWayOut)
{
    constexpr Vec2 South{90, -750};
    constexpr Vec2 North{730, -1390};
    const Vec2 along = (North - South).Normalized();
    // At right angles to the canal's run. The canal goes along (0.707, -0.707), which makes this
    // (-0.707, -0.707).
    const Vec2 side{along.y, -along.x};

    /// From the water to the land.
    std::vector<std::pair<Vec2, Vec2>> ways{{South + along * 18, South - along * 5},
                                            {North - along * 18, North + along * 5}};
    LoadAt(Vec3::FromXZ(South, -14));
    for (const Ref<Collider>& step : Objects::FindAll<Collider>()) {
        const Vec2 ahead = step->Object().Forward().XZ();
        const Vec2 top = step->Position().XZ();
        // Picks the flights whose top is level with the bank at -14. Their forward side must face
        // the land, since the way starts 5 behind the middle and ends 3 ahead of it.
        if (step->Name() == "Steps" && std::abs(step->WorldBounds().max.y + 14) < 0.01f)
            ways.emplace_back(top - ahead * 5, top + ahead * 3);
    }
    for (const auto& [water, land] : ways) {
        LoadAt(Vec3::FromXZ(land, -14));
        SceneObject& body = SceneObject::Create("Swimmer");
        body.SetLayer(Layers::Player);
        // Low enough to begin in deep water, which is checked before the swim; otherwise a body
        // that simply walked out would prove nothing.
        body.SetPosition(Vec3::FromXZ(water, -16.9f));
        body.Add<Walker>().SetCenter({0, 0.9, 0});
        body.Add<PlayerSwimming>();
        EXPECT_TRUE(WaterSurface::Deep(body.Position())) << Shown(body.Position());
        EXPECT_TRUE(Reaches(body, land)) << "stuck at " << Shown(body.Position());
        // Being near the goal on the map is not enough: a body still in the water below the bank
        // would be there too.
        EXPECT_NEAR(body.Position().y, -14, 0.1);
        // Removed at once so that the next swimmer does not meet it.
        body.DestroyNow();
    }
    // The worst case over the whole canal: for each sample the nearest way out counts, and of
    // these the largest is kept. A point 30 from one exit and 50 from another counts as 30, while
    // one whose nearest exit is 45 away fails the test.
    float farthest = 0;
    for (float done = 0; done < Distance(South, North); done += 5) {
        // Samples lie 5 apart along the canal and 7.5 to either side of its middle line, so an
        // exit on one bank is also measured from the other.
        for (const float across : {-7.5f, 7.5f}) {
            const Vec2 point = South + along * done + side * across;
            const auto distance = [&](const auto& way) { return Distance(way.first, point); };
            farthest = std::max(farthest, std::ranges::min(ways | std::views::transform(distance)));
        }
    }
    EXPECT_LT(farthest, 40);
}

TEST_F(CityGround, MarkedRoutesCanBeWalkedBothWays)
{
    for (const CityChunk& chunk : CityChunks()) {
        if (chunk.id.starts_with("Chunk_Prof") || chunk.id.starts_with("Chunk_Baumana"))
            LoadAt(chunk.safePoint);
    }
    std::vector<std::vector<Vec3>> routes;
    for (const Ref<WalkRoute>& route : Objects::FindAll<WalkRoute>())
        routes.push_back(route->points);
    // Stops the test at a wrong count, since a route that was not found would otherwise go
    // unchecked in silence. The dams join the list after this and are not part of the number.
    ASSERT_EQ(routes.size(), 15u);
    for (const Ref<DamSite>& dam : Objects::FindAll<DamSite>()) {
        routes.push_back(dam->points);
        // Leaves 1 free at each edge: a half width of 4 asks for a corridor of 6.
        ExpectCorridor(dam->points.front(), dam->points.back(), 2 * (dam->halfWidth - 1));
        // The water is probed 35 to the side of the scenic point, at -16. The index is checked by
        // at(), which throws if it lies outside the points.
        const Vec3 beside = dam->points.at(dam->scenicIndex) + dam->Side(dam->scenicIndex) * 35;
        EXPECT_TRUE(WaterSurface::Deep(beside.WithY(-16))) << dam->damId;
    }

    for (const std::vector<Vec3>& points : routes) {
        Path path;
        for (const Vec3 point : points)
            path.push_back(point.XZ());
        ExpectStand(points.front());
        ExpectStand(points[points.size() / 2]);
        ExpectWalk(points.front(), path);
        // Walked again from the far end, as a step that can be dropped down may be too high to
        // climb.
        ExpectWalk(points.back(), {path.rbegin(), path.rend()});
    }
}

TEST_F(CityGround, BusRidersWalkStraightToTheOldStreets)
{
    // Here the start is not the path's first point, so the walk from the stop to that point is
    // tested as well.
    ExpectWalk({583.4, -14, -980.2}, {{581, -971}, {657.6, -860.9}, {656.6, -846.6}});
    ExpectWalk({293.4, -14, -690.2}, {{291, -681}, {333.6, -587.1}, {323.84, -578.99}});
}

TEST_F(CityGround, DrivesAreClear)
{
    for (const auto& [from, to, width] : Drives)
        ExpectCorridor(from, to, width);
}

TEST_F(CityGround, RaysMeetWhatTheyShould)
{
    // The distance limits the ray, so it is part of what is expected: the named collider must be
    // the first thing met within it. An empty name asks for nothing at all up to that distance.
    struct Probe {
        Vec3 from;
        Vec3 direction;
        float distance;
        const char* collider;
    };
    // The four probes of ChashaCoreCollision start 14 from the middle at (192.804, 1641.61), one
    // on each side: 192.804 + 14 is 206.804, and 1641.61 - 14 is 1627.61. If the building moves,
    // all four have to move with it.
    const Probe probes[]{
        {{0, 1, -83}, Vec3::Down, 2, "KremlinCourtyardPaving"},
        {{40, 1, -86}, Vec3::Forward, 4, "KremlinFenceCollision"},
        {{0, 3.4, 32}, Vec3::Up, 45, "MosqueRoofCollision"},
        {{24, 2, 283}, Vec3::Forward, 6, "SuyumbikeClosedGate"},
        {{0, 1, -200}, Vec3::Down, 2, "RoadPaving"},
        {{-7, 1, -200}, Vec3::Down, 2, "RoadPaving"},
        {{40, 1, -121}, Vec3::Down, 2, "GroundCollider"},
        {{-40, 1, -300}, Vec3::Down, 2, "GroundCollider"},
        {{-10, 1.4, -216}, Vec3::Forward, 8, "RangeBackstop"},
        {{-20, 2.4, -216}, Vec3::Forward, 8, "RangeBackstop"},
        {{360, -13, 545}, Vec3::Forward, 3.8f, "RailingCollision"},
        {{640, -15, 580}, Vec3::Down, 2.2f, ""},
        {{192.804, -10, 1606.61}, Vec3::Down, 10, "ChashaAccessibleRamp"},
        {{206.804, -12, 1641.61}, Vec3::Left, 2, "ChashaCoreCollision"},
        {{178.804, -12, 1641.61}, Vec3::Right, 2, "ChashaCoreCollision"},
        {{192.804, -12, 1627.61}, Vec3::Forward, 2, "ChashaCoreCollision"},
        {{192.804, -12, 1655.61}, Vec3::Back, 2, "ChashaCoreCollision"},
        {{2580, 2, -3298}, Vec3::Right, 60, "ZevudMallShellCollision"},
        {{2575, 20, -3298}, Vec3::Down, 60, "ZevudMallEntranceApron"},
        {{2587, 20, -3298}, Vec3::Down, 60, "ZevudMallEntranceApron"},
        {{2600, 20, -3298}, Vec3::Down, 60, "ZevudMallEntranceApron"},
        {{-150, -12.5, 2608.2}, Vec3::Forward, 6, "HallCollision"},
        {{-12890, -13, 0}, Vec3::Left, 10, "CityWallCollision"},
        // A playground's tower is no pit
        {{165.3, -11, -736.4}, Vec3::Down, 2, "Posts"},
        {{-76, 1, -160.5}, Vec3::Left, 5, "VaultCollision"},
        {{9, 1, -206}, Vec3::Forward, 5, "StallCollision"},
        {{-19, 1, -238}, Vec3::Right, 5, "StallCollision"},
        {{-50.2, 0.8, -259}, Vec3::Forward, 3, "CoffeeSideWall"},
        {{433, -13, 299}, Vec3::Back, 3, "PalaceColumns"},
        // Nothing stands behind the Palace's wings
        {{455, -13, 235}, Vec3::Forward, 5.9f, ""},
        {{178, -12, 1616}, Vec3::Forward, 6, "ChashaRibCollision"},
        {{2431, -15, 930}, Vec3::Forward, 4, "PylonCollision"},
    };
    for (const auto& [from, direction, distance, collider] : probes)
        EXPECT_EQ(FirstHit(from, direction, distance), collider) << Shown(from);
}

} // namespace
} // namespace Zolvan
