/*
 * Tries out scooters and a car as a client, in one of two roles. The rider takes a scooter from
 * the plaza by touch, drives a car, rides a second scooter and drops the connection during the
 * last ride, while the observer follows a scooter ridden by somebody else. The member vehicle
 * links the routines: Enter sets it, and the helpers for stopping, leaving and taking pictures act
 * on whatever it holds. A new ride must therefore begin with Enter, and Exit stops the vehicle
 * before it asks to get off.
 */
#include "engine/core/MathFormat.h"
#include "engine/physics/Walker.h"
#include "engine/render/Camera.h"
#include "game/characters/cameras/ThirdPersonCamera.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/characters/vehicles/VehicleHUD.h"
#include "game/characters/vehicles/VehicleInputController.h"
#include "game/characters/vehicles/VehicleTouchControl.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "hud/views/CombatHud.h"
#include "scenarios/characters/Fleet.h"
#include "scenarios/characters/Measures.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {
namespace {

constexpr Vec3 PlazaStand{9, 0, -119};
// Used twice: to pick the nearest scooter, and by its height to judge where the rider stands after
// getting off.
constexpr Vec3 EmbankmentStand{555, -14, 526};
constexpr PointerEvent GasFinger{.pointerId = 71};
// Differs from the gas pointer, so that a steering button can be pressed while the gas is still
// held.
constexpr PointerEvent SteeringFinger{.pointerId = 72};
/// km/h, below which a vehicle counts as standing.
constexpr float AtRest = 0.5f;

std::vector<Ref<NetworkVehicle>> Scooters()
{
    return SpawnedFrom(VehicleTemplates::Scooter);
}

std::vector<Ref<NetworkVehicle>> Cars()
{
    return SpawnedFrom(VehicleTemplates::Sedan);
}

// Also true when nothing is authored and nothing has spawned, which is why Script asks for
// non-empty lists as well.
bool AllSpawned()
{
    return Scooters().size() == AuthoredCount(VehicleTemplates::Scooter) &&
           Cars().size() == AuthoredCount(VehicleTemplates::Sedan);
}

bool AnyOrdinaryVehicle(const auto& accepts)
{
    return !Where(Scooters(), accepts).empty() || !Where(Cars(), accepts).empty();
}

/// A client rides scooters by the touch buttons and disconnects in the middle of a ride. An
/// observer watches the first ride.
class ScooterSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        shot = {.path = "scooter-{}.png",
                .phoneFile = "scooter-{}.png",
                .inCaptureFolder = true,
                .settleSeconds = 0.7};
        if (!PhoneMode())
            Press("ClientButton");
        co_await AwaitWorld();
        co_await Seconds(1);
        Check(!Scooters().empty() && !Cars().empty() && AllSpawned(),
              "FOUR_SCOOTERS_AND_FOUR_CARS");
        // A client should only display vehicles, so none of them may have a simulated body or an
        // enabled wheel here.
        Check(!AnyOrdinaryVehicle(IsSimulated) && !AnyOrdinaryVehicle(HasEnabledWheel),
              "SERVER_ONLY_PHYSICS");

