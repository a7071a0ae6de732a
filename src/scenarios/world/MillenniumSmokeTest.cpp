/*
 * Plays two roles that meet on the bridge: the server process puts a car on the deck, and the
 * client walks the area, finds that car and drives it. Both build a BridgeRoad from the loaded
 * route, so the chunk with the route must be there first. The client goes over the tile seam, the
 * listed places and the sidewalk before it takes the car, and ends by travelling off until the
 * bridge unloads. The two share no variables; the car reaches the client through the network.
 */
#include "engine/core/Text.h"
#include "engine/render/Camera.h"
#include "game/characters/cameras/ThirdPersonCamera.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/places/WalkRoutes.h"
#include "hud/map/CityMapAtlas.h"
#include "scenarios/world/CityTour.h"

namespace Zolvan {
namespace {

constexpr const char* JournalTitles[] = {"Речной мост", "Спорт-парк", "Верхний парк"};
constexpr const char* Destinations[] = {"place_uram", "place_gorky", "place_millennium"};

/// Over the edge of the centre's ground and on to that of the next tile.
const std::vector<Vec3> Seam = {{680, -13.9, 534}, {700, -13.9, 534}, {750, -13.9, 570.54}};
constexpr Vec3 MidBridge{2460, 1, 930};
/// Metres to the right of the road's middle.
constexpr float CarLane = 7;
// On the same side as CarLane and 9 metres further out, so the walker keeps clear of the parked
// car.
constexpr float Sidewalk = 16;
constexpr size_t SidewalkPoints = 20;

/// The middle line of the road over the bridge.
struct BridgeRoad {
    // Looked up on construction, so a BridgeRoad can be made only while the route is loaded. The
    // points are copied and stay valid afterwards.
    std::vector<Vec3> points = OnlyNamed<KabanWalkRoute>("MillenniumMainRoadRoute")->points;

    /// Of the points that have a next one.
    size_t NearestTo(Vec3 point) const
    {
        const auto distance = [point](Vec3 each) { return DistanceSquared(each, point); };
        return std::ranges::min_element(points.begin(), points.end() - 1, {}, distance) -
               points.begin();
    }

    // Throws for the last point, which has nothing ahead of it.
    Vec3 Ahead(size_t index) const { return (points.at(index + 1) - points[index]).Normalized(); }

    Vec3 Beside(size_t index, float metres) const
    {
        // For a road that runs along +z the cross product is +x, so 16 metres move the point by 16
        // in x. It has no height part, so the offset stays level where the road climbs.
        return points.at(index) + Cross(Vec3::Up, Ahead(index)) * metres;
    }
};

std::vector<Ref<NetworkVehicle>> TestCars()
{
    return Where(Objects::FindAll<NetworkVehicle>(),
                 [](const NetworkVehicle& each) { return Text::Contains(each.Name(), "SUV0"); });
}

/// The bridge and its parks, on foot and in a car that the server has put on the deck.
class MillenniumSmokeTest final : public CityTour {
    // A mode other than "server" plays the client.
    Routine Script() override { return mode == "server" ? Server() : Client(); }

    Routine Server()
    {
        StayUp();
        // Active is tested first, so Stream is not asked before there is a streamer.
        co_await Until([] { return WorldChunkStreamer::Active() && Stream().ServerReady(); },
                       "SERVER_WORLD", 100);
        co_await Until([] { return !TestCars().empty(); }, "SERVER_CAR", 30);

        const BridgeRoad road;
        const size_t anchor = road.NearestTo(MidBridge);
        // The direction is flattened, so the car faces along the road without taking over its
        // slope.
        const Pose middle{road.points[anchor], Quat::LookRotation(road.Ahead(anchor).Flat())};
        const Ref<NetworkVehicle> car = TestCars().front();
        // The offset is in the frame of the road: 7 to the right of the middle and 0.3 above it,
        // so the car does not start inside the deck.
        car->Physics()->PlaceAtRest({middle.ToWorld({CarLane, 0.3, 0}), middle.rotation});
        car->AnnounceTeleport();
        // Measures nothing; it marks in the results that the car has been placed and announced.
        Check(true, "SERVER_BRIDGE_CAR_READY");
    }

