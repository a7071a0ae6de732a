/*
 * Drives the city's cars as a player would and checks that the camera stays steady and an occupied
 * seat can't be taken. Script waits for the world and then splits by mode: the observer runs
 * Observe and ends there, while the driver goes through the touch checks, the tour of cars, the
 * engine sound and the scooter. A ride begins with Enter and ends with Stop and then Exit. The two
 * processes meet through the first car, which the client keeps occupied for a fixed time while the
 * observer walks up and is refused.
 */
#include "engine/audio/AudioSource.h"
#include "engine/core/RecordJson.h"
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "engine/os/Window.h"
#include "engine/physics/Walker.h"
#include "engine/render/Camera.h"
#include "game/characters/cameras/ThirdPersonCamera.h"
#include "game/characters/input/DesktopInput.h"
#include "game/characters/input/MobileJoystick.h"
#include "game/characters/input/TouchLookArea.h"
#include "game/characters/vehicles/VehicleHUD.h"
#include "game/characters/vehicles/VehicleInputController.h"
#include "game/characters/vehicles/VehicleTouchControl.h"
#include "game/conflict/army/ServiceVehicle.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "scenarios/characters/Fleet.h"
#include "scenarios/characters/Measures.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {
namespace {

// The wait in Script tests for equality, so a map with 12 or 14 such cars runs into the time
// limit. Change it together with the number of public cars in the map.
constexpr size_t PublicCars = 13;
constexpr Vec3 ScooterStand{6, 0, -119};
/// How long the driver sits in the first car, for the observer to come and try to take it.
constexpr double OccupiedSeconds = 7;

constexpr VehicleInputState Cruise{.Throttle = 0.7f};
constexpr VehicleInputState Turning{.Throttle = 0.7f, .Steering = 0.6f};

/// Where the runner is to put two fingers, in pixels with y from the top.
struct TouchRequest {
    float ax = 0;
    float ay = 0;
    float bx = 0;
    float by = 0;
};
BOOST_DESCRIBE_STRUCT(TouchRequest, (), (ax, ay, bx, by))

/// The cars that any citizen may drive, taxis first.
std::vector<Ref<NetworkVehicle>> Cars()
{
    auto cars = Vehicles([](const NetworkVehicle& each) {
        return !IsTwoWheeler(each) && !IsWatercraft(each) && !each.Get<ServiceVehicle>();
    });
    // False sorts before true, so names containing Taxi come first, then names in order, then the
    // lower z among equal names. The order matters because the client lingers in the front car.
    std::ranges::sort(cars, {}, [](const Ref<NetworkVehicle>& car) {
        return std::tuple(!Text::Contains(car->Name(), "Taxi"), car->Name(), car->Position().z);
    });
    return cars;
}

/// A citizen drives every public car and a scooter, and the camera stays calm throughout. An
/// observer fails to take the first car from them.
class DrivingSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        if (!PhoneMode())
            Press("ClientButton");
        co_await Until([] { return WorldReady() && Cars().size() == PublicCars; },
                       "AUTH_AND_THIRTEEN_CARS", 80);
        Bind(Stream().Owner());
        if (mode == "observer")
            co_return co_await Observe();

