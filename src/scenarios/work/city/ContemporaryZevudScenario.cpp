/*
 * Takes the player round five stops and checks at each that the expected objects are loaded, solid
 * and drawn with the right materials. The stops run in a fixed order: the car list made at the
 * start is used again for the ride, and the mall is reached through a marker that is counted first
 * at the mosque. Most collision checks are short rays whose nearest hit must have a given name.
 * The tour ends where it began, with the climate preview cleared, and then leaves.
 */
#include "engine/core/Text.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Wheel.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/conflict/army/ServiceVehicle.h"
#include "game/population/citizens/RobotCitizen.h"
#include "game/population/places/CityDestination.h"
#include "game/shared/Layers.h"
#include "game/world/WorldArtDirection.h"
#include "scenarios/work/KeepLook.h"
#include "scenarios/work/WorkScenarios.h"
#include "scenarios/work/city/CityScenario.h"

namespace Zolvan {
namespace {

constexpr Vec3 BeforeMosque{0, 0.15, -24};
/// At the height of the rays that look for its core.
constexpr Vec3 ChashaCentre{192.804, -12, 1641.61};
constexpr float MallDoorZ = -3298;

// Only the nearest hit counts, so anything standing in front of the named collider gives false,
// and so does a ray that hits nothing.
bool FirstHitIs(std::string_view collider, Vec3 origin, Vec3 direction, float distance)
{
    const auto hit = CastAtWorld(origin, direction, distance);
    return hit && hit->collider->Name() == collider;
}

bool HasThreeLevels(std::string_view group)
{
    // One group of that name with three levels is enough; if none is loaded the answer is false.
    return Some(AllNamed<DetailGroup>(group),
                [](const DetailGroup& found) { return found.LevelCount() == 3; });
}

// Searches afresh at each call, so the same question can be asked before the mall is visited, on
// the way to it and after leaving.
std::vector<Ref<CityDestination>> MallDestinations()
{
    return Where(Objects::FindAll<CityDestination>(),
                 [](const CityDestination& place) { return place.title == "ZevudMall"; });
}

/// A tour of the city of today: the mosque, a street, a car on wheels, Chasha and the mall.
class ContemporaryZevudScenario final : public CityScenario {
    Routine Scenario() override
    {
        co_await Tour();
        co_await Leave(2);
    }

    Routine Tour()
    {
        // Held until the tour returns, so the graphics mode and daylight chosen below last through
        // all the stops and the final clock check.
        const OnExit restore = KeepLook();
        Check(WorldArtDirection::ContemporaryZevud, "CONTEMPORARY_DIRECTION");
        CityGraphics::Select(CityGraphicsMode::Beautiful, false);
        Daylight();
        const auto implants = [](const UiButton& button) { return button.Name() == "Импланты"; };
        Check(!Some(AllBelow<UiButton>(hud), implants), "NO_CYBERWARE_MENU");

        CheckCars();
        co_await VisitMosque();
        co_await VisitStreet();
        co_await SitInCar();
        co_await VisitChasha();
        co_await VisitMall();

        // Back at the first stop, far from the mall, the marker must still be there exactly once:
        // neither lost nor doubled by the visit.
        co_await Travel(BeforeMosque);
        Check(MallDestinations().size() == 1, "MALL_MARKER_SURVIVES_UNLOAD");
        // The preview has to go first, because the clock check fails while one is active. The
        // short wait lets the climate settle on the real hour.
        WorldClimate::Active()->ClearPreview();
        co_await Seconds(0.3);
        CheckRealTime();
    }

    void CheckCars()
    {
        // Motorcycles and boats are left out, since the wheel rule below would not suit them.
        cars = Where(Objects::FindAll<VehiclePhysics>(), [](const VehiclePhysics& each) {
            return !each.twoWheeler && !each.watercraft;
        });
        // At least four cars are needed. An empty list would satisfy the checks of every car that
        // follow, so it has to fail here.
        Check(cars.size() > 3 && !Some(cars, std::mem_fn(&VehiclePhysics::hovercraft)),
              "SERVER_SPAWNS_GROUND_CARS");
        const auto wheeled = [](const VehiclePhysics& car) {
            const size_t wheels = car.wheels.size();
            // Four to eight wheels, with one visual for each: a car with six wheels and four
            // visuals fails.
            return wheels >= 4 && wheels <= 8 && car.visuals.size() == wheels;
        };
        Check(Every(cars, wheeled), "WHEEL_AXLES_RETAINED");
        const auto aero = [](const VehiclePhysics& car) {
            return Text::Contains(car.Require<VehicleSeat>().vehicleName, "Аэро");
        };
        Check(!Some(cars, aero), "NO_AERO_LABELS");
    }

