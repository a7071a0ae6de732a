#include "CityTest.h"

#include "content/city/ParkingSites.h"
#include "content/city/land/Terrain.h"
#include "engine/physics/Walker.h"
#include "game/characters/vehicles/VehicleSpawnPoint.h"
#include "game/conflict/justice/CivicLocations.h"
#include "game/population/places/CityDestination.h"
#include "game/population/places/WalkRoutes.h"
#include "game/world/WaterSurface.h"
#include "game/world/WorldMap.h"
#include "game/world/props/DamSite.h"
#include "game/world/streaming/WorldChunkStreamer.h"

namespace Zolvan {
namespace {

using Path = std::vector<Vec2>;

// clang-format off
/// Where the game and its smoke tests put a player down.
const Vec3 Stands[]{
    // The plaza and the mosque
    {0, 0, -60}, {0, 0.1, -58}, {0, 0.1, -30}, {0, 0.15, -24}, {0, 0.12, -20}, {0, 0.12, -12},
    {38, 0, -88}, {0, 0.2, -84}, {0, 0.12, -100}, {6, 0.1, -18.7}, {8, 0.1, -17}, {0, 1.8, 3},
    {0, 1.8, 6.5}, {2, 1.8, 12}, {0, 1.8, 18.5}, {0, 1.8, 32}, {2, 1.8, 27.3}, {43, 0.1, 79},
    // The south quarter
    {0, 0.2, -120}, {0, 0, -125}, {0, 0.15, -170}, {17, 0.2, -172}, {0, 0, -310}, {-7, 0, -145},
    {-7, 0, -300}, {-7, 0, -333}, {-7, 0, -357}, {-8, 0, -302}, {-8, 0, -309}, {-10, 0, -185},
    {-10, 0, -190}, {-35, 0, -200}, {17.4, 0, -145.5}, {5, 0, -225}, {5, 0, -315}, {9, 0, -167},
    {9.2, 0, -168.6}, {-14, 0, -151.7}, {7, 0, -197}, {7, 0, -200.3}, {9, 0, -199.2},
    {-14, 0, -236.2}, {32, 0, -280}, {30, 0, -268}, {50, 0, -140}, {-62, 0, -172}, {-50.7, 0, -420},
    {-20, 0, -201}, {-20, 0, -206.7}, {-20, 0, -216}, {-10, 0, -204}, {-10, 0, -216},
    {-10, 0, -222}, {-10, 0, -230},
    // Jobs
    {-47.5, 0, -255}, {-46.8, 0, -255}, {-47.5, 0, -365}, {7, 0, -150}, {-7, 0, -225}, {7, 0, -380},
    {-7, 0, -230}, {-7, 0, -235}, {7, 0, -170}, {7, 0, -360}, {-7, 0, -240}, {-7, 0, -390},
    // Beside incidents
    {43, 0, -225}, {-63, 0, -225}, {-25, 0, -335}, {-32, 0, -332}, {-23, 0, -168}, {40, 0, -366},
    {-68, 0, -160}, {-64, 0, -160}, {-59, 0, -160}, {68, 0, -403}, {68, 0, -191}, {-56, 0, -155},
    {68, 0, -325},
    // Doors of venues, banks and the metro
    {70, 0, -330}, {-16, 0, -388}, {-80, 0, -290}, {506, -14, -594}, {656.6, -14, -846.6},
    {1128, -14, -1250}, {-130, -14, 2608}, {3050, -14, 2610}, {2605, -13.9, -3290}, {480, -14, 440},
    {605.5, -14, -671.2}, {1010, -14, -1215}, {330, -14, 440}, {120, -14, 1700}, {-1260, -14, 7590},
    {-1260, -14, 6090}, {-1260, -14, 4590}, {-760, -14, 3090}, {60, -14, 1660}, {1070, -14, -1180},
    {1865, -14, -2160}, {2540, -14, -3330}, {3740, -14, -4410}, {4990, -14, -5410},
    // The lower city
    {360, -14, 440}, {360, -13.8, 535}, {390, -13.9, 534}, {400, -13.88, 532}, {680, -13.9, 534},
    {80.858, 0, -254.66}, {289, -14, -448}, {285, -14, -444}, {935, -13.9, -1115}, {560, -14, -1180},
    // Far places
    {1970, -14, -4040}, {2050, -14, -4042}, {2130, -14, -4040}, {5131.5, -14, 2447},
    {5191.5, -14, 2455}, {5205, -14, 2560}, {5325, -14, 2620}, {5232, -14, 2480},
    {-3671.81, -14, 5607.12}, {-3611.81, -14, 5629.12}, {-3631.81, -14, 5662.12},
    CivicLocations::Cell, CivicLocations::Cell + Vec3{4, 0, 0}, CivicLocations::LegalDesk,
    CivicLocations::Release + Vec3{1.8, 0, 3}, {2225, -14, 3825}, {-2525, -14, 4325},
    {3475, -14, -7300}, {5725, -14, -4175}, {3850, -14, 2200},
};

/// Walked in straight lines from the first point, which is on the ground at that height.
const std::pair<float, Path> Walks[]{
    {0, {{-10, -60}, {-7, -40}, {-7, -97}, {-7, -209}, {-5, -210}, {-5, -214}, {-7, -216},
         {-7, -255}, {-47.5, -255}, {-7, -255}, {-7, -365}, {-47.5, -365}, {-7, -365}, {-7, -420},
         {-50.7, -420}}},
    {0, {{7, -40}, {7, -97}, {-7, -97}, {0, -100}, {0, -139}, {7, -260}, {7, -312}}},
    {0, {{0, -20}, {0, -8}, {0, 26}, {2, 27.3}, {0, 25}, {0, -20}}},
    {0, {{13, -11}, {13, 3}}},
    {0, {{64, -68}, {64, -55}}},
    {0, {{-43, -75}, {-43, -60}}},
    {0, {{43, 79}, {43, 200}, {24, 250}, {24, 280}, {36, 280}, {36, 304}, {12, 304}, {12, 280}}},
    {0, {{8, -52}, {0, -90}, {160, -90}, {275, -90}, {275, 120}, {285, 190}, {310, 250}, {340, 310},
         {396, 314}, {340, 310}, {310, 250}, {285, 190}, {275, 120}, {275, -90}, {0, -90}}},
    {0, {{80.858, -254.66}, {81, -235}, {160, -130}, {160, -90}}},
    {0, {{0, -480}, {0, -745}, {0, -480}}},
    // Patrols
    {0, {{-82, -330}, {-82, -390}}}, {0, {{68, -415}, {68, -470}}}, {0, {{-28, -262}, {-28, -298}}},
    {0, {{44, -150}, {44, -200}}}, {0, {{-98, -150}, {-98, -290}}}, {0, {{52, -200}, {52, -240}}},
    {0, {{-60, -132}, {-20, -132}}},
    {-14, {{396, 314}, {360, 440}, {360, 467}, {540, 467}, {540, 534}, {300, 534}, {300, 467},
           {360, 467}, {360, 548}}},
    {-14, {{640, 536}, {640, 568}, {640, 537}, {680, 534}, {700, 534}, {750, 570.54}}},
    {-14, {{1035, -1195}, {1035, -1238}, {998, -1270}, {945, -1338}, {869, -1430}, {820, -1518},
           {827, -1565}}},
    {-14, {{192.804, 1595}, {192.804, 1622}}},
    {-14, {{2476, 290}, {2476, 1690}}},
    {-14, {{-3613.81, 5560}, {-3613.81, 5600}, {-3671.81, 5607.12}, {-3611.81, 5629.12},
           {-3631.81, 5662.12}}},
};

/// Level runs that are kept free to this width.
struct Drive {
    Vec3 from;
    Vec3 to;
    float width;
};

const Drive Drives[]{
    {{-1.625, 0, -126}, {-1.625, 0, -470}, 3}, {{2.6, 0, -140}, {2.6, 0, -470}, 2},
    {{6, 0, -140}, {6, 0, -320}, 3},           {{20.5, 0, -151}, {14, 0, -175}, 5},
    {{14, 0, -178}, {3, 0, -190}, 5},          {{3, 0, -190}, {3, 0, -225}, 5},
    {{14.5, 0, -130}, {14.5, 0, -200}, 3},     {{60, 0, -186}, {60, 0, -464}, 3},
    {{-90, 0, -294}, {-90, 0, -142}, 3},       {{-90, 0, -142}, {-54, 0, -142}, 3},
    {{2467, 1, 930}, {2467, 1, 1030}, 3},
    // The bus loop, with the kerb where its passengers wait
    {{35, -14, -745}, {750, -14, -1460}, 5},   {{750, -14, -1460}, {905, -14, -1305}, 5},
    {{905, -14, -1305}, {190, -14, -590}, 5},  {{190, -14, -590}, {35, -14, -745}, 5},
    // The army's supply run
    {{-3613.81, -14, 5590}, {-3613.81, -14, 4450}, 5}, {{-3613.81, -14, 4450}, {-2900, -14, 4450}, 5},
    {{-2900, -14, 4450}, {-2900, -14, -8050}, 5},      {{-2900, -14, -8050}, {4288.4, -14, -8050}, 5},
    {{4288.4, -14, -8050}, {4288.4, -14, -7338}, 5},
};
// clang-format on

class CityGround : public CityTest {
protected:
    static void ExpectStand(Vec3 point, const std::string& what = "")
    {
        LoadAt(point);
        const std::optional<Vec3> stand = WorldChunkStreamer::TryStand(point);
        ASSERT_TRUE(stand) << "no room at " << Shown(point) << " " << what;
        EXPECT_NEAR(stand->y, point.y, 0.5) << Shown(point) << " " << what;
    }

