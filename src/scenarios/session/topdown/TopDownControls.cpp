// Walking, the work compass and driving under the top-down view.
#include "engine/core/CommandLine.h"
#include "engine/core/Text.h"
#include "engine/physics/Walker.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "game/characters/cameras/TopDownFollowCamera.h"
#include "game/characters/cameras/VehicleCameraController.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehicleInputController.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/conflict/army/ServiceVehicle.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "hud/map/CityNavigation.h"
#include "scenarios/session/topdown/TopDownQuarterSmokeTest.h"

namespace Zolvan {
namespace {

// Picking the car nearest this fixed spot makes the choice independent of where the player stands.
constexpr Vec3 FirstParking{-1.625, 0, -126};

const MeshRenderer& BodyOf(const Component& vehicle)
{
    return vehicle.Object().Find("Body_LOD0")->Require<MeshRenderer>();
}

} // namespace

// The motor override stays on through all three walking checks, which feed it DevelopmentMovement,
// and goes off before driving. CancelContract needs the contract AcceptContract has made active,
// so these two run as a pair.
Routine TopDownQuarterSmokeTest::Controls()
{
    CheckView();
    player->motor->DevelopmentOverride = true;
    co_await CheckFacing();
    co_await CheckWalking();
    co_await CheckBlockedWalking();
    player->motor->DevelopmentOverride = false;
    co_await Shot("walking");

    if (CommandLine::Has("-zolvan-work-compass")) {
        co_await AcceptContract();
        co_await CancelContract();
    }

    // Two-wheelers and service vehicles are left out, so CheckVehicleLooks and Drive get a plain
    // car.
    const auto ordinary = [](const NetworkVehicle& vehicle) {
        return !vehicle.Physics()->twoWheeler && !vehicle.Get<ServiceVehicle>();
    };
    const Ref<NetworkVehicle> car =
        Nearest(Where(Objects::FindAll<NetworkVehicle>(), ordinary), FirstParking);
    CheckVehicleLooks(*car);
    co_await Drive(car);
}

void TopDownQuarterSmokeTest::CheckView()
{
    const float height = camera->Position().y - player->Position().y;
    Check(height > 8 && height < 11, "CLOSE_ELEVATED_VIEW");
    Check(camera->fieldOfView == 48 && follow->MaxExtraHeight == 5, "CLOSE_CAMERA_FRAMING");
    // The camera aims at the player plus TargetOffset, not at the player's origin. A dot product
    // above 0.999 allows about 2.6 degrees of error.
    const Vec3 toFocus =
        (player->Position() + follow->TargetOffset - camera->Position()).Normalized();
    Check(Dot(toFocus, camera->Object().Forward()) > 0.999f, "LOOKS_AT_PLAYER");
}

Routine TopDownQuarterSmokeTest::CheckFacing()
{
    // Each input's second component becomes world Z, so {0, 1} must turn the player towards +Z.
    // Above 0.98 means within about 11.5 degrees after half a second.
    for (const Vec2 direction : std::array<Vec2, 4>{{{1, 0}, {-1, 0}, {0, 1}, {0, -1}}}) {
        player->motor->DevelopmentMovement = direction;
        co_await Seconds(0.5);
        Check(Dot(player->Object().Forward(), Vec3::FromXZ(direction)) > 0.98f,
              fmt::format("FACES_MOVEMENT_{}", direction));
    }
    // Input is cleared before the rotation is read, so the following 0.4 seconds measure idle
    // drift alone.
    player->motor->DevelopmentMovement = {};
    const Quat stopped = player->Rotation();
    co_await Seconds(0.4);
    Check(Angle(stopped, player->Rotation()) < 1, "IDLE_KEEPS_FACING");
}

// Returns the displacement scaled to exactly half a second of game time. If the wait really lasts
// 0.6 s and the player covers 1.8 m, the result is 1.8 * 0.5 / 0.6 = 1.5 m, which lets walks with
// different frame times be compared.
Task<Vec3> TopDownQuarterSmokeTest::WalkHalfSecond(Vec2 input)
{
    const Vec3 start = player->Position();
    const double began = Clock::Game();
    player->motor->DevelopmentMovement = input;
    co_await Seconds(0.5);
    player->motor->DevelopmentMovement = {};
    // The last frame overshoots, and a slow one by much.
    co_return (player->Position() - start) * float(0.5 / (Clock::Game() - began));
}

Routine TopDownQuarterSmokeTest::CheckWalking()
{
    const Vec3 east = co_await WalkHalfSecond({1, 0});
    Check(std::abs(east.z) < 0.2f && east.x > 1, "WORLD_X_WALK");
    const Vec3 north = co_await WalkHalfSecond({0, 1});
    Check(std::abs(north.x) < 0.2f && north.z > 1, "WORLD_Z_WALK");
    const Vec3 diagonal = co_await WalkHalfSecond({1, 1});
    // Adding two full axes would give about 1.41 times the straight speed, so the 1.18 limit
    // catches an unnormalised input. With straight walks of 1.5 and 1.6 the diagonal must stay
    // under 1.888.
    Check(diagonal.Flat().Length() < 1.18f * std::max(east.Length(), north.Length()),
          "NO_DIAGONAL_SPEED_BOOST");
    // The input is already zero here; this relies on the diagonal being the last walk and on the
    // player keeping its facing.
    Check(Dot(player->Object().Forward(), Vec3{1, 0, 1}.Normalized()) > 0.9f,
          "FACES_JOYSTICK_DIRECTION");
}

// Runs with the motor override still on, so it shows that an open menu stops even movement fed
// directly to the motor.
Routine TopDownQuarterSmokeTest::CheckBlockedWalking()
{
    hud->Open();
    co_await NextFrame();
    const Vec3 moved = co_await WalkHalfSecond({0, 1});
    Check(!player->motor->Enabled() && moved.Length() < 0.05f, "MENU_BLOCKS_MOVEMENT");
    hud->Close();
    co_await NextFrame();

    // No frame is awaited between blocking and the check, so SetStreamingBlocked has to disable
    // the motor and the controller at once.
    player->SetStreamingBlocked(true);
    Check(!player->motor->Enabled() && !player->characterController->Enabled(),
          "STREAMING_BLOCKS_MOVEMENT");
    player->SetStreamingBlocked(false);
}

Routine TopDownQuarterSmokeTest::AcceptContract()
{
    NetworkBusiness& business = Own<NetworkBusiness>();
    co_await Until([&] { return business.WorkReady() && !business.WorkBusy(); },
                   "COMPASS_BOARD_READY", 15);
    hud->OpenContractBriefing(0);
    co_await Seconds(0.5);
    Check(hud->ContractBriefingOpen() && !business.ContractActive(),
          "BRIEFING_ANDROID_NO_AUTO_ACCEPT");
    Check(OnScreen(hud->WorkView()), "BRIEFING_ANDROID_BOUNDS");
    CheckTextsFit(hud->WorkView(), "BRIEFING_ANDROID_TEXT_FITS");
    co_await Shot("briefing");

    // The action opens the briefing itself, so it does not depend on the panel left on screen.
    const auto accept = [&] {
        hud->OpenContractBriefing(0);
        ClickShown(hud->WorkView(), "Принять контракт");
    };
    // An active contract is not enough: work must also stop being busy before the panel is closed.
    co_await RequestUntil(
        accept, [&] { return business.ContractActive() && !business.WorkBusy(); },
        "COMPASS_SERVER_ACCEPTED", 15);
    hud->CloseWork();
    co_await CheckAfter(
        0.5,
        [&] {
            return hud->WorkCompassVisible() && Text::Contains(hud->WorkCompassCaption(), "1/2");
        },
        "COMPASS_ANDROID_VISIBLE");
    Check(OnScreen(hud->Object().Find("ContractCompass")), "COMPASS_ANDROID_SAFE_BOUNDS");
    co_await Shot("contract");

    hud->OpenWorkCompass();
    co_await CheckAfter(
        0.3, [&] { return player->ModalOpen() && !hud->WorkCompassVisible(); },
        "COMPASS_ANDROID_MAP");
    Own<CityNavigation>().Close();
}

Routine TopDownQuarterSmokeTest::CancelContract()
{
    NetworkBusiness& business = Own<NetworkBusiness>();
    // Kept as a copy of the id, so the later checks prove that the same contract is still active,
    // not merely some contract.
    const std::string contract = business.Board().active.id;
    const auto askToCancel = [this] {
        hud->OpenWork();
        ClickShown(hud->WorkView(), "Отказаться");
    };

    co_await WhenWorkIsFree(askToCancel);
    Check(hud->WorkCancellationOpen() && business.Board().active.id == contract,
          "CANCEL_ANDROID_REQUIRES_CONFIRMATION");
    co_await Shot("cancel");
    ClickShown(hud->WorkView(), "Продолжить работу");
    Check(!hud->WorkCancellationOpen() && business.Board().active.id == contract,
          "CANCEL_ANDROID_KEEP_WORK");

    // Keeping the work closed the confirmation, so it has to be asked for again before it can be
    // accepted.
    const auto cancel = [&] {
        askToCancel();
        ClickShown(hud->WorkView(), "Да, отказаться");
    };
    co_await RequestUntil(
        cancel, [&] { return !business.ContractActive() && !business.WorkBusy(); },
        "COMPASS_ANDROID_CANCELLED", 15);
    hud->CloseWork();
    co_await Seconds(0.3);
    Check(!hud->WorkCompassVisible(), "COMPASS_ANDROID_NO_FALSE_REWARD");
}

void TopDownQuarterSmokeTest::CheckVehicleLooks(const NetworkVehicle& car)
{
    Check(BodyOf(car).MainMaterial()->ShaderName() == "Zolvan/VehicleComic", "CAR_COMIC_MATERIAL");
    // One missing material or unsupported shader fails the whole part; a renderer with no
    // materials passes.
    const auto drawable = [](const Ref<Renderer>& part) {
        return std::ranges::all_of(part->materials, [](const auto& material) {
            return material && material->GetShader().Supported();
        });
    };
    Check(std::ranges::all_of(AllBelow<Renderer>(car), drawable), "CAR_SHADERS_SUPPORTED");

    for (const CityRole role : {CityRole::Medic, CityRole::Firefighter}) {
        const std::string name(ToString(role));
        const auto vehicle = Objects::FindFirst<ServiceVehicle>(
            [role](const ServiceVehicle& found) { return found.requiredRole == role; });
        Check(BodyOf(*vehicle).mesh->Name().starts_with("TopDown" + name),
              "NEW_SERVICE_BODY_" + name);
        const auto lit = Where(vehicle->beacons, [](const Renderer& beacon) {
            return beacon.Object().ActiveInHierarchy();
        });
        // Both counts have to be 2: the vehicle has exactly two beacons and neither is inactive.
        Check(vehicle->beacons.size() == 2 && lit.size() == 2, "SERVICE_BEACONS_" + name);
    }
}

Routine TopDownQuarterSmokeTest::Drive(Ref<NetworkVehicle> car)
{
    const Ref<VehicleSeat> seat = car->Seat();
    const auto height = [&] { return camera->Position().y - car->Position().y; };

    // The point is given in the car's own space, 1.8 towards its negative X, so it lies on the
    // same side however the car is parked; the height is then set to 0.12 in world space.
    co_await Travel(car->Object().PointToWorld({-1.8, 0, 0.1}).WithY(0.12f));
    co_await Seconds(0.6);
    co_await EnterVehicle(car, {.promptLabel = "NEAREST_CAR_WITHOUT_CAMERA_AIM",
                                .promptSeconds = 15,
                                .seatedLabel = "ENTER_FROM_TOPDOWN_INTERACTION",
                                .seconds = 15});
    co_await CheckAfter(
        1,
        [&] {
            return follow->Target == &seat->Object() &&
                   !camera->Require<VehicleCameraController>().Enabled();
        },
        "CAR_USES_TOPDOWN_CAMERA");

    // Read before the throttle, as the baseline for both the zoom-out and the return at rest.
    const float parkedHeight = height();
    const Vec3 start = car->Position();
    Own<VehicleInputController>().FocusChanged(true);
    HoldControls({.Throttle = 1});
    co_await Seconds(3);
    Check(Distance(car->Position(), start) > 2 && SpeedOf(*car) > 3, "SERVER_CAR_DRIVES");
    Check(height() > parkedHeight + 0.3f, "SPEED_ZOOMS_OUT");
    // SpeedOf is in km/h and the camera takes m/s: at 36 km/h the override must lie within 1 of
    // 10.
    Check(std::abs(follow->SpeedOverrideMetresPerSecond - SpeedOf(*car) / 3.6f) < 1,
          "REPLICATED_SPEED_KMH_TO_MS");

    co_await StopVehicle(car, "BRAKING", 20);
    co_await CheckAfter(
        3, [&] { return std::abs(height() - parkedHeight) < 0.6f; }, "ZOOM_RETURNS_AT_REST");
    co_await Shot("driving");

    co_await ExitVehicle(car, "EXIT_CAR", 15);
    co_await CheckAfter(
        1, [&] { return player->motor->Enabled() && follow->Target == &player->Object(); },
        "WALK_CAMERA_RESTORED");
}

} // namespace Zolvan
