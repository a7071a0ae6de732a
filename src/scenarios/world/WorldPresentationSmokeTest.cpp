/*
 * Tours the streamed city and checks that its cars, chunks, fog and parking places look right,
 * either as host or as a phone client that signs in with a fixture. The host first checks the
 * hiding of renderers, the streaming distances and the map, then tracks the nearest parking place
 * and visits the stops of the tour, where that pin must still stand. The phone run makes the same
 * stops but finds each by its spawn marker. Both wait at each stop for the visible chunks before
 * they look at the car.
 */
#include "engine/audio/AudioListener.h"
#include "engine/core/CommandLine.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Atmosphere.h"
#include "engine/render/Camera.h"
#include "engine/render/DetailGroup.h"
#include "engine/render/MeshRenderer.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSpawnPoint.h"
#include "game/session/backend/BackendSettings.h"
#include "game/shared/Layers.h"
#include "game/world/WorldMap.h"
#include "game/world/streaming/ChunkScenePump.h"
#include "hud/journal/QuestJournal.h"
#include "hud/map/CityMapAtlas.h"
#include "scenarios/world/CityTour.h"

#include <set>

namespace Zolvan {
namespace {

// Used twice: registered as a second flag that starts this test, and read in Script to choose the
// phone's course.
constexpr const char* PhoneFlag = "-zolvan-world-presentation-client";
constexpr LayerMask Walls = Layers::Mask(Layers::Environment);

/// The first place comes again at the end, after its chunks have been away.
constexpr const char* Tour[] = {"city-fleet-Tank300", "city-fleet-VolnaTouring", "growth-1",
                                "growth-0", "city-fleet-Tank300"};
/// In a car's frame; the first with a clear view of it is taken.
constexpr Vec3 CarViews[] = {{7, 4, 9}, {-7, 4, 9}, {7, 4, -9}, {-7, 4, -9}, {0, 9, 3}};

SceneObject& ParkingDistrict()
{
    return *Objects::FindOnly<WorldMap>().Object().Find("DistrictParking407");
}

// Only parts whose names start with Body_LOD are judged; wheels and other parts pass unread. A
// body part counts as visible when it is enabled, not forced off and has supported materials.
bool BodyVisible(const NetworkVehicle& car)
{
    return Every(car.Object().GetAllInChildren<MeshRenderer>(), [](const MeshRenderer& part) {
        return !part.Name().starts_with("Body_LOD") ||
               (part.Enabled() && !part.forceOff && MaterialsSupported(part));
    });
}

// One free direction is enough, forward or backward. The box is lifted by 1.1 so that the ground
// under the place does not count as an obstacle.
bool HasClearExit(const SceneObject& site)
{
    const auto blocked = [&site](Vec3 direction) {
        return Physics::BoxCast(site.Position() + Vec3::Up * 1.1f, {0.85, 0.6, 1.9},
                                site.Rotation(), direction, 5, Walls);
    };
    return !blocked(site.Forward()) || !blocked(-site.Forward());
}

/// What a player sees of the streamed city and its parked cars, and the parking places on the map.
class WorldPresentationSmokeTest final : public CityTour {
    Routine Script() override
    {
        shot = {.path = "world-presentation-{}.png",
                .phoneFile = "world-presentation-{}.png",
                .leadSeconds = 0,
                .settleSeconds = 0.4};
        // Returns the chosen routine directly, so Script needs no wait of its own.
        return CommandLine::Has(PhoneFlag) ? Phone() : Host();
    }

    std::string OnVerdict(bool passed) override
    {
        return passed ? fmt::format(" {}", ChecksPassed()) : "";
    }

