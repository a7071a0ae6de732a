/*
 * Checks the look of the cars together with the driving, lights and dents that depend on it.
 * Script gets the player into the world and closes the opening screens, then either reviews the
 * fleet models one by one or takes a sedan through its checks, with the device survey after that
 * if its flag is set. RunSedan and ReviewModel choose `car`, and the steps they await, such as
 * Approach, Board and Capture, all read it. Light checks note the dark state first and the lit
 * state later, so the order of those readings matters.
 */
#include "scenarios/characters/appearance/VehicleAppearanceSmokeTest.h"

#include "engine/core/CommandLine.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Walker.h"
#include "engine/render/DetailGroup.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/characters/vehicles/VehicleDeformation.h"
#include "game/characters/vehicles/VehicleInputController.h"
#include "game/characters/vehicles/VehicleLighting.h"
#include "game/conflict/army/ServiceVehicle.h"
#include "game/population/places/CityDestination.h"
#include "game/session/backend/BackendSettings.h"
#include "game/world/environment/WorldClimate.h"
#include "scenarios/characters/Fleet.h"

namespace Zolvan {
namespace {

constexpr std::string_view SedanFlag = "-zolvan-car-art-smoke";
constexpr std::string_view SurveyFlag = "-zolvan-car-survey";

// Either flag starts this test. Script then looks for the sedan flag itself, so the fallback flag
// alone leads to RunFleet.
const bool registered =
    SmokeRegistry::Add<VehicleAppearanceSmokeTest>({.flag = std::string(SedanFlag),
                                                    .fallbackFlag = "-zolvan-fleet-smoke",
                                                    .objectName = "CarArtSmoke",
                                                    .word = "CAR_ART",
                                                    .deadline = 240});

// The survey's six samples take 6 x (8 + 60) = 408 seconds before any loading, more than the 240
// registered above.
constexpr double SurveyDeadline = 900;
constexpr double FleetDeadline = 220;
constexpr const char* FleetModels[] = {"Tank300", "RidaDevuzu", "VolnaTouring"};
constexpr std::string_view SedanBody = "Sedan_RefinedBody_LOD0";
constexpr float NightHour = 22;
constexpr int FrontLeft = 0;

// A missing part, renderer or mesh gives false, so an absent model fails a check instead of being
// dereferenced.
bool Shows(const Ref<SceneObject>& part, std::string_view meshName)
{
    const auto renderer = part ? part->Get<MeshRenderer>() : nullptr;
    return renderer && renderer->mesh && renderer->mesh->Name() == meshName;
}

Ref<SceneObject> BodyOf(const Component& car)
{
    return car.Object().Find("Body_LOD0");
}

bool WheelsShow(const NetworkVehicle& car, std::string_view meshName)
{
    return std::ranges::all_of(car.Physics()->visuals, [meshName](const Ref<SceneObject>& wheel) {
        return Shows(wheel->Find("LOD0"), meshName);
    });
}

// Looks at all renderers below the car, wheels and glass included if they have one, not just the
// body.
bool Drawable(const Ref<NetworkVehicle>& car)
{
    return std::ranges::all_of(AllBelow<Renderer>(car),
                               [](const Ref<Renderer>& part) { return MaterialsSupported(*part); });
}

// Whatever follows the prefix in the name is ignored, and the first match wins.
Ref<NetworkVehicle> FirstNamed(std::string_view prefix)
{
    return Objects::FindFirst<NetworkVehicle>(
        [prefix](const NetworkVehicle& each) { return each.Name().starts_with(prefix); });
}

} // namespace

Routine VehicleAppearanceSmokeTest::Script()
{
    if (CommandLine::Has(SurveyFlag))
        SetDeadline(SurveyDeadline);
    shot = {.phoneFile = "car-art-{}.png", .leadSeconds = 0, .settleSeconds = 0.8};
    if (PhoneMode())
        co_await SignInOnPhone();
    else
        Press("ClientButton");
    co_await EnterWorld("AUTHENTICATED_WORLD", 55);
    // On a phone the identity screen is expected to open by itself. Waiting for it first keeps it
    // from appearing after the screens have been closed, over the pictures.
    if (PhoneMode())
        co_await Until([this] { return hud->IdentityOpen(); }, "NEW_ACCOUNT_CREATOR_READY", 12);
    co_await CloseOnboarding();
    hud->Close();
    Check(!hud->IdentityOpen(), "CREATOR_CLOSED_FOR_CAR_REVIEW");

    // The sedan flag decides, so the survey below is reached only by way of RunSedan.
    if (!CommandLine::Has(SedanFlag))
        co_return co_await RunFleet();
    co_await RunSedan();
    if (CommandLine::Has(SurveyFlag))
        co_await Survey();
}

Routine VehicleAppearanceSmokeTest::SignInOnPhone()
{
    BackendSettings& settings = Objects::FindOnly<BackendSettings>();
    // Has to come before the fixture is applied, since that may replace both addresses.
    Check(settings.GameHost() == BackendSettings::DefaultGameHost() &&
              settings.BackendUrl() == BackendSettings::DefaultBackendUrl(),
          "DEFAULT_LAN_ENDPOINTS");
    const Credentials fixture = co_await TakeFixture("car-art-fixture.json", "LOGIN_FIXTURE", 40);
    // A fixture without a backend leaves the default endpoints in place.
    if (!fixture.backend.empty())
        Check(settings.SetDevelopmentEndpoints(fixture.backend, fixture.gameHost),
              "ISOLATED_TEST_ENDPOINTS");
    SignIn({fixture.login, fixture.password});
}

Routine VehicleAppearanceSmokeTest::RunSedan()
{
    // Leaves out two-wheelers and service vehicles; police cars are looked at in
    // CheckSharedBodies.
    const auto ordinary = [](const NetworkVehicle& each) {
        return !IsTwoWheeler(each) && !each.Get<ServiceVehicle>();
    };
    // Nearest is called on this list next, so at least one car must have spawned.
    co_await Until([&] { return !Vehicles(ordinary).empty(); }, "SEDANS_SPAWNED", 12);
    car = Nearest(Vehicles(ordinary), SouthRoadStart);
    co_await CheckSedanArt();

    Daylight();
    co_await Approach({-1.8, 0, 0.1}, "APPROACH_CAR", "APPROACH_STREAMED");
    co_await Capture("front", {4.8, 2.2, 6.1});
    co_await Capture("rear", {-4.8, 2, -6.1});
    co_await DriveSedan();
    CheckSharedBodies();

    // Read before the hour changes, so the check proves that the lamps went from off to on, not
    // just that they are on.
    const bool darkByDay = !Lights().HeadlightsOn();
    Daylight(NightHour);
    co_await Seconds(2);
    Check(darkByDay && Lights().HeadlightsOn(), "HEADLIGHTS_AT_NIGHT");
    co_await Capture("night", {4.8, 2.1, 6.1});
    WorldClimate::Active()->ClearPreview();
}

Routine VehicleAppearanceSmokeTest::CheckSedanArt()
{
    const auto whole = [](const DetailLevel& level) {
        return std::ranges::all_of(level.renderers, [](const auto& part) { return bool(part); });
    };
    // Each of the three levels must have all its renderer references filled; one empty reference
    // fails the check.
    const auto& levels = car->Require<DetailGroup>().Levels();
    Check(Shows(BodyOf(*car), SedanBody), "REFINED_BODY_LOADED");
    Check(levels.size() == 3 && std::ranges::all_of(levels, whole), "THREE_VALID_LODS");
    co_await ProbeDents("TransportDeformationProbe", "NEW_BODY_DENTS_WITHOUT_MUTATING_ASSET",
                        "DEFORMATION_RESTORES_SOURCE");
    // No mesh collider may come with the new body, and the physics must still have its four
    // wheels.
    Check(AllBelow<MeshCollider>(car).empty() && car->Physics()->wheels.size() == 4,
          "COLLISION_AND_FOUR_WHEELS_PRESERVED");
    Check(WheelsShow(*car, "Sedan_RefinedWheel_LOD0"), "ALLOY_WHEELS_LOADED");
    Check(Drawable(car), "VEHICLE_MATERIALS_SUPPORTED");
}

Routine VehicleAppearanceSmokeTest::DriveSedan()
{
    // Read before boarding, since the headlights are expected to come on with the driver.
    const bool darkWhenParked = !Lights().HeadlightsOn();
    co_await Board("ENTER_REFINED_CAR");
    Check(!player->motor->Enabled() && car->Seat()->occupiedVisual->ActiveSelf(),
          "SEATED_DRIVER_AND_CONTROLS");
    co_await Accelerate(3, 2, "CAR_DRIVES_WITH_NEW_VISUALS");
    // Read while the throttle is still held, before StopVehicle brakes.
    const bool darkWithoutBrake = !Lights().BrakeLightsOn();
    co_await StopVehicle(car, "BRAKES_STOP_CAR", 15);
    // Leaves the lights a moment to follow the brake before they are read.
    co_await Seconds(0.3);

    Check(darkWhenParked && Lights().HeadlightsOn(), "HEADLIGHTS_WHILE_DRIVING");
    Check(darkWithoutBrake && Lights().BrakeLightsOn(), "BRAKE_LIGHTS_WORK");
    // Two lamps at each end, and no beam may cast shadows.
    Check(Lights().front.size() == 2 && Lights().rear.size() == 2 &&
              Where(Lights().beams, std::mem_fn(&Light::shadows)).empty(),
          "BOUNDED_CAR_LIGHTS");

    co_await ExitVehicle(car, "EXIT_REFINED_CAR", 12);
    Check(player->motor->Enabled() && player->characterController->Enabled(),
          "WALKING_RESTORED_AFTER_EXIT");
    Check(player->Position().y > -0.1f, "EXIT_ABOVE_GROUND");
}

void VehicleAppearanceSmokeTest::CheckSharedBodies()
{
    const Ref<NetworkVehicle> taxi = FirstNamed("PF_Zolvan_Taxi0");
    Check(taxi, "TAXI_STAND_PRESENT");
    Check(Shows(BodyOf(*taxi), SedanBody), "TAXI_SHARES_NEW_BODY");

    const auto police = Objects::FindFirst<ServiceVehicle>(
        [](const ServiceVehicle& each) { return each.requiredRole == CityRole::Police; });
    // The search may find no police car, so `police` is tested before it is used.
    Check(police && Shows(BodyOf(*police), SedanBody), "POLICE_SHARES_NEW_BODY");
}

Routine VehicleAppearanceSmokeTest::RunFleet()
{
    // Replaces the deadline set at registration, and the survey's if Script set that.
    SetDeadline(FleetDeadline);
    co_await Seconds(1);
    hud->Close();
    // Compared with the exact title, so renaming the destination on the map means changing it
    // here.
    Check(Objects::FindFirst<CityDestination>([](const CityDestination& place) {
              return place.title == "TANK 300 и новые машины";
          }),
          "FLEET_MAP_DESTINATION");
    for (const char* id : FleetModels)
        co_await ReviewModel(id);
    WorldClimate::Active()->ClearPreview();
}

Routine VehicleAppearanceSmokeTest::ReviewModel(std::string id)
{
    // The assignment inside the condition is intended: each try stores what it found in `car`, and
    // the wait ends when that is not empty.
    co_await Until([&] { return bool(car = FirstNamed("PF_Zolvan_" + id)); }, id + "_NETWORK_SPAWN",
                   12);
    // Mesh names are built from the id: "Tank300" needs "Tank300Body_LOD0" here and
    // "Tank300Wheel_LOD0" below.
    Check(Shows(BodyOf(*car), id + "Body_LOD0"), id + "_DISTINCT_BODY");
    Check(car->Require<DetailGroup>().LevelCount() == 3 && car->Physics()->wheels.size() == 4 &&
              WheelsShow(*car, id + "Wheel_LOD0"),
          id + "_LODS_AND_WHEELS");
    Check(Drawable(car), id + "_MATERIALS");

    Daylight();
    co_await Approach({-1.9, 0, 0.14}, id + "_APPROACH", id + "_ROAD_LOADED");
    hud->Close();
    co_await Capture(id + "-front", {5.6, 2.8, 7});
    co_await Capture(id + "-rear", {-5.6, 2.8, -7});
    co_await DriveModel(id);
    // The dents go on a separate probe, so the car keeps its shape for the night picture.
    co_await ProbeDents("FleetDentProbe", id + "_DEFORMATION", id + "_DEFORMATION_RESTORES");

    const bool darkByDay = !Lights().HeadlightsOn();
    Daylight(NightHour);
    co_await Seconds(1);
    Check(darkByDay && Lights().HeadlightsOn(), id + "_NIGHT_LIGHTS");
    co_await Capture(id + "-night", {5.6, 2.8, 7});
}

Routine VehicleAppearanceSmokeTest::DriveModel(std::string id)
{
    // As in DriveSedan, both dark readings are taken before the action that should light the
    // lamps, and are judged together at the end.
    const bool darkWhenParked = !Lights().HeadlightsOn();
    co_await Board(id + "_ENTER");
    Check(car->Seat()->occupiedVisual->ActiveSelf() && !player->motor->Enabled(), id + "_DRIVER");
    co_await Accelerate(2, 1.4f, id + "_DRIVES");
    const bool darkWithoutBrake = !Lights().BrakeLightsOn();
    co_await StopVehicle(car, id + "_BRAKES", 15);
    // The car may not have sunk through the road or tipped over: an up vector with y above 0.9
    // means a tilt of less than about 26 degrees.
    Check(car->Position().y > -0.15f && car->Object().Up().y > 0.9f, id + "_STAYS_ON_ROAD");
    co_await Seconds(0.4);
    Check(darkWhenParked && darkWithoutBrake && Lights().HeadlightsOn() && Lights().BrakeLightsOn(),
          id + "_LIGHTS");

    co_await ExitVehicle(car, id + "_EXIT", 12);
    Check(player->motor->Enabled() && player->characterController->Enabled() &&
              player->Position().y > -0.1f,
          id + "_WALKING_RESTORED");
}

const VehicleLighting& VehicleAppearanceSmokeTest::Lights() const
{
    return car->Require<VehicleLighting>();
}

Routine VehicleAppearanceSmokeTest::Approach(Vec3 beside, std::string requestLabel,
                                             std::string readyLabel)
{
    // Hands back Travel's own routine without awaiting it, so the caller waits for the walk. The
    // height is fixed at 0.12 in the world, whatever the car's.
    return Travel(car->Object().PointToWorld(beside).WithY(0.12f),
                  TravelStyle{.requestLabel = std::move(requestLabel),
                              .readyLabel = std::move(readyLabel),
                              .seconds = 12,
                              .settleSeconds = 1});
}

Routine VehicleAppearanceSmokeTest::Board(std::string label)
{
    // The player is turned to the seat and given a moment before the request is sent.
    FaceSeat(*car);
    co_await Seconds(0.6);
    co_await EnterVehicle(car, {.by = EntryBy::RawRequest, .seatedLabel = label, .seconds = 12});
}

Routine VehicleAppearanceSmokeTest::Accelerate(double seconds, float metres, std::string label)
{
    const Vec3 parked = car->Position();
    // Losing focus resets the throttle, so focus is declared first in case the window does not
    // have it.
    Own<VehicleInputController>().FocusChanged(true);
    HoldControls({.Throttle = 1});
    co_await Seconds(seconds);
    // The throttle is still held here, so the speed is that of a car under power. Stopping it is
    // left to the caller.
    Check(Distance(car->Position(), parked) > metres && SpeedOf(*car) > 3, label);
}

/// Dents a stand-in that shares the car's body mesh.
Routine VehicleAppearanceSmokeTest::ProbeDents(std::string probeName, std::string dentLabel,
                                               std::string restoreLabel)
{
    const std::shared_ptr<Mesh> source = BodyOf(*car)->Require<MeshRenderer>().mesh;
    // A copy, not a reference: compared later, it shows whether the shared mesh itself was
    // changed.
    const std::vector<Vec3> undamaged = source->Data().positions;
    SceneObject& probe = SceneObject::Create(probeName);
    // The child bears the name that BodyOf looks up on the real cars.
    const MeshRenderer& body = MeshRenderer::AddTo(probe.CreateChild("Body_LOD0"), source, {});
    auto& deformation = probe.Add<VehicleDeformation>();

    VehicleDents dents;
    dents.Add(FrontLeft, 0.5f);
    deformation.Apply(dents);
    // The dented body must use a mesh of its own with moved points, while the source stays as it
    // was. Other cars share that source, so a change there would dent them too.
    Check(body.mesh != source && body.mesh->Data().positions != undamaged &&
              source->Data().positions == undamaged,
          dentLabel);

    // Only the component goes, not the probe, so that its renderer can be seen to return to the
    // source mesh. The check needs the frame in between.
    deformation.Destroy();
    co_await NextFrame();
    Check(body.mesh == source, restoreLabel);
    probe.Destroy();
}

/// Every run frames the car, but only a phone's takes the picture.
Routine VehicleAppearanceSmokeTest::Capture(std::string name, Vec3 offset)
{
    const SceneObject& subject = car->Object();
    // The offset is in the car's own axes, so a positive z views it from the front however it is
    // parked. The guard must outlive the picture.
    const OnExit framed = Frame(subject.PointToWorld(offset), subject.PointToWorld({0, 0.75, 0}));
    co_await Seconds(0.5);
    if (PhoneMode())
        co_await Shot(name);
}

} // namespace Zolvan