    static void ExpectWalkable(Vec3 start, const Path& path)
    {
        constexpr float Stride = 0.3f;
        LoadAt(start);
        SceneObject& body = SceneObject::Create("Walker");
        body.SetLayer(Layers::Player);
        body.SetPosition(start + Vec3{0, 0.2, 0});
        Walker& walker = body.Add<Walker>();
        walker.SetCenter({0, 0.9, 0});

        for (const Vec2 goal : path) {
            const auto left = [&] { return goal - body.Position().XZ(); };
            const int strides = static_cast<int>(1.2f * left().Length() / Stride) + 5;
            for (int stride = 0; stride < strides && left().Length() > 0.1f; ++stride) {
                if (stride % 40 == 0)
                    LoadAt(body.Position());
                walker.Move(Vec3::FromXZ(ClampLength(left(), Stride), -0.15f));
            }
            if (left().Length() > 0.3f || body.Position().y < Terrain::Bed) {
                ADD_FAILURE() << "stuck at " << Shown(body.Position()) << " on the way to "
                              << Shown(Vec3::FromXZ(goal));
                break;
            }
        }
        body.DestroyNow();
    }

    static void ExpectClear(const Drive& drive)
    {
        constexpr float Piece = 10;
        const Vec3 along = (drive.to - drive.from).Normalized();
        const float length = Distance(drive.from, drive.to);
        std::vector<Ref<Collider>> found;
        for (float done = 0; done < length; done += Piece) {
            const float half = std::min(Piece, length - done) / 2;
            const Vec3 middle = drive.from + along * (done + half);
            const Vec3 above = middle + Vec3{0, 0.2, 0};
            ASSERT_NE(FirstHit(above, Vec3::Down, 0.3f), "") << "no road at " << Shown(middle);
            Physics::OverlapBox(above + Vec3::Up, {drive.width / 2, 1, half},
                                Quat::LookRotation(along), found, Environment);
            ASSERT_TRUE(found.empty()) << found[0]->Object().Name() << " near " << Shown(middle);
        }
    }
};

TEST_F(CityGround, StandsHaveGroundAndRoom)
{
    for (const Vec3 point : Stands)
        ExpectStand(point);
    for (const Ref<CityDestination>& destination : Objects::FindAll<CityDestination>())
        ExpectStand(destination->Position(), destination->title);
    for (const ParkingSite& site : ParkingSites()) {
        for (const float x : {-6.0f, -2.0f, 4.0f, 5.0f})
            ExpectStand(site.spot({x, 0, 0}), site.id);
    }

    const auto& spawns = Objects::FindAll<WorldMap>().at(0)->spawnPoints;
    ASSERT_EQ(spawns.size(), 8u);
    for (const Ref<SceneObject>& spawn : spawns) {
        for (const Vec3 offset :
             {Vec3{}, Vec3{2, 0, 2}, Vec3{-10, 0, 0}, Vec3{10, 0, 0}, Vec3{0, 0, 15}})
            ExpectStand(spawn->Position() + offset, spawn->Name());
    }
}

TEST_F(CityGround, SafePointsOfNamedChunksAndTheirTilesAreStands)
{
    for (const CityChunk& chunk : CityChunks()) {
        const Outline around = Convex::Disc(chunk.safePoint.XZ(), 10);
        EXPECT_TRUE(chunk.area.Grown(1).Contains(chunk.safePoint.XZ())) << chunk.id;
        if (chunk.place)
            ExpectStand(chunk.safePoint, chunk.id);
        else
            EXPECT_TRUE(Terrain::OnPlain(around)) << chunk.id;
    }
    // Only a tile that shares ground with a named place can differ from the rest.
    for (const CityChunk& chunk : CityChunks()) {
        if (Scenes::Find(chunk.id))
            ExpectStand(chunk.safePoint, chunk.id);
    }
}

TEST_F(CityGround, WalksCanBeWalked)
{
    for (const auto& [height, path] : Walks)
        ExpectWalkable(Vec3::FromXZ(path.front(), height), path);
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
    ASSERT_EQ(routes.size(), 13u);
    for (const Ref<DamSite>& dam : Objects::FindAll<DamSite>())
        routes.push_back(dam->points);

    for (const std::vector<Vec3>& points : routes) {
        Path path;
        for (const Vec3 point : points)
            path.push_back(point.XZ());
        ExpectStand(points.front());
        ExpectStand(points[points.size() / 2]);
        ExpectWalkable(points.front(), path);
        ExpectWalkable(points.back(), {path.rbegin(), path.rend()});
    }
}

TEST_F(CityGround, DrivesAreClear)
{
    for (const Drive& drive : Drives)
        ExpectClear(drive);

    for (const Ref<VehicleSpawnPoint>& marker : Objects::FindAll<VehicleSpawnPoint>()) {
        SCOPED_TRACE(marker->stableId);
        const Pose pose = marker->Object().WorldPose();
        LoadAt(pose.position);
        if (marker->stableId.starts_with("jetski")) {
            EXPECT_TRUE(WaterSurface::Deep(pose.position));
            continue;
        }
        ExpectClear({pose.ToWorld({0, 0, -2}), pose.ToWorld({0, 0, 16}), 2.8f});
        ExpectStand(pose.ToWorld({-1.9, 0, 0}));
    }
}

TEST_F(CityGround, RaysMeetWhatTheyShould)
{
    struct Probe {
        Vec3 from;
        Vec3 direction;
        float distance;
        const char* collider;
    };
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
        {{360, -13, 545}, Vec3::Forward, 3.8f, "RailingCollision"},
        {{640, -15, 580}, Vec3::Down, 2.2f, ""},
        {{192.804, -10, 1606.61}, Vec3::Down, 10, "ChashaAccessibleRamp"},
        {{206.804, -12, 1641.61}, Vec3::Left, 2, "ChashaCoreCollision"},
        {{2580, 2, -3298}, Vec3::Right, 60, "ZevudMallShellCollision"},
        {{2600, 20, -3298}, Vec3::Down, 60, "ZevudMallEntranceApron"},
        {{-150, -12.5, 2610}, Vec3::Forward, 6, "HallCollision"},
        {{660, -12.6, -433.2}, Vec3::Forward, 5, "UniversityCollision"},
        {{-12890, -13, 0}, Vec3::Left, 10, "CityWallCollision"},
    };
    for (const auto& [from, direction, distance, collider] : probes)
        EXPECT_EQ(FirstHit(from, direction, distance), collider) << Shown(from);
}

} // namespace
} // namespace Zolvan
