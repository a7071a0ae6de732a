#include "engine/core/Application.h"
#include "engine/core/Environment.h"
#include "game/characters/cameras/ThirdPersonCamera.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehicleSpawnPoint.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "scenarios/bench/Probe.h"

namespace Zolvan {
namespace {

/// One of the players that load a server. In mode "walk" it runs in circles on the plaza, where all
/// are near each other and so hear the most of each other. Any other mode is the id of a parking
/// place, whose car it drives to and fro. It fails when it gets stuck.
class CrowdProbe final : public Probe {
    Routine Script() override
    {
        Application::SetTargetFrameRate(30);
        co_await Join();
        if (mode == "walk") {
            co_await Teleport(CircleStart(Environment::GetInt("ZOLVAN_BENCH_NUMBER").value_or(0)));
            Run(RunInCircles());
        } else {
            Run(Shuttle(co_await TakeCar()));
        }
        Mark("MOVING");
        co_await RequireMovement();
    }

    static Vec3 CircleStart(int number)
    {
        constexpr int Columns = 4;
        constexpr float Spacing = 5;
        constexpr Vec3 Corner{-9, 0.2, -66};
        return Corner + Vec3{float(number % Columns), 0, float(number / Columns)} * Spacing;
    }

    Routine RunInCircles()
    {
        constexpr float DegreesASecond = 100;
        constexpr float FullTilt = 200;
        for (float heading = 0;; heading += DegreesASecond * Clock::Delta()) {
            ReleaseJoystick();
            HoldJoystick((Quat::FromYaw(heading) * Vec3::Forward).XZ() * FullTilt);
            co_await NextFrame();
        }
    }

    Task<Ref<NetworkVehicle>> TakeCar()
    {
        const auto isMine = [this](const auto& place) { return place.stableId == mode; };
        const Vec3 place = Single(Where(Objects::FindAll<VehicleSpawnPoint>(), isMine))->Position();
        const Ref<NetworkVehicle> car = Nearest(Objects::FindAll<NetworkVehicle>(), place);
        co_await Teleport(DriverSide(*car, 1.95f));
        co_await Warp(player->Position(), car->Object().Forward().Yaw());
        co_await EnterVehicle(car, {.promptSeconds = 10});
        co_return car;
    }

    /// Stays within the 18 m that every parking place has free ahead.
    Routine Shuttle(Ref<NetworkVehicle> car)
    {
        constexpr float BrakeAfter = 8;
        constexpr float StopReversingAt = 4;
        const Pose start = car->Object().WorldPose();
        const auto ahead = [&] { return start.ToLocal(car->Position()).z; };

        while (true) {
            HoldControls({.Throttle = 0.7f});
            co_await Until([&] { return ahead() > BrakeAfter; });
            HoldControls({.Brake = 1});
            co_await Until([&] { return ahead() < StopReversingAt; });
        }
    }

    Routine RequireMovement()
    {
        while (true) {
            const Vec3 from = player->Position();
            co_await Until([&] { return Distance(player->Position(), from) > 2; }, "MOVED", 10);
        }
    }
};

const bool registered = SmokeRegistry::Add<CrowdProbe>(Probe::Setup("crowd"));

} // namespace
} // namespace Zolvan