    Routine Host()
    {
        Press("HostButton");
        co_await EnterWorld("WORLD_READY", 100);
        hud->Close();
        Daylight();

        CheckHiding();
        CheckStreamingRadii();
        const Atmosphere& air = Atmosphere::Current();
        Check(air.fogStart < air.fogEnd && FogEndsInSight(), "FOG_BEFORE_FAR_CLIP");
        // Collected once, after the world is ready; CheckFleet, VisitAsHost and the last loop all
        // use this list.
        vehicles = Objects::FindAll<NetworkVehicle>();
        Check(vehicles.size() == 31, "ALL_31_VEHICLES_SPAWNED");
        CheckParkingSites();
        CheckSearch();

        const Vec2 pin = TrackNearestParking(
            "SELECT_NEAREST_PARKING", "PREVIEW_PRESERVES_TRACKED_TASK", "CONFIRM_TRACKS_PARKING");
        // Selecting another place after tracking must not move the pin, which each visit then
        // compares with the tracked place.
        PreviewAnotherParking();
        Map().Close();
        CheckFleet();
        for (const char* id : Tour)
            co_await VisitAsHost(id, pin);

        // Boats are left out. The others may end up to 3 units below their spawn: one placed at
        // height 0.2 has to stay above -2.8.
        for (const Ref<NetworkVehicle>& vehicle : vehicles)
            if (!vehicle->Physics()->watercraft)
                Check(vehicle->Position().y > vehicle->SpawnPosition().y - 3,
                      "NO_FALL_THROUGH_" + vehicle->SpawnId());
        co_await MapShot("parking-map");
    }

    Routine Phone()
    {
        const Credentials fixture =
            co_await TakeFixture("world-presentation-fixture.json", "ANDROID_FIXTURE", 70);
        // The addresses have to be in place before SignIn, which is to reach the servers named in
        // the fixture.
        Check(network->Require<BackendSettings>().SetDevelopmentEndpoints(fixture.backend,
                                                                          fixture.gameHost),
              "ANDROID_ENDPOINTS");
        SignIn({.login = fixture.login, .password = fixture.password});
        co_await EnterWorld("REMOTE_WORLD_READY", 120);
        Daylight();
        hud->Close();

        for (const char* id : Tour)
            co_await VisitByPhone(id);

        Check(Parking().size() == 12, "ANDROID_PARKING_ATLAS");
        Check(Map().SearchPlaces("ПАРКОВКА").size() == 6, "ANDROID_PARKING_SEARCH");
        hud->Close();
        TrackNearestParking("ANDROID_NEAREST_PARKING", "ANDROID_PREVIEW_PRESERVES_TASK",
                            "ANDROID_TRACK_PARKING");
        co_await MapShot("android-parking-map");
        Check(AudioListener::volume == 0, "ANDROID_MUTED");
    }

    // Hiding must work through forceOff and leave the enabled flag alone, so that showing does not
    // switch on what was off before. The second argument holds the forceOff value each renderer
    // had earlier, the third says whether to show. The result is off when hidden or when it was
    // forced off before: the three calls expect on, off and on for forceOff.
    void CheckHiding()
    {
        SceneObject& object = SceneObject::Create("DisabledRendererProbe");
        Renderer& probe = object.Add<MeshRenderer>();
        probe.SetEnabled(false);
        ChunkScenePump::SetVisibility({probe}, {false}, false);
        Check(probe.forceOff && !probe.Enabled(), "HIDE_PRESERVES_DISABLED");
        ChunkScenePump::SetVisibility({probe}, {false}, true);
        Check(!probe.forceOff && !probe.Enabled(), "SHOW_PRESERVES_DISABLED");
        probe.SetEnabled(true);
        ChunkScenePump::SetVisibility({probe}, {true}, true);
        Check(probe.forceOff && probe.Enabled(), "PRESERVE_EXISTING_FORCE_OFF");
        // Removed at once, so later searches for renderers do not meet the probe.
        object.Destroy();
    }

