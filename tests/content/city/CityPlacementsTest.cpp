/*
 * Checks that the things placed about the city can be reached and used: spawn points, jobs,
 * vehicles, incidents, venues, entrances, the fence and the courts. Each test takes positions from
 * the live objects or catalogues and adds offsets for where people stand, walk or drive, so moving
 * a thing moves its checks with it. The shared helpers do the measuring and load the chunks round
 * the points they are given. Code that queries physics or meshes directly depends on such a load
 * having been made before it.
 */
#include "CityTest.h"

#include "content/city/ParkingSites.h"
#include "content/city/site/Site.h"
#include "content/economy/Catalogs.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "game/characters/vehicles/VehicleSpawnPoint.h"
#include "game/conflict/incidents/CityDispatch.h"
#include "game/conflict/incidents/CityIncident.h"
#include "game/economy/housing/NetworkHousing.h"
#include "game/economy/lifestyle/CityVenueCatalog.h"
#include "game/economy/lifestyle/MallInteriorSite.h"
#include "game/economy/living/CityLivingCatalog.h"
#include "game/economy/sport/NetworkSportCourt.h"
#include "game/economy/work/CityContracts.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/places/CityDestination.h"
#include "game/population/transit/MetroLine.h"
#include "game/session/progression/PlayerGarage.h"
#include "game/world/WaterSurface.h"
#include "game/world/WorldMap.h"
#include "game/world/graphics/CityDecoration.h"
#include "game/world/props/TandemSite.h"
#include "game/world/props/UniversitySite.h"