        Check(Own<NetworkCityRole>().Role() == CityRole::Citizen, "ORDINARY_CITIZEN");
        if (PhoneMode())
            co_await RealTouches("walking", player->joystick, hud->MenuButton());
        ReusePointer();
        // One list is kept for the whole tour. Calling Cars() anew could give another order, since
        // z is part of the sort and the cars move.
        const auto cars = Cars();
        for (const Ref<NetworkVehicle>& car : cars)
            co_await TryCar(car, mode == "client" && car == cars.front());
        co_await HearEngine(Nearest(cars, SouthRoadStart));
        co_await RideScooter();
    }

    // The same finger id goes down twice, 100 pixels apart, with no release between. The drag then
    // stays at the second point, so the right delta is zero; an area that still measured from the
    // first press would report 100 pixels.
    void ReusePointer()
    {
        TouchLookArea& look = Own<TouchLookArea>();
        PointerEvent finger{.pointerId = 701, .position = {1200, 600}};
        look.OnPointerDown(finger);
        finger.position.x += 100;
        look.OnPointerDown(finger);
        look.OnDrag(finger);
        Check(look.ConsumeDelta().LengthSquared() < 1e-5f, "REUSED_POINTER_NO_JUMP");
        look.OnPointerUp(finger);
    }

    Routine TryCar(Ref<NetworkVehicle> car, bool waitsForObserver)
    {
        const std::string name = car->Seat()->vehicleName;
        co_await Enter(car);
        Check(car->Seat()->LocalDriver() == player, "ENTER_" + name);
        // Seven seconds pass before the car is driven, so that the observer finds a driver in a
        // car that stands still.
        if (waitsForObserver) {
            Mark("OCCUPIED_READY");
            co_await Seconds(OccupiedSeconds);
        }

        const Vec3 parked = car->Position();
        HoldControls(Cruise);
        co_await Until([&] { return SpeedOf(*car) > 5; }, "ACCELERATES_" + name, 10);
        // Five km/h is about 1.4 metres a second, so 0.7 seconds add almost one metre to what the
        // car covered while speeding up.
        co_await CheckAfter(
            0.7, [&] { return Distance(car->Position(), parked) > 1; }, "MOVES_" + name);
        co_await Stop(car);
        co_await Exit(car);
    }

    /// Only the server simulates the car, but whoever is near must hear how fast it goes.
    Routine HearEngine(Ref<NetworkVehicle> car)
    {
        constexpr float Kph = 30;
        co_await Enter(car);
        // Both speeds are the same, so that the car arrives still rolling and the pitch has
        // something to follow.
        co_await DriveTo(car, SouthRoadStart + Vec3::Back * 60, {.kph = Kph, .approachKph = Kph});
        const float heard = NamedBelow<AudioSource>(*player, "CityAudio3").pitch;
        // Pitch runs from 0.8 at rest to 1.45 at 15 metres a second. At 30 km/h, which is 8.33
        // metres a second, the share is 0.56 and the pitch about 1.16, well apart from the idle
        // 0.8 given a tolerance of 0.1.
        const float due = Math::Lerp(0.8f, 1.45f, SpeedOf(*car) / KphPerMetreASecond / 15);
        Check(std::abs(heard - due) < 0.1f,
              fmt::format("ENGINE_PITCH_FOLLOWS_SPEED heard={:.2f} due={:.2f}", heard, due));
        co_await Stop(car);
        co_await Exit(car);
    }

    Routine RideScooter()
    {
        const Ref<NetworkVehicle> scooter = Nearest(Vehicles(IsTwoWheeler), ScooterStand);
        co_await Enter(scooter);
        co_await Seconds(0.8);
        const Ref<VehicleHUD> overlay = Own<VehicleInputController>().HUD();
        if (PhoneMode())
            co_await RealTouches("steering", overlay->Handbrake, overlay->Left);

        const Quat standing = View();
        overlay->Left->OnPointerDown({.pointerId = 702});
        co_await Seconds(0.6);
        overlay->Left->OnPointerUp({.pointerId = 702});
        Check(Angle(standing, View()) < 0.3f, "STATIONARY_STEERING_NO_CAMERA_TURN");

        HoldControls(Cruise);
        co_await Until([&] { return SpeedOf(*scooter) > 8; }, "SCOOTER_MOVING", 10);
        HoldControls(Turning);
        Extremes turnPerFrame;
        // Starts the sampling at the end of a frame, so that the first pair of views is one whole
        // frame apart like the rest.
        co_await EndOfFrame();
        for (const double end = Clock::Game() + 1.5; Clock::Game() < end;) {
            const Quat before = View();
            co_await EndOfFrame();
            // A frame longer than 0.05 seconds counts as several: 0.1 seconds gives 2, so a turn
            // of 10 is noted as 5. Shorter frames still count as one; dividing by less would make
            // the limit of 8 stricter for them.
            const float framesWorth = std::max(1.0f, Clock::Delta() / LongestTellingFrame);
            turnPerFrame.Note(Angle(before, View()) / framesWorth);
        }
        Check(turnPerFrame.high < 8, "SMOOTH_DRIVING_CAMERA");

        co_await Stop(scooter);
        if (PhoneMode())
            co_await Shot("scooter",
                          {.phoneFile = "driving-{}.png", .leadSeconds = 0, .settleSeconds = 0.8});
        co_await Exit(scooter);
        Check(player->characterController->Enabled(), "WALKING_RESTORED");
    }

    /// Has the runner hold two fingers on those controls, which must not turn the camera.
    Routine RealTouches(std::string stage, Ref<Component> first, Ref<Component> second)
    {
        const Vec2 a = first->Require<UiRect>().ScreenCenter();
        const Vec2 b = second->Require<UiRect>().ScreenCenter();
        const float top = Window::Size().y;
        // Screen centres count y from the bottom, so it is turned over: in a window 1080 high, 200
        // becomes 880.
        Mark(fmt::format("TOUCH {} {}", stage,
                         RecordJson::Write(TouchRequest{a.x, top - a.y, b.x, top - b.y})));
        co_await Until([] { return Input::Touches().size() > 1; }, "TWO_REAL_TOUCHES_" + stage, 20);

        const Quat before = View();
        Extremes turn, mouseLook;
        bool rightButton = false;
        for (const double end = Clock::Real() + 2.8; Clock::Real() < end;) {
            turn.Note(Angle(before, View()));
            mouseLook.Note(DesktopInput::Look().LengthSquared());
            rightButton |= Input::Held(MouseButton::Right);
            co_await NextFrame();
        }
        Check(mouseLook.high < 1e-5f, "NO_SYNTHETIC_MOUSE_DELTA");
        Check(turn.high < 0.8f, "REAL_MULTITOUCH_CAMERA_STABLE_" + stage);
        // The right button is only reported; whether it was held doesn't decide the result.
        Mark(fmt::format("MOUSE_SYNTHESIS {}", Text::Flag(rightButton)));

        co_await Until([] { return Input::Touches().empty(); }, "FINGERS_RELEASED", 10);
        // One finger of the walking stage lands on the menu button, which can open a modal. It is
        // closed here so that it doesn't stay up during the car tour.
        if (player->ModalOpen())
            hud->Close();
    }

    Routine Observe()
    {
        co_await Until([] { return !Where(Cars(), HasDriver).empty(); }, "REMOTE_DRIVER", 120);
        const Ref<NetworkVehicle> car = Where(Cars(), HasDriver).front();
        const Ref<NetworkObject> driver = car->Seat()->Driver();
        co_await Travel(DriverSide(*car, 2), TravelStyle{.requestLabel = "OBSERVER_APPROACH",
                                                         .readyLabel = "OBSERVER_READY"});
        co_await RefusedRequest(car, 0.6);
        Check(car->Seat()->Driver() == driver && !player->VehicleSeat(),
              "OCCUPIED_CAR_CANNOT_BE_TAKEN");

        // The distance counts from after the refusal, so only movement that reaches the observer
        // later satisfies the wait.
        const Vec3 parked = car->Position();
        co_await Until([&] { return Distance(car->Position(), parked) > 1; }, "REMOTE_TAXI_MOVES",
                       20);
    }

    /// As a player does: by the prompt that appears beside the door.
    Routine Enter(Ref<NetworkVehicle> vehicle)
    {
        co_await Travel(DriverSide(*vehicle, IsTwoWheeler(*vehicle) ? 1.25f : 1.8f),
                        TravelStyle{.requestLabel = "APPROACH", .readyLabel = "GROUND_READY"});
        player->Object().SetRotation(vehicle->Rotation());
        player->cameraController->ResetView();
        co_await Seconds(0.4);
        co_await EnterVehicle(
            vehicle, {.by = EntryBy::Button, .promptLabel = "PROXIMITY_DOOR_PROMPT", .seconds = 5});
        co_await Seconds(0.6);
    }

    Routine Stop(Ref<NetworkVehicle> vehicle)
    {
        co_await StopVehicle(vehicle, "STOPPED", 12);
        co_await Seconds(0.6);
    }

    Routine Exit(Ref<NetworkVehicle> vehicle)
    {
        co_await ExitVehicle(vehicle, "EXIT", 5);
        co_await Seconds(0.3);
    }

    Quat View() const { return player->localCamera->Rotation(); }
};

// The class is hidden in an unnamed namespace, so this initialiser, run as the program starts, is
// how the registry learns of it.
const bool registered = SmokeRegistry::Add<DrivingSmokeTest>({.flag = "-zolvan-driving-smoke",
                                                              .objectName = "DrivingSmoke",
                                                              .word = "DRIVING",
                                                              .deadline = 360});

} // namespace
} // namespace Zolvan