    void CheckStreamingRadii()
    {
        for (const float farClip : {160, 260}) {
            for (const WorldChunkDefinition& chunk : Stream().manifest->chunks) {
                // The flag tells whether the chunk is already loaded: false gives the distance for
                // loading it, true the one for letting it go.
                const float load = ChunkScenePump::VisualDistance(chunk, false, farClip);
                const float unload = ChunkScenePump::VisualDistance(chunk, true, farClip);
                // With a far clip of 160 a chunk must load from at least 184 away and be kept 40
                // further, to 224 or more. The margin of 24 has it loading before it can come into
                // view, and the gap of 40 stops a player at the border from loading and unloading
                // it in turn.
                CheckQuietly(load >= farClip + 24 && unload >= load + 40,
                             "Unsafe visual radius " + chunk.id);
            }
        }
        // Stands for all chunks and both far clips under one label.
        Check(true, "STREAM_RADIUS_AND_HYSTERESIS_ALL_CHUNKS");
    }

    void CheckParkingSites()
    {
        const std::vector<CityMapPlace> parking = Parking();
        std::set<std::string> ids;
        for (const CityMapPlace& place : parking)
            ids.insert(place.parkingId);
        // A repeated id would shrink the set but not the list, so both sizes are needed.
        Check(parking.size() == 12 && ids.size() == 12, "TWELVE_DISTINCT_PARKING_MARKERS");

        // The sites' object names are the parking ids, which ties the scene to the map. Only the
        // positions on the ground plane are compared, as the map has no height.
        for (const SceneObject* site : ParkingDistrict().Children()) {
            const std::string& id = site->Name();
            const auto marker = std::ranges::find(parking, id, &CityMapPlace::parkingId);
            Check(marker != parking.end() &&
                      SamePlace(marker->position, CityNavigation::XZ(site->Position())),
                  "ATLAS_MATCHES_PARKING_" + id);
            const auto furniture = site->Find("ParkingFurniture");
            Check(furniture && furniture->GetAllInChildren<MeshRenderer>().size() == 3,
                  "SHARED_PARKING_FURNITURE_" + id);
            const auto approach = site->Find("ParkingApproach");
            Check(approach && approach->Require<MeshCollider>().Enabled() &&
                      MaterialsSupported(approach->Require<MeshRenderer>()),
                  "APPROACH_COLLIDER_AND_MATERIALS_" + id);
        }
    }

    void CheckSearch()
    {
        Check(Map().SearchPlaces(" ПАРКОВКА ").size() == 6 &&
                  std::ranges::all_of(Map().SearchPlaces("парковка"), &CityMapPlace::IsParking),
              "PARKING_SEARCH_CASE_AND_WHITESPACE");
        // An empty search and a single letter must both find nothing, even though the letter may
        // occur in many names.
        Check(Map().SearchPlaces({}).empty() && Map().SearchPlaces("я").empty(),
              "EMPTY_SHORT_SEARCH");
    }

    /// Gives the place that is tracked afterwards.
    Vec2 TrackNearestParking(std::string_view selectedLabel, std::string_view previewLabel,
                             std::string_view trackedLabel)
    {
        const auto distance = [this](const CityMapPlace& place) {
            return Distance(place.position, CityNavigation::XZ(player->Position()));
        };
        // The nearest place is worked out here independently of the map, to test its choice. The
        // list must not be empty, and min returns a copy, so the temporary list may vanish
        // afterwards.
        const Vec2 nearest = std::ranges::min(Parking(), {}, distance).position;

        Map().Open();
        // Noted before the selection, because previewing a place must leave the tracked task as it
        // was; only TrackSelection may set the target, and it closes the map too.
        const Ref<SceneObject> task = Own<QuestJournal>().Tracked();
        Map().SelectNearestParking();
        Check(Map().IsOpen() && SamePlace(Map().SelectionPosition(), nearest), selectedLabel);
        Check(Own<QuestJournal>().Tracked() == task && Map().IsOpen(), previewLabel);
        Map().TrackSelection();
        Check(!Map().IsOpen() && SamePlace(Map().TargetPosition(), nearest), trackedLabel);
        return nearest;
    }