    Routine VisitMosque()
    {
        co_await Travel(BeforeMosque);
        Check(Objects::FindByName("ContemporaryMinaretColliders"), "MINARET_COLLISION_LOADED");
        const auto mosque = Objects::FindFirst<MeshRenderer>([](const MeshRenderer& part) {
            // A renderer may have no mesh, so that is tested before the mesh's name is read.
            return part.mesh && Text::Contains(part.mesh->Name(), "Mosque_LOD0");
        });
        // The height is that of the mesh in its own space, so the scale of the object in the scene
        // does not enter into it.
        Check(mosque && mosque->mesh->LocalBounds().Size().y > 45, "KUL_SHARIF_TALL_SILHOUETTE");
        Check(!Objects::FindByName("Future407_Roofscape"), "NO_FUTURE_CROWN");

        const Ref<BoxCollider> fence = AllNamed<BoxCollider>("KremlinFenceCollision").at(0);
        const Vec3 across = fence->Object().Forward();
        // The ray starts 2 m to one side of the fence's centre and ends 2 m beyond it, along the
        // fence's own forward axis. It must meet this very box first, not merely something.
        const auto hit = CastAtWorld(fence->Position() - across * 2, across, 4);
        Check(hit && hit->collider == fence, "DETAILED_FENCE_BLOCKS_PLAYER_LAYER");
        // A radius of 0.35 around a line from 0.65 to 1.65 covers heights from 0.30 to 2.00, about
        // a standing person. Nothing of the environment layer may reach into it.
        Check(!Physics::AnyInCapsule({0, 0.65, -84}, {0, 1.65, -84}, 0.35f,
                                     Layers::Mask(Layers::Environment)),
              "MAIN_COURTYARD_GATE_OPEN");
        Check(MallDestinations().size() == 1, "MALL_JOURNAL_TARGET_BEFORE_LOADING");
        co_await PresentationShot("zevud-runtime-kul-sharif", {-35, 2.1, -91}, {-8, 14, 32});
    }

    Routine VisitStreet()
    {
        co_await Travel(FacadeStreet);
        const auto facades = Facades();
        Check(!facades.empty(), "CONTEMPORARY_STREET_STREAMED");
        const auto neon = [](const MeshRenderer& facade) {
            return AnyMaterial(facade, [](const Material& material) {
                return material.ShaderName() == "Zolvan/FacadeSignal";
            });
        };
        Check(!Some(facades, neon), "NO_NEON_FACADE_SHADER");
        Check(Some(facades, ShowsMasonry), "MASONRY_SURVIVES_WEATHER_BINDING");
        Check(!Objects::FindFirst<RobotCitizen>(), "NO_ROBOTS_IN_LOADED_DISTRICT");

        // Chosen by distance from where the player has arrived, so the house used for the picture
        // and the collision check is one that is loaded here.
        const Ref<BoxCollider> house = Nearest(Houses(), player->Position());
        co_await PresentationShot("zevud-runtime-street", player->Position() + Vec3{3, 2, 0},
                                  house->Position());
        co_await CheckSolidOnLowSettings(house, "LOW_GRAPHICS_KEEP_COLLISION");
    }

    Routine SitInCar()
    {
        const auto ordinary = [](const VehiclePhysics& car) { return !car.Get<ServiceVehicle>(); };
        // Takes the ordinary car nearest to z = -180: one at -170 is 10 away and wins over one at
        // -200, which is 20 away. Cars with a service vehicle component are passed over.
        const Ref<VehiclePhysics> car =
            std::ranges::min(Where(cars, ordinary), {},
                             [](const auto& each) { return std::abs(each->Position().z + 180); });
        const Ref<VehicleSeat> seat = car->Get<VehicleSeat>();
        co_await Travel(seat->InteractionPosition());
        // The player has just been moved to the seat's interaction point; the pauses before and
        // after entering give the game time to follow before its state is read.
        co_await Seconds(0.5);
        Check(seat->TryInteractOnServer(*player->interactor), "ENTER_WHEELED_CAR");
        co_await Seconds(0.3);
        Check(car->Simulates() && car->Body()->useGravity &&
                  Every(car->wheels, std::mem_fn(&Wheel::Enabled)),
              "GROUND_PHYSICS_ACTIVE");
        co_await PresentationShot("zevud-runtime-car", car->Object().PointToWorld({5, 2.2, 5}),
                                  car->Position() + Vec3::Up);
        // The seat must be left before the next stop, which moves the player on foot.
        Check(seat->TryExitOnServer(player->Owner()), "EXIT_WHEELED_CAR");
    }

