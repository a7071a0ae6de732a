/*
 * Takes the networked sedans through a scripted run of walking up, getting in, driving, stopping
 * and getting out, with checks at each stage. Script connects, checks the state the cars start in
 * and picks a route by mode. The routes await small steps that share `car`, the vehicle in use,
 * and `player`, which Connect binds again after a reconnect. `car` has to be set before Seat, Stop
 * or Exit use it. ClientRoad must also keep in step with the host's routines, through chat lines
 * and car positions.
 */
#include "scenarios/characters/VehicleSmokeTest.h"

#include "engine/core/Environment.h"
#include "engine/core/Memory.h"
#include "engine/net/NetworkManager.h"
#include "engine/net/UdpTransport.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Walker.h"
#include "engine/physics/Wheel.h"
#include "engine/render/Graphics.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Objects.h"
#include "engine/scene/Scene.h"
#include "game/characters/cameras/ThirdPersonCamera.h"
#include "game/characters/input/TouchLookArea.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehicleHUD.h"
#include "game/characters/vehicles/VehicleInputController.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/characters/vehicles/VehicleTouchControl.h"
#include "game/session/connection/NetworkConnectionUI.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/world/streaming/ChunkScenePump.h"
#include "game/world/streaming/WorldChunkStreamer.h"
#include "scenarios/characters/Fleet.h"
#include "scenarios/harness/SmokeRegistry.h"
#include <algorithm>