    // Leaves the map open with the place selected; callers close it.
    void PreviewAnotherParking()
    {
        const std::vector<CityMapPlace> parking = Parking();
        const auto place = std::ranges::find(parking, "growth-1", &CityMapPlace::parkingId);
        CheckQuietly(place != parking.end(), "no parking place growth-1");
        Map().Open();
        Map().SelectPlace(*place);
    }

    // Fewer than ten vehicles may have their spawn within 200 units of the first spawn point.
    // Those without a DetailGroup are passed over in the second check.
    void CheckFleet()
    {
        const Vec3 start = Objects::FindOnly<WorldMap>().spawnPoints.at(0)->Position();
        const auto nearStart = [start](const NetworkVehicle& vehicle) {
            return Distance(vehicle.SpawnPosition(), start) < 200;
        };
        Check(Where(vehicles, nearStart).size() < 10, "START_PARKING_UNCLUTTERED");
        for (const Ref<NetworkVehicle>& vehicle : vehicles)
            if (const auto details = vehicle->Object().GetInChildren<DetailGroup>())
                Check(details->Levels().back().screenHeight == 0,
                      "FINAL_LOD_RETAINED_" + vehicle->SpawnId());
    }

    Routine VisitAsHost(std::string id, Vec2 pin)
    {
        const Ref<NetworkVehicle> car = Single(
            Where(vehicles, [&id](const NetworkVehicle& each) { return each.SpawnId() == id; }),
            id);
        // Five units to the right of the car, so that the player does not arrive inside it. The id
        // fills the braces in the labels.
        co_await Travel(car->SpawnPosition() + car->Object().Right() * 5,
                        {.requestLabel = "TRAVEL_{}",
                         .readyLabel = "TRAVEL_READY_{}",
                         .seconds = 60,
                         .settleSeconds = 0},
                        id);
        co_await Until(VisibleChunksLoaded, "VISIBLE_CHUNKS_LOADED_" + id, 60);
        // Gives the car time to drop or slide, should the ground under it be missing.
        co_await Seconds(1.2);

        const Vec3 drift = car->Position() - car->SpawnPosition();
        // The height has a tighter limit than the whole drift: a car that sank by 2.5 units has
        // moved less than 3, yet fails.
        Check(car->Object().ActiveInHierarchy() && std::abs(drift.y) < 2 && drift.Length() < 3,
              "CAR_STAYS_ON_PARKING_" + id);
        Check(BodyVisible(*car), "CAR_MATERIALS_VISIBLE_" + id);
        // Stops of the tour that have no site of that name in the district skip this check.
        if (const auto site = ParkingDistrict().Find(id))
            Check(HasClearExit(*site), "PARKING_HAS_CLEAR_EXIT_" + id);
        Check(SamePlace(Map().TargetPosition(), pin), "PARKING_PIN_SURVIVES_TRAVEL_" + id);

        co_await CarShot(car->Object().WorldPose(), id);
        if (id == "growth-0" || id == "city-fleet-VolnaTouring")
            co_await ApproachShot(id, "landscape-" + id);
    }

    // The place comes from the spawn marker, since the car itself is looked up only after arrival.
    // The nearest vehicle is then taken and must stand within 3 units of the marker; its id is not
    // compared.
    Routine VisitByPhone(std::string id)
    {
        const auto marksIt = [&id](const VehicleSpawnPoint& each) { return each.stableId == id; };
        const Pose place =
            Single(Where(Objects::FindAll<VehicleSpawnPoint>(), marksIt), id)->Object().WorldPose();
        co_await Travel(place.ToWorld({5, 0, 0}),
                        {.requestLabel = "REMOTE_TRAVEL_{}",
                         .readyLabel = "REMOTE_READY_{}",
                         .seconds = 70,
                         .settleSeconds = 0},
                        id);
        co_await Until(VisibleChunksLoaded, "REMOTE_VISUAL_CHUNKS_" + id, 80);
        co_await Seconds(1);

        const Ref<NetworkVehicle> car = Nearest(Objects::FindAll<NetworkVehicle>(), place.position);
        Check(Distance(car->Position(), place.position) < 3, "REMOTE_CAR_PRESENT_" + id);
        Check(BodyVisible(*car), "REMOTE_CAR_MATERIALS_" + id);
        Check(FogEndsInSight(), "REMOTE_FOG_" + id);

        co_await CarShot(car->Object().WorldPose(), "android-" + id);
        if (id == "growth-0")
            co_await ApproachShot(id, "android-landscape-" + id);
    }