    Routine VisitChasha()
    {
        co_await Travel({ChashaCentre.x, -13.8, 1595});
        Check(HasThreeLevels("ChashaArchitecture"), "CHASHA_STREAMS_THREE_LODS");
        // The ray falls from -10 to -20 and must land on the ramp before any other surface.
        Check(FirstHitIs("ChashaAccessibleRamp", {ChashaCentre.x, -10, 1606.61}, Vec3::Down, 10),
              "CHASHA_RAMP_COLLISION_LOADED");
        Check(AllNamed<MeshRenderer>("Landmark_bowlDetail").empty(),
              "NO_DUPLICATE_CHASHA_AFTER_STREAMING");
        Check(Some(AllNamed<MeshRenderer>("ChashaDistantNeighborhoods"),
                   std::mem_fn(&MeshRenderer::Enabled)),
              "CHASHA_SKYLINE_VISIBLE");
        for (int side = 0; side < 12; ++side) {
            // Twelve steps of 30 degrees make a full circle. Each ray starts 14 m from the centre
            // and runs 2 m inwards, so the core's wall must lie between 12 and 14 m out on all
            // sides, with nothing before it.
            const Vec3 outwards = Quat::FromYaw(-30.0f * float(side)) * Vec3::Right;
            Check(FirstHitIs("ChashaCoreCollision", ChashaCentre + outwards * 14, -outwards, 2),
                  fmt::format("CHASHA_WALL_{}", side));
        }
        co_await PresentationShot("zevud-runtime-chasha", {258.804, -8, 1566.61},
                                  ChashaCentre.WithY(1));
    }

    Routine VisitMall()
    {
        // Going by the marker's position also proves that the marker leads to the mall, because
        // the checks below need the mall loaded there.
        co_await Travel(Single(MallDestinations())->Position());
        Check(HasThreeLevels("ZevudMallFacade"), "MALL_SERVER_AND_CLIENT_STREAMED");
        const Ref<MeshCollider> shell = OnlyNamed<MeshCollider>("ZevudMallShellCollision");
        // Three points across the approach, on the line of the doors. The rays fall from 20 to
        // -40, and a roof or other surface above the apron would be hit first and fail.
        for (const int x : {2575, 2587, 2600})
            Check(FirstHitIs("ZevudMallEntranceApron", {x, 20, MallDoorZ}, Vec3::Down, 60),
                  fmt::format("MALL_APPROACH_SURFACE_{}", x));
        Check(!shell->Get<MeshRenderer>(), "MALL_COLLISION_MESH_HAS_NO_RENDERER");
        // At a height of 2 m the ray runs along the line of the doors from x = 2580 to 2640, and
        // the shell must be the first thing in its way.
        Check(FirstHitIs(shell->Name(), {2580, 2, MallDoorZ}, Vec3::Right, 60),
              "MALL_WALL_BLOCKS_PASSAGE");
        const auto fronts = AllBeginning<MeshRenderer>("ZevudMallFacade_LOD");
        Check(!fronts.empty() && Every(fronts, MaterialsSupported), "MALL_MATERIALS_SUPPORTED");
        co_await CheckSolidOnLowSettings(shell, "MALL_LOW_GRAPHICS_KEEP_COLLISION");
        co_await PresentationShot("zevud-runtime-mall", {2520, 15, -3355}, {2650, 4, -3286});
    }

    Routine CheckSolidOnLowSettings(Ref<Collider> wall, std::string label)
    {
        // Low settings may hide detail but must leave the wall solid. One frame passes so that the
        // change takes effect, and the beautiful mode is put back because the callers go on to
        // take pictures or visit further stops.
        CityGraphics::Select(CityGraphicsMode::Performance, false);
        co_await NextFrame();
        Check(wall->ActiveAndEnabled(), label);
        CityGraphics::Select(CityGraphicsMode::Beautiful, false);
    }

    std::vector<Ref<VehiclePhysics>> cars;
};

} // namespace

WorkSmokeTest& WorkScenarios::AddContemporaryZevud(SceneObject& object)
{
    return object.Add<ContemporaryZevudScenario>();
}

} // namespace Zolvan