namespace Zolvan {

namespace {

const bool registered = SmokeRegistry::Add<VehicleSmokeTest>({
    .flag = "-zolvan-vehicle-smoke",
    .objectName = "VehicleSmokeTest",
    .word = "VEHICLE",
    .deadline = 360,
    .deadlineFormat = "ZOLVAN_VEHICLE_TIMEOUT {}",
    .failureFormat = "ZOLVAN_VEHICLE_FAIL {}",
});

const EntryStyle RawEntry{.by = EntryBy::RawRequest, .seatedLabel = ""};

std::vector<std::string> LoadedChunks()
{
    std::vector<std::string> ids;
    for (const auto& chunk : ChunkScenePump::Get().States()) {
        if (chunk.Status == WorldChunkState::Loaded)
            ids.push_back(chunk.Definition.id);
    }
    // LoneRoad compares two of these lists with `std::ranges::includes`, which needs both in
    // sorted order.
    std::ranges::sort(ids);
    return ids;
}

} // namespace

Routine VehicleSmokeTest::Script()
{
    PressConnect();
    co_await Connect();
    const auto cars = Cars();
    // Zero cars would equal zero authored ones, hence the separate test for an empty list. The
    // expected number follows AuthoredCars, not the label.
    Check(!cars.empty() && cars.size() == AuthoredCars(), "FOUR_SERVER_SPAWNED_CARS");
    Check(std::ranges::all_of(cars,
                              [](const auto& each) {
                                  return each->Object().GetScene().Name() ==
                                         "World_KulSharif_Master";
                              }),
          "PERSISTENT_VEHICLE_SCENE");
    Check(
        std::ranges::none_of(cars, [](const auto& each) { return each->NetObject()->HasOwner(); }),
        "NO_CLIENT_VEHICLE_OWNERSHIP");

    // Any other mode, such as the "capture" that Measure tests for, takes the lone road.
    if (mode == "host")
        co_await HostRoad();
    else if (mode == "client")
        co_await ClientRoad();
    else
        co_await LoneRoad();
}

Routine VehicleSmokeTest::ClientRoad()
{
    // The host sits down before it waits for a second player, so a driven car should already be
    // there when this client arrives.
    car = Single(DrivenCars());
    Check(!Drives(*car), "LATE_JOIN_SEES_DRIVER");
    // The client simulates nothing: no wheel is enabled and the bodies are kinematic, while
    // HostRoad expects four enabled wheels per car.
    Check(EnabledWheels() == 0 &&
              std::ranges::all_of(
                  Cars(), [](const auto& each) { return each->Physics()->Body()->IsKinematic(); }),
          "CLIENT_HAS_NO_VEHICLE_SIMULATION");
    co_await Approach(car);
    co_await RefusedRequest(car, 0.6);
    Check(!Drives(*car), "OCCUPIED_SEAT_REJECTED");

    // Read before the chat line goes out, because the host drives off once it hears it. Read
    // later, part of the distance would be missing.
    const float start = car->Position().z;
    Say(SawOccupiedCar);
    // The drive runs towards negative z. The host holds its throttle until -405, so -390 is passed
    // while the car is still under way.
    co_await Until([&] { return car->Position().z < -390; });
    // With the car at z = -391, this passes if it started above -191.
    Check(start - car->Position().z > 200, "CLIENT_OBSERVES_SERVER_ROAD_DRIVE");
    co_await Until([&] { return SpeedOf(*car) < 0.5f; });

    // Walking up comes before waiting for the seat: the host gets out only once it sees this
    // player beyond z = -390, so the other order would leave both waiting.
    co_await Approach(car);
    co_await Until([&] { return !Seat().Driver(); });
    co_await EnterVehicle(car, RawEntry);
    // The second driven car is the one the host moves to in SwapCars.
    co_await Until([&] { return DrivenCars().size() == 2; });
    // Meanwhile SwapCars compares this car's z before and after on the host and wants more than 1
    // of movement.
    HoldControls({.Brake = 1});
    co_await Seconds(4);
    co_await Stop();
    Check(Cars().size() == AuthoredCars(), "VISUAL_UNLOAD_KEEPS_CARS");

    co_await Reconnect(2);
    co_await Connect();
    Check(!player->VehicleSeat() && player->motor->Enabled(), "RECONNECT_WALKING_STATE");
    // With no driven car at all the next check would pass without proving anything, so it waits
    // for the host to take a seat again.
    co_await Until([&] { return !DrivenCars().empty(); });
    Check(std::ranges::none_of(Cars(), [&](const auto& each) { return Drives(*each); }),
          "RECONNECT_NO_STALE_DRIVER");
    Say(SawReusedSeat);
    // The host ends its script by knocking its own driver out, which empties the last seat.
    co_await Until([&] { return DrivenCars().empty(); });
    co_await Leave();
}

Routine VehicleSmokeTest::LoneRoad()
{
    co_await Measure("plaza");
    const auto chunksAtSpawn = LoadedChunks();
    co_await Enter(StartCar());
    co_await Touches();
    HoldControls({});
    co_await Measure("road-idle");

    Mark("ANDROID_DRIVE");
    // The throttle stays held through the refused exit and the measurement, until Stop.
    HoldControls({.Throttle = 1});
    co_await Until([&] { return SpeedOf(*car) > 12; });
    const float start = car->Position().z;
    co_await RefusedExit(car, 0.5, "EXIT_AT_SPEED_REJECTED");
    co_await Measure("road-moving");
    co_await Until([&] { return car->Position().z < -400; });
    Check(start - car->Position().z > 200, "FULL_ROAD_DRIVEN");

    co_await Stop();
    co_await Measure("road-end");
    co_await Exit();
    // Passes when at least one chunk loaded at the start is gone by the end of the road. With {a,
    // b} at the start and {b, c} now, `a` is missing, so the check holds.
    Check(!std::ranges::includes(LoadedChunks(), chunksAtSpawn),
          "VEHICLE_STREAMS_FROM_CAR_POSITION");
    Check(Cars().size() == AuthoredCars(), "VISUAL_UNLOAD_KEEPS_CARS");

    // Getting back in makes the disconnect happen with an occupied seat, which is what the stale
    // driver check is about.
    co_await Enter(car);
    co_await Stop();
    // Only the id is carried across the reconnect; the car is then looked for afresh among Cars().
    const int id = car->ObjectId();
    co_await Reconnect(1);
    co_await Connect();
    Check(DrivenCars().empty(), "RECONNECT_NO_STALE_DRIVER");
    Check(std::ranges::any_of(Cars(), [id](const auto& each) { return each->ObjectId() == id; }),
          "DISCONNECT_KEEPS_CAR");
    co_await Leave();
}

Routine VehicleSmokeTest::Touches()
{
    // Drops the scripted controls so that the values read below come from the touch overlay.
    ReleaseControls();
    const auto overlay = Controls().HUD();
    // Each control gets its own pointer id, as from three fingers at once, and all three must
    // still be active together a frame later.
    overlay->Gas->OnPointerDown({.pointerId = 71});
    overlay->Left->OnPointerDown({.pointerId = 72});
    overlay->Look->OnPointerDown({.pointerId = 73, .position = {1400, 600}});
    overlay->Look->OnDrag({.pointerId = 73, .position = {1490, 620}});
    co_await NextFrame();
    Check(overlay->Gas->Value() == 1 && overlay->Left->Value() == 1 &&
              overlay->Look->ActivePointerId() == 73,
          "INDEPENDENT_POINTER_IDS_SYNTHETIC");

    // No pointer is lifted before this, so the gas can fall to 0 only through the loss of focus.
    Controls().FocusChanged(false);
    co_await NextFrame();
    Check(Controls().Current().Throttle == 0 && overlay->Gas->Value() == 0,
          "FOCUS_LOSS_RESETS_THROTTLE");
    Controls().FocusChanged(true);
    overlay->Look->ResetInput();
    co_await Stop();
}

// Lets the scene settle for two seconds, samples about five seconds of frames and writes one line
// of metrics. It works before any car is chosen: the car's figures are then 0.
Routine VehicleSmokeTest::Measure(std::string point)
{
    Mark("MEASURE " + point);
    co_await Seconds(2);

    const auto received = [&] { return network->Transport().ClientTraffic().receivedBytes; };
    const auto inputs = [&] { return car ? car->SentInputs() : 0; };
    // These counters keep running, so the rates come from the difference between two readings.
    const uint64_t receivedBefore = received();
    const int inputsBefore = inputs();
    AllocationMeter allocations;
    double elapsed = 0;
    double physicsSeconds = 0;
    float spikeMs = 0;
    float scriptMs = 0;
    int64_t largestAllocation = 0;
    int64_t drawCalls = 0;
    int frames = 0;
    // Each pass adds one frame's delta and counts one frame, so 300 passes in 5 seconds give 60
    // fps. The first pass is certain, which keeps the divisions by `frames` below from dividing by
    // zero.
    for (; elapsed < 5; ++frames) {
        elapsed += Clock::UnscaledDelta();
        physicsSeconds += FrameLoop::LastPhaseSeconds(FramePhase::Physics);
        spikeMs = std::max(spikeMs, Clock::UnscaledDelta() * 1000);
        scriptMs = std::max(scriptMs, car ? car->Physics()->LastPhysicsMs() : 0);
        largestAllocation = std::max(largestAllocation, allocations.Lap());
        drawCalls += Graphics::LastFrame().drawCalls;
        co_await NextFrame();
    }
    // Draw calls are a whole-number average per frame, or -1 when graphics are not available.
    Mark(fmt::format(
        "METRICS point={} fps={:.1f} physicsMsPerFrame={:.3f} vehicleScriptMaxMs={:.3f} "
        "drawCalls={} gcMax={} spikeMs={:.1f} memory={} wheelColliders={} "
        "receivePayloadBytesPerSec={:.0f} inputPacketsPerSec={:.1f} corrections=NA",
        point, frames / elapsed, physicsSeconds * 1000 / frames, scriptMs,
        Graphics::Available() ? drawCalls / frames : -1, largestAllocation, spikeMs,
        Memory::AllocatedBytes(), EnabledWheels(), double(received() - receivedBefore) / elapsed,
        (inputs() - inputsBefore) / elapsed));

    if (mode == "capture" && !Environment::Get("ZOLVAN_CAPTURE_DIR").value_or("").empty())
        co_await Shot(point, {.inCaptureFolder = true,
                              .leadSeconds = 0,
                              .settleSeconds = 0.5,
                              .line = CaptureLine::None});
}

Routine VehicleSmokeTest::Connect()
{
    // The cars arrive over the network, so their number is awaited along with the world.
    co_await Until([&] { return WorldReady() && Cars().size() == AuthoredCars(); });
    Bind(OwnedPlayer());
    co_await Seconds(1);
}

Routine VehicleSmokeTest::Approach(Ref<NetworkVehicle> vehicle)
{
    // The point is 1.8 along the car's own negative x, then put at world height 0.12 whatever the
    // car's height. An unturned car at (10, 0.5, 20) gives (8.2, 0.12, 20.1).
    co_await Travel(vehicle->Object().PointToWorld({-1.8, 0, 0.1}).WithY(0.12f),
                    TravelStyle{.requestLabel = "APPROACH_REQUEST", .readyLabel = ""});
    FaceSeat(*vehicle);
    player->cameraController->ResetView();
    co_await Seconds(0.5);
}

Routine VehicleSmokeTest::Enter(Ref<NetworkVehicle> vehicle)
{
    co_await Approach(vehicle);
    co_await EnterVehicle(vehicle, RawEntry);
    // Set after the entry has gone through, so until then `car` still names the previous vehicle.
    car = vehicle;
    Check(!player->motor->Enabled() && !player->characterController->Enabled() &&
              !player->interactor->Enabled(),
          "WALKING_DISABLED_DRIVER_ACTIVE");
    Check(player->Object().ActiveInHierarchy() && player->IsSpawned(),
          "PLAYER_OBJECT_REMAINS_ACTIVE");
    co_await Seconds(0.4);
}

Routine VehicleSmokeTest::Exit()
{
    // Leaving is refused at speed, as the routes check, so the car is stopped first.
    co_await Stop();
    co_await ExitVehicle(car);
    Check(player->motor->Enabled() && player->characterController->Enabled() &&
              player->interactor->Enabled(),
          "WALKING_RESTORED");
    Check(player->Position().y > -0.1f, "EXIT_ON_GROUND");
    co_await Seconds(0.4);
}

Routine VehicleSmokeTest::Stop()
{
    co_await StopVehicle(car);
    co_await Seconds(0.5);
}

std::vector<Ref<NetworkVehicle>> VehicleSmokeTest::Cars() const
{
    return SpawnedFrom(VehicleTemplates::Sedan);
}

std::vector<Ref<NetworkVehicle>> VehicleSmokeTest::DrivenCars() const
{
    return Where(Cars(), HasDriver);
}

Ref<NetworkVehicle> VehicleSmokeTest::StartCar() const
{
    return Nearest(Cars(), SouthRoadStart);
}

size_t VehicleSmokeTest::AuthoredCars()
{
    return AuthoredCount(VehicleTemplates::Sedan);
}

// Sums over all the sedans, not just `car`: four per car on the host, none on a client.
size_t VehicleSmokeTest::EnabledWheels() const
{
    size_t count = 0;
    for (const auto& each : Cars())
        count += std::ranges::count_if(AllBelow<Wheel>(each),
                                       [](const auto& wheel) { return wheel->Enabled(); });
    return count;
}

VehicleSeat& VehicleSmokeTest::Seat() const
{
    return *car->Seat();
}

VehicleInputController& VehicleSmokeTest::Controls() const
{
    return player->Require<VehicleInputController>();
}

} // namespace Zolvan