    Routine CarShot(Pose car, std::string name)
    {
        hud->Close();
        hud->CloseIdentity();
        const Vec3 aim = car.position + Vec3::Up;
        // A view is good when nothing blocks the line from a point 1 above the car to the eye and
        // the eye has 0.3 units of free space around it. Without the second test the camera could
        // sit against a wall.
        const auto view = std::ranges::find_if(CarViews, [&](Vec3 offset) {
            const Vec3 eye = car.ToWorld(offset);
            return !Physics::Linecast(aim, eye, Walls) && !Physics::AnyInSphere(eye, 0.3f, Walls);
        });
        // With no clear view the picture is taken from where the player's camera already is.
        const OnExit framed = Frame(
            view == std::end(CarViews) ? player->localCamera->Position() : car.ToWorld(*view), aim);
        ShotStyle style = shot;
        style.settleSeconds = 0.3;
        co_await Shot(name, style);
    }

    // The camera draws back with the size of the approach. For one of 20 by 10 the extent is half
    // the longer side, 10, and the offset becomes 15, 22 and 18.
    Routine ApproachShot(std::string id, std::string name)
    {
        const Bounds bounds =
            ParkingDistrict().Find(id + "/ParkingApproach")->Require<MeshRenderer>().WorldBounds();
        const float extent = std::max(bounds.Size().x, bounds.Size().z) / 2;
        const Vec3 offset{0.6f * extent + 9, extent + 12, 0.8f * extent + 10};
        co_await FramedShot(name, bounds.Center() + offset, bounds.Center());
    }

    Routine MapShot(std::string name)
    {
        co_await Seconds(0.5);
        hud->Close();
        // Opens the map anew with a known place selected, so the picture does not depend on what
        // was open before.
        PreviewAnotherParking();
        co_await Seconds(0.5);
        co_await Shot(name);
        Map().Close();
    }

    // Chunks not marked Visible are ignored, so distant ones may stay unloaded without holding up
    // the visit.
    static bool VisibleChunksLoaded()
    {
        return std::ranges::all_of(Stream().Pump()->States(), [](const auto& state) {
            return !state.Visible || state.Status == WorldChunkState::Loaded;
        });
    }

    // Fog has to be complete before the far clip, or distant buildings would be cut off in plain
    // sight.
    bool FogEndsInSight() const
    {
        return Atmosphere::Current().fogEnd < player->localCamera->farClip;
    }

    std::vector<CityMapPlace> Parking() const
    {
        std::vector<CityMapPlace> parking;
        std::ranges::copy_if(Map().Places(), std::back_inserter(parking), &CityMapPlace::IsParking);
        return parking;
    }

    // Filled by Host only; the phone run searches for vehicles at each stop.
    std::vector<Ref<NetworkVehicle>> vehicles;
};

// Either flag starts the test, and Script then tells them apart.
const bool registered = SmokeRegistry::Add<WorldPresentationSmokeTest>({
    .flag = "-zolvan-world-presentation-smoke",
    .otherFlags = {PhoneFlag},
    .modeWord = ModeWord::None,
    .objectName = "WorldPresentationSmoke",
    .word = "PRESENTATION",
    .timeoutFormat = "{}",
});

} // namespace
} // namespace Zolvan