        if (mode == "observer") {
            co_await Observe();
        } else {
            co_await RideFromPlaza();
            co_await DriveCar();
            co_await RideOnEmbankment();
            co_await DisconnectWhileRiding();
        }
        co_await Leave();
    }

    // Runs again after the reconnect, so that the test is bound to the stream's current owner
    // before player is used.
    Routine AwaitWorld()
    {
        co_await Until([] { return WorldReady() && AllSpawned(); });
        Bind(Stream().Owner());
    }

    Routine RideFromPlaza()
    {
        co_await Enter(Nearest(Scooters(), PlazaStand));
        Check(Rider().ActiveInHierarchy(), "STANDING_RIDER_VISIBLE");
        Check(!player->motor->Enabled() && !player->interactor->Enabled() &&
                  !player->characterController->Enabled(),
              "WALKING_DISABLED");
        Check(Own<VehicleInputController>().HUD()->Brake->Object().GetInChildren<UiText>()->text ==
                  "ТОРМОЗ",
              "SCOOTER_BRAKE_LABEL");
        Check(!AmmoShown(), "COMBAT_CONTROLS_HIDDEN_WHILE_RIDING");
        const Quat parked = vehicle->Rotation();
        co_await Seconds(1);
        Check(Angle(parked, vehicle->Rotation()) < 0.5f, "NO_IDLE_YAW_DRIFT");

        co_await RideByTouch();
        co_await Stop();
        // The brake is held from a standstill. If it turned into reverse, the scooter would move
        // further than 0.35 in the 1.5 s.
        const Vec3 stopped = vehicle->Position();
        HoldControls({.Brake = 1});
        co_await Seconds(1.5);
        Check(Distance(vehicle->Position(), stopped) < 0.35f, "BRAKE_DOES_NOT_REVERSE");
        Check(vehicle->Object().Up().y > 0.98f, "SCOOTER_STAYS_UPRIGHT");

        Own<VehicleInputController>().SetNotice({});
        Daylight(13);
        co_await Capture("riding");
        co_await Exit();
        co_await Capture("parked");
    }

    Routine RideByTouch()
    {
        const Ref<VehicleHUD> overlay = Own<VehicleInputController>().HUD();
        const Vec3 start = vehicle->Position();
        // Lets go of any held controls first, so that the movement can only come from the touch
        // buttons.
        ReleaseControls();
        overlay->Gas->OnPointerDown(GasFinger);
        // The exit is tried only at more than 7 km/h, since the point is that getting off a moving
        // scooter is refused.
        co_await Until([this] { return SpeedOf(*vehicle) > 7; });
        co_await RefusedExit(vehicle, 0.4, "EXIT_WHILE_MOVING_REJECTED");

        Extremes speed;
        for (const double end = Clock::Game() + 7; Clock::Game() < end;) {
            speed.Note(SpeedOf(*vehicle));
            co_await NextFrame();
        }
        const float distance = Distance(vehicle->Position(), start);
        Mark(fmt::format("DRIVE distance={} position={} speed={} peak={}", distance,
                         vehicle->Position(), vehicle->Motion().Speed, speed.high));
        Check(distance > 8, "GAS_MOVES_SCOOTER");
        // Both bounds matter: a peak of 23 never reaches the limit of 25, and a peak of 26 breaks
        // it.
        Check(speed.high >= 24 && speed.high <= 25.5f, "SPEED_REACHES_LIMIT_25");

        const Quat straight = vehicle->Rotation();
        // A short tap with the gas still held, so the turn is made while riding. The heading is
        // compared 0.15 s after release and must differ by more than 2 degrees.
        overlay->Left->OnPointerDown(SteeringFinger);
        co_await Seconds(0.35);
        overlay->Left->OnPointerUp(SteeringFinger);
        co_await CheckAfter(
            0.15, [&] { return Angle(straight, vehicle->Rotation()) > 2; }, "TOUCH_STEERING_TURNS");
        overlay->Gas->OnPointerUp(GasFinger);
    }

    Routine DriveCar()
    {
        co_await Enter(Nearest(Cars(), SouthRoadStart));
        HoldControls({.Throttle = 1});
        co_await Until([this] { return SpeedOf(*vehicle) > 10; }, "CAR_STILL_ACCELERATES",
                       setup.deadline);
        co_await Exit();
    }

    Routine RideOnEmbankment()
    {
        co_await Enter(Nearest(Scooters(), EmbankmentStand));
        HoldControls({.Throttle = 0.5f});
        co_await Seconds(1);
        co_await Stop();
        co_await Capture("embankment");
        co_await Exit();
        // The ground there is at -14, so a rider left above -13 or below -15 was put at the wrong
        // level.
        Check(std::abs(player->Position().y - EmbankmentStand.y) < 1, "EMBANKMENT_EXIT_GROUNDED");
    }

    Routine DisconnectWhileRiding()
    {
        // Mounts the embankment scooter again: vehicle still holds it after Exit.
        co_await Enter(vehicle);
        HoldControls({.Throttle = 0.5f});
        co_await Seconds(0.6);
        co_await Reconnect(2);
        co_await AwaitWorld();

        const auto rolls = [](const NetworkVehicle& scooter) { return SpeedOf(scooter) >= AtRest; };
        // Searches the whole fleet anew and leaves vehicle alone, as that was found before the
        // connection was dropped. No other client may be driving at this point, or the check
        // fails.
        Check(!player->VehicleSeat() && !AnyOrdinaryVehicle(HasDriver), "DISCONNECT_RELEASES_SEAT");
        Check(Where(Scooters(), rolls).empty(), "DISCONNECT_STOPS_SCOOTER");
    }

    Routine Observe()
    {
        co_await Until([] { return !Where(Scooters(), HasDriver).empty(); });
        // The wait above ended on a non-empty list, so there is a first element to take.
        vehicle = Where(Scooters(), HasDriver).front();
        Check(!Drives(*vehicle) && Rider().ActiveSelf(), "REMOTE_STANDING_RIDER_VISIBLE");

        const Vec3 start = vehicle->Position();
        co_await Until([&] { return Distance(vehicle->Position(), start) > 6; },
                       "REMOTE_SCOOTER_MOVEMENT", setup.deadline);
        // Waits until the driver is gone before looking at the rider figure, which has to vanish
        // with him.
        co_await Until([this] { return !HasDriver(*vehicle); });
        Check(!Rider().ActiveSelf(), "REMOTE_EXIT_VISIBLE");
    }

    /// A scooter by aiming at it, a car by the bare request.
    Routine Enter(Ref<NetworkVehicle> next)
    {
        // Set before anything else, because AimAndInteract, Rider and the later Stop and Exit all
        // read the member.
        vehicle = next;
        const Vec3 beside = DriverSide(*vehicle, IsTwoWheeler(*vehicle) ? 1.25f : 1.8f);
        // Takes the height from the vehicle, 0.15 above its position, in place of the height that
        // DriverSide gives.
        co_await Travel(beside.WithY(vehicle->Position().y + 0.15f),
                        TravelStyle{.requestLabel = "APPROACH", .readyLabel = ""});
        FaceSeat(*vehicle);
        player->cameraController->ResetView();
        co_await Seconds(0.5);

        if (IsTwoWheeler(*vehicle))
            co_await AimAndInteract();
        else
            RawRequest(*vehicle);
        co_await Until([this] { return Drives(*vehicle); });
        co_await Seconds(0.5);
    }

    Routine AimAndInteract()
    {
        // The guard has to live until the request is made, because its exit action runs at the end
        // of this routine.
        const OnExit aimed =
            Frame(player->localCamera->Position(), vehicle->Seat()->InteractionPosition());
        // Gives the interactor time to pick up the new aim. The check comes before the request, so
        // a bad aim is reported as such and not as a failed mount.
        co_await Seconds(0.3);
        Check(player->interactor->Current() == vehicle->Seat().Get(),
              "AIM_FINDS_SCOOTER_INTERACTION");
        player->interactor->RequestInteraction();
    }

    Routine Stop()
    {
        co_await StopVehicle(vehicle);
        co_await Seconds(0.5);
    }

    // Stops first because an exit on the move is refused, as RideByTouch shows. The click is only
    // a request, so the routine waits for the seat to be empty before it checks that walking is
    // back.
    Routine Exit()
    {
        co_await Stop();
        ClickShown(Own<VehicleInputController>().HUD(), "VehicleExit");
        co_await Until([this] { return !HasDriver(*vehicle); });
        Check(player->motor->Enabled() && player->characterController->Enabled(),
              "WALKING_RESTORED");
        co_await CheckAfter(
            0.5, [this] { return AmmoShown(); }, "COMBAT_CONTROLS_RESTORED");
    }

    // Not a coroutine itself: the camera point, given in the vehicle's own space, and the target
    // are worked out at the call, and the framing routine is handed back.
    Routine Capture(std::string name)
    {
        return FramedShot(std::move(name), vehicle->Object().PointToWorld({-2.8, 2.1, 3}),
                          vehicle->Position() + Vec3::Up);
    }

    // Follows the vehicle member, so after Enter it means the figure on the new vehicle.
    const SceneObject& Rider() const { return *vehicle->Seat()->occupiedVisual; }
    bool AmmoShown() const { return Own<CombatHud>().ammo->Object().ActiveSelf(); }

    Ref<NetworkVehicle> vehicle;
};

const bool registered =
    SmokeRegistry::Add<ScooterSmokeTest>({.flag = "-zolvan-scooter-smoke",
                                          .objectName = "ScooterSmoke",
                                          .word = "SCOOTER",
                                          .deadline = 200,
                                          .deadlineFormat = "ZOLVAN_SCOOTER_TIMEOUT"});

} // namespace
} // namespace Zolvan