    Routine Client()
    {
        travel = {.readyLabel = "WORLD_READY", .seconds = 40, .arrivalLabel = "ARRIVED"};
        walk = Brisk(35);
        walk.longestFrame = 0.05f;
        walk.settleSeconds = 0.3;
        shot = {.phoneFile = "millennium-{}.png", .leadSeconds = 0.5, .settleSeconds = 1};
        ConnectAsClient();
        co_await EnterWorld("AUTHENTICATED_WORLD", 80);
        const std::string listing = co_await ReadJournal();
        for (const char* title : JournalTitles)
            Check(Text::Contains(listing, title), fmt::format("JOURNAL_{}", title));
        Daylight();

        co_await Travel(Seam.front());
        co_await Walk(Seam, walk);
        // The seam points lie at -13.9, so the player may end at most 0.4 lower.
        Check(player->Position().y > -14.3f, "LEGACY_SEAM_ON_FOOT");
        co_await VisitPlaces();
        // Has to follow VisitPlaces, whose last stop is place_millennium: the walk starts at the
        // road point nearest to the player.
        co_await WalkTheBridge();
        co_await DriveTheBridge();
        co_await VisitSportsPark();

        Check(Map().atlas->worldBounds.Contains({2940, 1710}), "MAP_EXTENDED");
        Check(MapMarks("Миллениум"), "MAP_MARKER");
        co_await PhoneMapShot(Destination("place_uram"));

        co_await Travel(Plaza);
        co_await Until([] { return ChunkUnloaded("Chunk_Millennium_Bridge"); },
                       "DISTANT_BRIDGE_UNLOAD", 40);
        Check(!Objects::FindByName("MillenniumMPylon"), "NO_ORPHAN_BRIDGE");
        Climate().ClearPreview();
    }

    Routine VisitPlaces()
    {
        for (const WorldChunkDefinition& chunk : ChunksNamed("Chunk_Millennium_")) {
            co_await Travel(chunk.safePoint);
            Check(ChunkLoaded(chunk.id), "STREAMED_" + chunk.id);
        }
        for (const char* name : Destinations) {
            co_await Travel(Destination(name));
            Check(Distance(player->Position(), Destination(name)) < 2,
                  fmt::format("DESTINATION_{}", name));
        }
        Check(Objects::FindByName("MillenniumMPylon") &&
                  Objects::FindByName("MillenniumGoldenStays"),
              "PYLON_AND_CABLES");
    }

    Routine WalkTheBridge()
    {
        const BridgeRoad road;
        const size_t first = road.NearestTo(player->Position());
        std::vector<Vec3> sidewalk;
        // Beside throws if the route has fewer than 20 usable points from here on.
        for (size_t index = first; index < first + SidewalkPoints; ++index)
            sidewalk.push_back(road.Beside(index, Sidewalk));

        co_await Travel(sidewalk.front() + Vec3::Up * 0.1f);
        co_await Walk(sidewalk, walk);
        Check(player->Position().y > 0, "BRIDGE_SIDEWALK_ON_FOOT");
        co_await PhoneShot("bridge", {2230, 58, 1000}, {2420, 18, 938});
    }

    Routine DriveTheBridge()
    {
        // Expects exactly one such car, where the server simply takes the first.
        const Ref<NetworkVehicle> car = Single(TestCars());
        // The server aims for x 2460, so a car beyond 2000 shows that its new place has reached
        // the client.
        Check(car->Position().x > 2000, "SERVER_FIXTURE_ON_BRIDGE");
        co_await Travel(DriverSide(*car, 1.95f));
        // The player and the camera are lined up with the car before the attempt to get in.
        player->Object().SetRotation(car->Rotation());
        player->cameraController->ResetView();
        co_await EnterVehicle(car, {.promptSeconds = 8, .seatedLabel = "ENTER_SUV"});

        const Vec3 start = car->Position();
        HoldControls({.Throttle = 0.65f});
        co_await Until([&] { return Distance(car->Position(), start) > 35; }, "DRIVE_ON_BRIDGE",
                       22);
        // An upward axis with y above 0.9 means a tilt of less than about 26 degrees, so a car on
        // its side or roof fails.
        Check(car->Position().y > 0 && car->Object().Up().y > 0.9f, "CAR_SUPPORTED_BY_DECK");
        co_await StopVehicle(car, "BRAKE_ON_BRIDGE", 12);
        co_await PhoneShot("driving", player->localCamera->Position(), car->Position() + Vec3::Up);
        co_await ExitVehicle(car, "EXIT_ON_BRIDGE", 10);
    }

    Routine VisitSportsPark()
    {
        co_await Travel(Destination("place_uram"));
        Check(Objects::FindByName("MillenniumUramSports"), "URAM_EQUIPMENT");
        Check(!AllBeginning<AmbientCitizen>("UramVisitor").empty(), "URAM_RESIDENTS");
        co_await PhoneShot("uram", {2380, 18, 603}, {2455, -6, 670});
    }
};

const bool registered = SmokeRegistry::Add<MillenniumSmokeTest>({
    .flag = "-zolvan-millennium-smoke",
    .objectName = "MillenniumSmoke",
    .word = "MILLENNIUM",
    .deadline = 360,
});

} // namespace
} // namespace Zolvan