namespace Zolvan {
namespace {

/// The room round each placed thing, found from the thing itself wherever it has been put.
using CityPlacements = CityTest;

TEST_F(CityPlacements, SpawnsJobsAndDestinationsHaveRoom)
{
    const auto& spawns = Objects::FindOnly<WorldMap>().spawnPoints;
    // A wrong count ends the test here, while the counts of banks and care places further down
    // only record a failure and let the checks go on.
    ASSERT_EQ(spawns.size(), 8u);
    for (const Ref<SceneObject>& spawn : spawns) {
        const Vec3 point = spawn->Position();
        ExpectStands(point, {{}, {2, 0, 2}, {-10, 0, 0}, {10, 0, 0}, {0, 0, 15}}, spawn->Name());
        // Path points are horizontal, x then z, so each spawn must lead on foot to the same spot
        // at x 0, z -90.
        ExpectWalk(point, {{0, -90}});
    }
    for (int id = 0; id < CityContracts::Count; ++id) {
        const CityContract& contract = CityContracts::Get(id);
        ExpectStand(contract.pickup, contract.title);
        ExpectStand(contract.destination, contract.title);
    }

    const CityLivingCatalog& living = *CityLivingPlaces();
    EXPECT_EQ(living.banks.size(), 5u);
    EXPECT_EQ(living.care.size(), 3u);
    ExpectStand(living.zooEntrance);
    for (const auto& places : {living.banks, living.care}) {
        for (const LivingPlace& place : places)
            ExpectStand(place.point, place.title);
    }

    for (const Ref<CityDestination>& destination : Objects::FindAll<CityDestination>())
        ExpectStand(destination->Position(), destination->title);
    for (const Ref<UniversitySite>& site : Objects::FindAll<UniversitySite>()) {
        ExpectWalk(site->Approach(), {(site->Approach() - site->forward * 1.1f).XZ()});
        // The ray starts 1.2 in front of the facade at 1.4 above its foot and runs back towards
        // it, so anything standing before the door would be hit first and named in the failure.
        const Vec3 atTheDoor = site->facade + site->forward * 1.2f + Vec3::Up * 1.4f;
        EXPECT_EQ(FirstHit(atTheDoor, -site->forward, 5), "UniversityCollision") << site->campusId;
    }
    const TandemSite& tandem = Objects::FindOnly<TandemSite>();
    ExpectWalk(tandem.Approach(), {(tandem.Approach() - tandem.forward * 3.2f).XZ()});
}

TEST_F(CityPlacements, VehiclesCanBeBoardedAndDrivenOff)
{
    for (const Ref<VehicleSpawnPoint>& marker : Objects::FindAll<VehicleSpawnPoint>()) {
        SCOPED_TRACE(marker->stableId);
        const Pose pose = marker->Object().WorldPose();
        LoadAt(pose.position);
        // A jet ski lies on water, so the checks of ground and standing room below cannot apply.
        // Instead the water must be deep at the craft, close beside it and 50 ahead.
        if (marker->stableId.starts_with("jetski")) {
            for (const Vec3 local : {Vec3{}, Vec3{-1.45, -1, -0.2}, Vec3{0, 0, 50}})
                EXPECT_TRUE(WaterSurface::Deep(pose.ToWorld(local)));
            continue;
        }
        // The strip begins 2.25 behind the marker and ends 18 ahead of it, in the marker's own
        // frame, so it turns with the parked vehicle.
        ExpectCorridor(pose.ToWorld({0, 0, -2.25}), pose.ToWorld({0, 0, 18}), 2.8f);
        for (const float x : {-2.0f, -1.8f, -1.25f, 1.9f})
            ExpectStand(pose.ToWorld({x, 0, 0.1}));
    }
    // A garage delivers into a bay of the pad.
    for (const ParkingSite& site : ParkingSites()) {
        SCOPED_TRACE(site.id);
        EXPECT_TRUE(PlayerGarage::Serves(site.id));
        // A width of 16 covers the pad's bays side by side, 8 to either side of the line at x
        // -0.5, with the way out in front of them.
        ExpectCorridor(site.spot({-0.5, 0, -3}), site.spot({-0.5, 0, 18}), 16);
    }
}

TEST_F(CityPlacements, IncidentsCanBeReachedByPlayersAndCrews)
{
    for (const Ref<CityIncident>& incident : Objects::FindAll<CityIncident>()) {
        const std::string& name = incident->Name();
        SCOPED_TRACE(name);
        const Vec3 point = incident->Position();
        // Bank incidents are measured in the hall's own frame because the hall may be turned. The
        // other kinds use offsets along the world's axes, hence the early continue.
        if (incident->kind == IncidentKind::Bank) {
            const Pose hall = incident->Object().WorldPose();
            for (const Vec3 local :
                 {Vec3{0, 0, 2}, Vec3{0, 0, 6}, Vec3{0, 0, 11}, Vec3{0.7, 0, 1.7}})
                ExpectStand(hall.ToWorld(local));
            ExpectCorridor(hall.ToWorld({0, 0, -0.29}), hall.ToWorld({0, 0, 10.3}), 0.6f);
            continue;
        }
        // A fire is approached from further off than the rest, so its four lines of sight, one
        // from each side, are 4 long instead of 2.8.
        const float reach = incident->kind == IncidentKind::Fire ? 4 : 2.8f;
        for (const Vec3 way : {Vec3::Left, Vec3::Right, Vec3::Forward, Vec3::Back})
            ExpectClearLine(point + way * reach, point);

        // Being event controlled comes before the kind: such an incident gets only these three
        // places checked, whatever its kind, and no patrol.
        if (incident->eventControlled)
            ExpectStands(point, {{0, 0, -2}, {0, 0, -4}, {0, 0, -5}}, name);
        else if (incident->kind == IncidentKind::Fire)
            ExpectStands(point, {{0.8, 0, 0}, {2.5, 0, 0}, {7, 0, 0}, {0, 0, 3}}, name);
        else if (incident->kind == IncidentKind::Patient)
            ExpectStands(point, {{0, 0, 2}, {2, 0, 2}}, name);
        else {
            ExpectCorridor(point, incident->patrolEnd, 5);
            // Samples the patrol about once per unit with both ends included: a distance of 7.6
            // gives 7 paces and 8 samples, each some 1.09 apart.
            const int paces = int(Distance(point, incident->patrolEnd));
            for (int pace = 0; pace <= paces; ++pace) {
                const Vec3 here = Lerp(point, incident->patrolEnd, float(pace) / paces);
                ExpectStands(here, {{0, 0, 2}, {1.8, 0, 2}}, name);
                if (incident->kind == IncidentKind::Civilian)
                    ExpectStand(here + Vec3{3.3, 0, 0});
            }
        }
    }

    for (const Ref<CityDispatch>& call : Objects::FindAll<CityDispatch>()) {
        for (size_t leg = 1; leg < call->route.size(); ++leg) {
            // The strip runs 4.3 past both ends of a leg, so there is also room for the vehicle's
            // length where it stops or turns.
            const Vec3 beyond = (call->route[leg] - call->route[leg - 1]).Normalized() * 4.3f;
            ExpectCorridor(call->route[leg - 1] - beyond, call->route[leg] + beyond, 1.6f);
        }
        // The crew walks round its incident, not through it.
        const Vec3 site = call->incident->Position();
        const Vec3 door = call->route.back() + Vec3::Right * 2;
        const Vec3 way = (site + Vec3::Right * 1.5f - door).Normalized();
        // As the way has length one, the cross product's length is the distance of the incident
        // from the crew's straight path. With the door 6 straight behind the incident and the goal
        // 1.5 to its right, that is 1.5 * 6 / 6.18, about 1.46, which passes.
        EXPECT_GT(Cross(way, site - door).Length(), 1.1f) << call->Name();
    }
}

TEST_F(CityPlacements, VenuesHaveRoomAtTheDoorAndInside)
{
    EXPECT_EQ(CityVenues()->venues.size(), 10u);
    for (const CityVenue& venue : CityVenues()->venues) {
        const std::string& title = venue.title;
        SCOPED_TRACE(title);
        ExpectStand(venue.entrance);
        ExpectStands(venue.Exit(), {{}, {0, 0, 1.2}}, title);
        // Room at a mall's counter is checked further down, on both sides of it, together with the
        // mall's interior.
        if (!venue.IsMall())
            ExpectStands(venue.Counter(), {{}, {0, 0, -2}}, title);
        if (venue.kind == VenueKind::Gym) {
            ExpectStands(venue.interior,
                         {{5, 0, -3.4}, {3, 0, -3.4}, {-3.4, 0, -3.4}, {-3.4, 0, -5.4}}, title);
            ExpectClearLine(venue.interior + Vec3{-3.4, 0.2, -5.4},
                            venue.interior + Vec3{-3.4, 0.2, 4.7});
        }
    }

    for (const Ref<MallInteriorSite>& site : Objects::FindAll<MallInteriorSite>()) {
        const CityVenue& mall = CityVenues()->venues.at(site->venueIndex);
        SCOPED_TRACE(mall.title);
        ExpectStands(mall.entrance, {{1.2, 0, 0}, {-1.2, 0, 0}}, "outside");
        const Vec3 fountain = mall.interior + Vec3{0, 2, 7};
        // Here a hit is wanted: the line ends inside the fountain, so a miss would mean that
        // people could walk through it.
        EXPECT_TRUE(Physics::Linecast(fountain + Vec3::Back * 4, fountain, Environment));
        ExpectStands(mall.interior, {{-25, 0.12, -21}, {-25, 0.12, -7}}, "by the shops");
        for (const float side : {-1.0f, 1.0f}) {
            for (const auto& [goal, offset] : {std::pair{mall.Exit(), Vec3{1.2 * side, 0, 1}},
                                               std::pair{mall.Counter(), Vec3{side, 0, 0}}}) {
                ExpectStand(goal + offset);
                ExpectClearLine(goal + offset, goal);
            }
            // There is one way up fewer than there are floors: with three floors the loop checks
            // those from floors 0 and 1.
            for (int floor = 0; floor + 1 < site->floors; ++floor) {
                const Vec3 foot = mall.interior + Vec3{4 * side, 6 * floor + 0.12, -4};
                ExpectStand(foot);
                // Walks 18 towards negative z and expects to arrive one storey of 6 higher. From
                // floor 1 the feet start at 6.12 above the interior and must end near 12.12; a
                // walker that stayed below would fail on the height.
                EXPECT_NEAR(ExpectWalk(foot, {foot.XZ() + Vec2{0, -18}}).y, foot.y + 6, 0.3);
            }
        }
    }
}

/// Where the edges of what is drawn near a point pass the height of a chest, but for people and
/// optional detail.
std::vector<Vec3> DrawnCornersNear(Vec3 point, float radius)
{
    // Cuts each triangle's edges with a level plane 1.2 above the point and keeps the cuts within
    // the radius. An edge shared by two triangles gives its cut twice, which does no harm to a
    // search.
    std::vector<Vec3> corners;
    for (const MeshRenderer& renderer : Objects::Each<MeshRenderer>()) {
        const SceneObject& object = renderer.Object();
        // The null check comes first because the mesh is read below. The bounds test then spares
        // far meshes the walk through their triangles; it judges the mesh as a whole, so each cut
        // is measured again.
        if (!renderer.mesh || object.GetInParents<AmbientCitizen>() ||
            object.GetInParents<CityDecoration>() ||
            renderer.WorldBounds().DistanceSquaredTo(point) > radius * radius)
            continue;
        const MeshData& shape = renderer.mesh->Data();
        for (const std::vector<uint32_t>& triangles : shape.submeshes) {
            for (size_t i = 0; i < triangles.size(); ++i) {
                // The next corner within the same triangle, wrapping at its end: for i = 5 this is
                // 5 - 2 + 0 = 3, so the edges are 3 to 4, 4 to 5 and 5 to 3.
                const size_t next = i - i % 3 + (i + 1) % 3;
                const Vec3 a = object.PointToWorld(shape.positions[triangles[i]]);
                const Vec3 b = object.PointToWorld(shape.positions[triangles[next]]);
                const float chest = point.y + 1.2f;
                // Both ends on one side means no cut. It also keeps level edges away from the
                // division below, where the heights would be equal. With ends at 0 and 3 and the
                // chest at 1.2, the cut lies 0.4 along.
                if ((a.y < chest) == (b.y < chest))
                    continue;
                const Vec3 crossing = Lerp(a, b, (chest - a.y) / (b.y - a.y));
                if (Distance(crossing, point) < radius)
                    corners.push_back(crossing);
            }
        }
    }
    return corners;
}

TEST_F(CityPlacements, EveryEntranceHasASolidDoorAtItsPrompt)
{
    constexpr float Reach = 2.3f;
    // A window sill may stand out by this much: less than a body's radius.
    constexpr float Relief = 0.23f;
    // Pairs each prompt's position with the name of the collider that must be found beside it.
    std::vector<std::pair<Vec3, std::string>> entrances{{NetworkHousing::Entrance, DoorCollider}};
    for (const CityVenue& venue : CityVenues()->venues)
        entrances.emplace_back(venue.entrance, DoorCollider);
    for (const LivingPlace& bank : CityLivingPlaces()->banks)
        entrances.emplace_back(bank.point, "CashMachineCollision");
    for (const MetroStation& station : Objects::FindOnly<MetroLine>().stations) {
        // The street part is switched on before the checks below look for its walls.
        station.street->SetActive(true);
        entrances.emplace_back(station.entrance, "PavilionWalls");
    }

    std::vector<Ref<Collider>> near;
    for (const auto& [point, door] : entrances) {
        SCOPED_TRACE(Shown(point));
        // Has to precede the queries below, since it loads the chunks round the entrance and they
        // load nothing themselves.
        ExpectStand(point);
        Physics::OverlapSphere(point + Vec3::Up, Reach, near, Environment);
        EXPECT_TRUE(std::ranges::any_of(
            near, [&name = door](const Ref<Collider>& solid) { return solid->Name() == name; }));
        const std::vector<Vec3> drawn = DrawnCornersNear(point, 5);
        EXPECT_FALSE(drawn.empty());
        // A drawn corner is hollow if nothing solid lies within the relief of it and nothing solid
        // stands between the prompt and it. The line is level, at the corner's own height, so the
        // ground does not count as cover.
        const auto hollow = std::ranges::find_if(drawn, [from = point](Vec3 corner) {
            return !Physics::AnyInSphere(corner, Relief, Environment) &&
                   !Physics::Linecast(from.WithY(corner.y), corner, Environment);
        });
        // The message is built only on failure, so the iterator is never read when it equals the
        // end.
        EXPECT_TRUE(hollow == drawn.end()) << "nothing solid at " << Shown(*hollow);
    }
}

TEST_F(CityPlacements, TheFenceStopsWhatComesAtIt)
{
    LoadAt({0, 0, -84});
    for (const Ref<Collider>& solid : Objects::FindAll<Collider>()) {
        if (solid->Name() != "KremlinFenceCollision")
            continue;
        const Vec3 ahead = solid->Object().Forward();
        // The ray runs from 2 in front of the panel to 2 behind it, and the first thing met must
        // be the fence itself, not something before it.
        EXPECT_EQ(FirstHit(solid->Position() - ahead * 2, ahead, 4), solid->Name());
    }
}

TEST_F(CityPlacements, CourtsAreLevelAndEmpty)
{
    for (const Ref<NetworkSportCourt>& court : Objects::FindAll<NetworkSportCourt>()) {
        SCOPED_TRACE(court->title);
        const Vec3 middle = court->Position();
        // Pulls the strip in by 0.05 on every side, so what stands right at the edge does not
        // count. Half sizes of 7 and 14 give a strip 13.9 wide and 27.9 long.
        const Vec3 end{0, 0, court->halfSize.y - 0.05f};
        ExpectCorridor(middle - end, middle + end, 2 * court->halfSize.x - 0.1f);
        ExpectStand(court->Entrance());
        // Starts 3 outside the court's side, so the walk also proves that the way onto the court
        // is open.
        ExpectWalk(middle + Vec3{-court->halfSize.x - 3, 0, 0}, {middle.XZ()});
    }
}

} // namespace
} // namespace Zolvan
