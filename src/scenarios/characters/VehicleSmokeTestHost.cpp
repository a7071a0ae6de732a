/*
 * Plays the host's half of the two-player run and checks the rules where the server's methods can
 * be called directly. HostRoad's order matters: the entry rules need a player on foot, and the
 * steps after Enter need one seated in `car`. LeadTheClient and SwapCars take turns with
 * ClientRoad through chat lines, player counts and positions, so a wait changed on one side has to
 * fit the other. SwapCars ends with the host back in the first car, which the last checks use.
 */
#include "scenarios/characters/VehicleSmokeTest.h"

#include "engine/net/NetworkClock.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/RigidBody.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Layers.h"
#include "game/world/streaming/ChunkScenePump.h"
#include "scenarios/harness/Lookups.h"
#include <algorithm>

namespace Zolvan {

namespace {

// The wall stays in the scene until the caller destroys it.
Ref<SceneObject> AddWall(Vec3 center, Vec3 size)
{
    SceneObject& wall = SceneObject::Create("VehicleTestWall");
    wall.SetLayer(Layers::Environment);
    wall.SetPosition(center);
    wall.Add<BoxCollider>().SetSize(size);
    return wall;
}

} // namespace

Routine VehicleSmokeTest::HostRoad()
{
    car = StartCar();
    // The 16 in the label holds for four authored cars; the check itself scales with their number.
    Check(EnabledWheels() == 4 * AuthoredCars(), "SERVER_16_WHEEL_COLLIDERS");
    co_await CheckEntryRules();
    co_await Enter(car);
    co_await Touches();
    co_await CheckInputRules();
    co_await LeadTheClient();
    co_await SwapCars();
    co_await CheckExitPoints();
    co_await CheckResetAndEjection();
    // Waits for the client to leave before the host's script ends.
    co_await AwaitPlayers(1);
}

Routine VehicleSmokeTest::CheckEntryRules()
{
    const auto interactor = player->interactor;
    // Has to come before Approach, while the player is still far from the car.
    Check(!Seat().TryInteractOnServer(*interactor), "DISTANT_ENTRY_REJECTED");
    co_await Approach(car);

    player->health->ApplyDamageOnServer(100);
    Check(!Seat().TryInteractOnServer(*interactor), "UNCONSCIOUS_ENTRY_REJECTED");
    // Without the revival, the wall check below would be refused for the wrong reason.
    player->health->ReviveOnServer();
    co_await Seconds(0.4);

    const auto wall =
        AddWall((interactor->InteractionOrigin() + Seat().InteractionPosition()) / 2, {0.25, 2, 2});
    Check(!Seat().TryInteractOnServer(*interactor), "WALL_ENTRY_REJECTED");
    wall->Destroy();
    // Gives the destroyed wall a frame to go before HostRoad enters the car.
    co_await NextFrame();
}

Routine VehicleSmokeTest::CheckInputRules()
{
    HoldControls({});
    co_await Seconds(0.5);
    // One value that is no number and two far out of range: the accepted state must have brake 1,
    // steering -1 and the default throttle.
    const VehicleInputState wild{.Throttle = std::nanf(""), .Brake = 100, .Steering = -100};
    // Ticks 10 and then 20 ahead of the clock make the second input newer than the first.
    Check(car->AcceptInput(player->Owner(), wild, NetworkClock::LocalTick() + 10),
          "SERVER_ACCEPTS_INPUT_TEST");
    Check(car->AcceptedInput() == VehicleInputState{.Brake = 1, .Steering = -1},
          "SERVER_CLAMPS_NONFINITE_INPUT");
    car->ClearInput();
    co_await Seconds(0.04);

    Check(car->AcceptInput(player->Owner(), {.Throttle = 1}, NetworkClock::LocalTick() + 20),
          "SERVER_ACCEPTS_EXPIRING_INPUT");
    // Longer than the 200 ms in the label, so the throttle must have given way to the handbrake.
    co_await Seconds(0.3);
    const VehicleInputState applied = car->Physics()->AppliedInput();
    Check(applied.Throttle == 0 && applied.Handbrake, "STALE_INPUT_STOPS_AFTER_200MS");
    car->ClearInput();
}

Routine VehicleSmokeTest::LeadTheClient()
{
    Mark("HOST_SEATED");
    co_await AwaitPlayers(2);
    // The client says this after its own request for the occupied seat was refused.
    co_await Heard(SawOccupiedCar);
    Check(Drives(*car), "ONE_DRIVER_AFTER_COMPETING_REQUEST");
    Check(!car->AcceptInput(RemotePlayer()->Owner(), {.Throttle = 1}, 1),
          "NON_DRIVER_INPUT_REJECTED");

    HoldControls({.Throttle = 1});
    co_await Until([&] { return car->Physics()->SpeedKph() > 12; });
    co_await RefusedExit(car, 0.5, "EXIT_AT_SPEED_REJECTED");
    co_await Measure("server-moving");
    // Lies beyond the -390 the client waits for, so the client sees that mark passed.
    co_await Until([&] { return car->Position().z < -405; });
    co_await Stop();

    const ChunkScenePump& pump = ChunkScenePump::Get();
    // Chunks that are not permanent pass whatever their status.
    Check(std::ranges::all_of(pump.States(),
                              [&](const auto& chunk) {
                                  return !pump.Permanent(chunk.Definition) ||
                                         chunk.Status == WorldChunkState::Loaded;
                              }),
          "HOST_RETAINS_SERVER_COLLISIONS");
    Mark("HOST_ROAD_END");
    // Leaving frees the seat, so the host first waits for the client to come near.
    co_await Until([&] { return RemotePlayer()->Position().z < -390; });
    co_await Exit();
}

Routine VehicleSmokeTest::SwapCars()
{
    // Enter replaces `car`, so the first one is kept here.
    const auto first = car;
    co_await Until([&] { return bool(first->Seat()->Driver()); });
    Check(!Drives(*first), "CLIENT_TOOK_HOST_CAR");

    const auto free =
        Where(Cars(), [](const NetworkVehicle& each) { return !each.Seat()->Driver(); });
    co_await Enter(Nearest(free, player->Position()));
    co_await Until([&] { return DrivenCars().size() == 2; });
    Check(car != first, "TWO_DIFFERENT_CARS_DRIVEN");

    const float start = first->Position().z;
    HoldControls({.Throttle = 0.35f});
    co_await Seconds(2);
    co_await Stop();
    // The client's car may move either way along z, hence the absolute value.
    Check(std::abs(first->Position().z - start) > 1, "HOST_OBSERVES_CLIENT_MOVEMENT");
    co_await Exit();

    // The seat empties when the client disconnects to reconnect.
    co_await Until([&] { return !first->Seat()->Driver(); });
    Check(first->Physics()->AppliedInput().Throttle == 0, "DISCONNECT_RESETS_THROTTLE");
    co_await Enter(first);
    Check(Drives(*first), "FREED_SEAT_REUSABLE");
    co_await AwaitPlayers(2);
    co_await Heard(SawReusedSeat);
}

Routine VehicleSmokeTest::CheckExitPoints()
{
    std::vector<Ref<SceneObject>> walls;
    // One wall per exit point in the same order, so `walls[1]` blocks `exitPoints[1]`.
    for (const auto& point : Seat().exitPoints)
        walls.push_back(AddWall(point->Position() + Vec3::Up, {1, 2, 1}));
    Check(!Seat().TryExitPosition(), "ALL_BLOCKED_EXIT_REJECTED");

    walls[1]->Destroy();
    co_await NextFrame();
    const auto exit = Seat().TryExitPosition();
    Check(exit && Distance(*exit, Seat().exitPoints[1]->Position()) < 0.5f,
          "RIGHT_SAFE_EXIT_SELECTED");
    for (const auto& wall : walls) {
        // `walls[1]` is already gone, so its reference is empty by now.
        if (wall)
            wall->Destroy();
    }
    co_await NextFrame();
}

Routine VehicleSmokeTest::CheckResetAndEjection()
{
    car->RequestDevelopmentReset();
    co_await Until([&] { return Distance(car->Position(), car->SpawnPosition()) < 1; });
    co_await Seconds(0.4);
    Check(car->Physics()->SpeedKph() < 1 &&
              car->Physics()->Body()->AngularVelocity().Length() < 0.2f,
          "DEVELOPMENT_RESET_UPRIGHT_STATIONARY");

    // The driver is put out without a call to Exit.
    player->health->ApplyDamageOnServer(100);
    co_await Until([&] { return !Seat().Driver(); });
    Check(!player->VehicleSeat(), "UNCONSCIOUS_DRIVER_AUTO_EXIT");
}

} // namespace Zolvan
